/*
 * Plays the game through the offers, purchases and time limits that turn its advertisements off. A
 * test scripts the device or changes the configuration, taps through the interface and then reads
 * AdsDisabled or what is on the screen. Where something has to outlast the game, two runs share
 * one Profile, and the later run finds only what the earlier one saved. Time is moved by replacing
 * or setting the clock, and short waits give the game frames in which to notice the change.
 */
#include "features/economy/no_ads/no_ads_buttons.h"
#include "features/economy/no_ads/no_ads_temp.h"
#include "features/modes/calendar/calendar_feature.h"
#include "framework/config/framework_configs.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/sessions_service.h"
#include "monetization/advertising.h"
#include "monetization/no_ads_period.h"
#include "play/map.h"
#include "play/modes/dates.h"
#include "play/publisher_server.h"
#include "ui/screens/game_ads.h"

using namespace results;

static AdService& ads() { return *OskelnService::Instance().AdService; }

// The new clock starts at the present time plus the given days and is installed before begin, so
// the game starts at the later time instead of seeing a jump while it runs.
static void beginLater(Player& player, double days) {
    Clock::source(std::make_shared<SteppedClock>(Clock::utcNow().addDays(days)));
    begin(player);
}

// The price picks the product: here $0.99 buys the period and $4.99 what has no end. The waits
// between the taps let each popup arrive or go. A failed ASSERT leaves only this helper, so the
// calling test goes on.
static void buyFromBesideTheBoard(Player& player, const char* price) {
    player.tap("NoAds");
    player.wait(1);
    player.tap(price);
    ASSERT_TRUE(player.seesWithin(3, "IapSuccessPopup"));
    player.wait(1);
    player.tap("OkButton");
    player.wait(1);
    EXPECT_TRUE(ads().AdsDisabled());
}

TEST(NoAds, APeriodLastsItsDaysAlsoWhenNoMoreAreSold) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            begin(player);
            buyFromBesideTheBoard(player, "$0.99");
            EXPECT_FALSE(player.find("NoAds")->child("Button")->active());
        },
        EndOfRun::Killed);
    // This run starts one minute before the three days are over: 1.0 / 24 / 60 of a day is 60
    // seconds. Switching the sale of periods off must not cut the running one short. The wait of
    // 70 seconds crosses its end, after which the button has to sell again, now at the other
    // price.
    play(profile, [](Player& player) {
        beginLater(player, 3 - 1.0 / 24 / 60);
        Configs::CoilvaneAds->NoAdsTempEnabled = false;
        EXPECT_TRUE(ads().AdsDisabled());
        player.wait(70);
        EXPECT_FALSE(ads().AdsDisabled());
        buyFromBesideTheBoard(player, "$4.99");
    });
}

TEST(NoAds, APeriodFollowsTheClockButLastsNoLongerThanItIsPlayed) {
    play(Profile(), [](Player& player) {
        begin(player);
        NoAdsPeriod::begin(1);
        const DateTime right = Clock::utcNow();
        // Every clock setting is measured from the same moment, so the calls do not add up. The
        // wait lets frames pass under the new time before the state is read.
        const auto areDisabledAfter = [&](double days) {
            setClock(right.addDays(days));
            player.wait(0.1);
            return ads().AdsDisabled();
        };
        // Ten days on, the one day is over, yet going back to the start revives it: the end
        // follows from the clock and is not remembered. A clock set 60 days back does not end it
        // either.
        EXPECT_FALSE(areDisabledAfter(10));
        EXPECT_TRUE(areDisabledAfter(0));
        EXPECT_TRUE(areDisabledAfter(-60));
        SessionsService& sessions = *OskelnService::Instance().SessionsService;
        // Play time sets the second limit. Adding 24 * 3600 + 1 = 86401 seconds is one second more
        // than the period's day, so it ends although the clock still stands 60 days before its
        // start.
        sessions.TotalSessionLength(sessions.TotalSessionLength() + 24 * 3600 + 1);
        EXPECT_FALSE(areDisabledAfter(-60));
    });
}

// Both orders are played, because the later purchase must not overwrite the earlier one with a
// limit. Thirty days later a period would be long over, so only the endless purchase can still
// keep advertisements off.
TEST(NoAds, NoPeriodEndsWhatWasBoughtForGood) {
    for (const bool isPeriodFirst : {true, false}) {
        Profile profile;
        play(
            profile,
            [&](Player& player) {
                begin(player);
                std::vector products{Configs::CoilvaneAds->NoAdsTempProducts[0], Configs::Iap->NoAds};
                // The list starts with the period, so the pass with false buys the endless product
                // first.
                if (!isPeriodFirst) std::ranges::reverse(products);
                for (const auto& product : products) {
                    const auto purchase = OskelnService::Instance().Iap->PurchaseProduct(product, "store");
                    ASSERT_TRUE(player.waitUntil([&] { return purchase.isDone(); }));
                }
            },
            EndOfRun::Killed);
        play(profile, [&](Player& player) {
            beginLater(player, 30);
            EXPECT_TRUE(ads().AdsDisabled()) << isPeriodFirst;
        });
    }
}

// Half a day is bought, its stored start is spoiled, and the next run begins a whole day later.
// With a readable start nothing would be left; beginning anew gives the full 0.5 * 86400 = 43200
// seconds. The tolerance of 10 covers the time that passes until the check.
TEST(NoAds, APeriodWhoseStartIsUnreadableBeginsAnew) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        NoAdsPeriod::begin(0.5f);
        UserData::Instance().SetString("PurchasedTimeStamp", "yesterday");
    });
    play(profile, [](Player& player) {
        beginLater(player, 1);
        EXPECT_NEAR(double(NoAdsPeriod::secondsLeft()), 43200, 10);
    });
}

TEST(NoAds, TheButtonWearsThePeriodsIconOnlyWhileOneRuns) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        const Ref<UiImage> icon = player.find("NoAds")->get<NoAdsButton>()->ButtonIcon;
        const auto usual = icon->sprite();
        // The icon has to change at once here, without a wait. The end of the period, by contrast,
        // is noticed only as frames pass, hence the wait after the clock is set four days on.
        // Going endless must keep the usual icon.
        NoAdsPeriod::begin(3);
        EXPECT_EQ(icon->sprite(), NoAdsService::GetTemporaryNoAdsProduct()->IconSprite);
        setClock(Clock::utcNow().addDays(4));
        player.wait(0.1);
        EXPECT_EQ(icon->sprite(), usual);
        NoAdsPeriod::makeEndless();
        EXPECT_EQ(icon->sprite(), usual);
    });
}

TEST(NoAds, OnlyAButtonOfTheGameInterfaceOffersByItself) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        // False comes first: the popup that true opens is not closed in this loop and would lie in
        // the way of a second tap.
        for (const bool isOfGameInterface : {false, true}) {
            player.find("NoAds")->get<NoAdsButton>()->GameUIButton = isOfGameInterface;
            player.tap("NoAds");
            EXPECT_EQ(player.seesWithin(1, "NoAdsTempPopup"), isOfGameInterface);
        }
    });
}

TEST(NoAds, AreOfferedOnceAfterSomeInterstitials) {
    Profile profile;
    for (const bool isFirstRun : {true, false}) {
        play(profile, [&](Player& player) {
            // Three failed starts keep the store shut for the first counts, so the offer falls due
            // while nothing can be sold.
            for (int attempt = 0; attempt < 3; ++attempt) Device::script("store.start", "fail");
            begin(player);
            // With -1 no count brings the offer, while a limit of 0 would bring it at once.
            Configs::CoilvaneAds->InterstitialsUntilTempNoAdsOffer = -1;
            ads().TotalInterstitialsChanged(0);
            EXPECT_FALSE(player.seesWithin(1, "No ads for 3 days"));
            Configs::CoilvaneAds->InterstitialsUntilTempNoAdsOffer = 2;
            for (int shown = 1; shown <= 4; ++shown) {
                if (shown == 4) player.wait(3);  // until the store opens at last
                ads().TotalInterstitialsChanged(shown);
                // The limit of 2 is reached while the store is still shut, so counts 2 and 3 show
                // nothing. The offer is not lost but comes with count 4, after the store has
                // opened. The second run repeats all this on the same profile and must see no
                // offer at all.
                EXPECT_EQ(player.seesWithin(1, "No ads for 3 days"), isFirstRun && shown == 4) << shown;
            }
        });
    }
}

// After a challenge or a day of the calendar the list opens in the frame in which the advertisement ends.
TEST(NoAds, AreOfferedOverTheScreenThatAnAdvertisementLeadsTo) {
    play(Profile({"SagaMap"}), [](Player& player) {
        saga::goHome(player, 22);
        Configs::CoilvaneAds->InterstitialsUntilTempNoAdsOffer = 0;
        // With both pauses at zero an interstitial may be shown right away; otherwise the call
        // below could pass without one.
        Configs::DynamicInterstitial->AdFreeSeconds = Configs::App->AdFreeSeconds = 0;
        player.wait(2);  // until there is an advertisement
        // The calendar opens from the callback, just when the offer is due too. The offer has to
        // lie on top, and declining it must leave the calendar open.
        ads().ShowInterstitial({"challenge", "challenge_complete", ""},
                               [](AdInterstitialResult) { MonthlyCalendar::open(); });
        ASSERT_TRUE(player.seesWithin(30, "No ads for 3 days"));
        player.wait(1);
        player.tap("Not now");
        player.wait(1);
        EXPECT_FALSE(player.sees("NoAdsTempPopup"));
        EXPECT_TRUE(player.sees("MonthlyCalendarScreen"));
    });
}

TEST(NoAds, TheMenuHasABannerFromItsLevelOn) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        for (const int level : {11, 12}) {
            // The menu opened for level 11 is still up on the second pass and has to be closed
            // before the next level is entered.
            if (player.sees("PlayButton")) player.tap("PlayButton");
            goTo(player, level);
            player.tap("Pause");
            player.wait(4);
            EXPECT_EQ(player.sees("$4.99"), level == 12);
        }
        player.tap("$4.99");
        EXPECT_TRUE(player.waitUntil([] { return ads().AdsDisabled(); }));
        EXPECT_FALSE(player.sees("$4.99"));
    });
}

TEST(NoAds, AreNotSoldWhereThePublisherWantsNoneAnyway) {
    play(Profile(), [](Player& player) {
        // The server's answer has to be in place before the game connects, and the test goes on
        // only once the game is running again.
        const Publisher publisher({{"/v3/open", R"({"internal_config": {"ads_disabled": true}})"}});
        publisher.connect();
        ASSERT_TRUE(eventually(isInGame));
        begin(player);
        goTo(player, 12);
        EXPECT_FALSE(player.find("NoAds")->child("Button")->active());
        player.tap("Pause");
        player.wait(4);
        // Sets the state to disabled and back, as a period does that begins and ends. Neither
        // button nor banner may come back with the false, although level 12 would otherwise show
        // the banner in this menu.
        for (const bool isPeriodRunning : {true, false}) ads().AdsDisabled(isPeriodRunning);
        EXPECT_FALSE(player.sees("NoAdsButton"));
        EXPECT_FALSE(player.sees("$4.99"));
    });
}

TEST(NoAds, AreOfferedInTheBannersPlaceWhileNoneComes) {
    struct Case {
        int failures;
        bool isSeen, isBought;
    };
    // Without a failure the banner comes and the offer stays hidden. After one failure the offer
    // is active, but a tap on its centre buys nothing, since something else lies over it. After
    // nine it is still uncovered when tapped, and the tap buys.
    for (const Case& each : {Case{0, false, false}, {1, true, false}, {9, true, true}}) {
        play(Profile(), [&](Player& player) {
            for (int i = 0; i < each.failures; ++i) Device::script("banner.load", "no fill");
            begin(player);
            player.wait(5);
            const SceneObject& offer = *player.find("InteractableBanner")->below("Button");
            EXPECT_EQ(offer.activeInHierarchy(), each.isSeen);
            // Taps a point of the screen instead of a name, so that whatever lies on top receives
            // it.
            player.tap(offer.rect()->screenRect().center());
            player.wait(1);
            EXPECT_EQ(ads().AdsDisabled(), each.isBought) << "what lies on top takes the tap";
        });
    }
}
