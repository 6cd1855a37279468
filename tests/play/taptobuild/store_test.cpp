/*
 * Plays the mode's store, balances, stamina and offers through the screen and compares the
 * balances with what the player sees. A test opens a run on a profile with play(), enters an empty
 * board at a chosen level, and from there taps, jumps in time or sets a balance directly. Answers
 * of the phone's store are queued with Device::script before the tap that asks for them, and
 * config changes are made before the mode is entered. Where one Profile object serves several
 * runs, a later run sees what the earlier one saved.
 */
#include "engine/canvas/ui_group.h"
#include "engine/platform/phone.h"
#include "framework/saving/wallet.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "play/kept.h"
#include "play/taptobuild/shopper.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/store/thirty_days.h"

using namespace building;

static void openOffers(Player& player) { press(player, "Gems"); }

// Two runs on one profile: the first changes both balances and spoils one of them, the second
// reads what was kept. A player starts with 500 coins and 10 gems, which the later tests count on
// too.
TEST(BuildingCurrencies, AreKeptBeyond64BitsAndDamageCostsOneBalance) {
    Profile profile;
    play(profile, [](Player& player) {
        enterToShop(player);
        // 2.5e21 is far above the 1.8e19 that 64 bits can hold. The second run expects the sum to
        // end in 500, so the starting coins must survive next to the large gain; a floating-point
        // number would round them away.
        ReceiveCurrency(Currency::SoftCurrency, "test", "", AsBigInt("2500000000000000000000"));
        AnimateSoftCurrency(1000, screenCenter());
        player.wait(0.5);
        EXPECT_EQ(player.text("Coins"), "500") << "a gain waits for its icons";
        EXPECT_TRUE(player.sees("FlyingIcon"));
        player.wait(2);
        EXPECT_EQ(player.text("Coins"), "2.5ac");
        SpendCurrency(Currency::HardCurrency, "test", "", 4, false);
        player.wait(0.6);
        EXPECT_EQ(player.text("Gems"), "6");
        // The saved text is no longer a number. The next run gets the starting 10 gems and not the
        // 6 that were left, while the coins beside them stay as they were.
        PlayerPrefs::SetString("TapToBuild.HardCurrency", "six");
        player.wait(0.2);
    });
    play(profile, [](Player& player) {
        enterToShop(player);
        EXPECT_EQ(GetCurrency(Currency::SoftCurrency).text(), "2500000000000000000500");
        EXPECT_EQ(gems(), 10);
    });
}

TEST(BuildingCurrencies, MayShareTheCoinsOfTheSnakeGame) {
    play(Profile(), [](Player& player) {
        // Index 0 is the soft currency. With the switch on, its balance is the snake game's coins,
        // so the StartingAmount of 5 must not be paid on top; a receive report beyond the three
        // expected would give that away.
        Configs::TapToBuildBalancingTest->UsingOskCurrency[0] = true;
        settings().Currencies[0].StartingAmount = 5;
        enterToShop(player);
        const std::int32_t before = results::coins();
        const auto& reports = Telemetry::log();
        const auto told = std::ranges::find(reports, "ts_ttb_currency_balance", &Report::name);
        EXPECT_EQ(Json(Json::Members(told->parameters))["arg1"].asInteger(), 3) << "digits of " << before;
        EXPECT_EQ(std::ranges::count(reports, "ts_ttb_currency_receive", &Report::name), 3) << "no gift";
        EXPECT_ANY_THROW(pull("SetSoftCurrency"));
        ReceiveCurrency(Currency::SoftCurrency, "test", "", 70);
        AnimateSoftCurrency(0);
        player.wait(0.6);
        SpendCurrency(Currency::SoftCurrency, "test", "", 30, false);
        // 70 received and 30 spent leave 40 more than before. The mode's own key holds the same
        // number as text.
        EXPECT_EQ(PlayerPrefs::GetString("TapToBuild.SoftCurrency"), toText(before + 40));
        // Setting the balance outright doesn't reach the shared coins: after a zero both the snake
        // game and the display still have the 40 gained.
        setBalance(Currency::SoftCurrency, 0);
        player.wait(0.6);
        EXPECT_EQ(results::coins(), before + 40);
        EXPECT_EQ(player.text("Coins"), toText(before + 40));
    });
}

TEST(BuildingStamina, ComesBackByTheClockAndForAnAbsenceOnce) {
    play(Profile(), [](Player& player) {
        settings().SecondsPerStamina = 600;
        enterToShop(player);
        setBalance(Currency::Stamina, 10);
        // Absences are counted from this time, so it is set to now before the first one.
        mode().ReplaceLastOnlineTime(Clock::utcNow());
        // One second short of an hour: 3599 / 600 gives 5 whole units, so 10 becomes 15 and not
        // 16.
        player.minimise(3599);
        player.wait(0.2);
        EXPECT_EQ(stamina(), 15);

        AppPausedService& paused = OskelnService::Instance().AppPausedService;
        // The phone's purchase dialog also pauses the app. The absence before left 599 seconds
        // over; together with these 5 they would make another unit, so a count of 15 shows that a
        // pause for a purchase isn't paid as an absence.
        paused.IsPurchasing = true;
        player.minimise(5);
        paused.IsPurchasing = false;
        EXPECT_EQ(stamina(), 15);

        leave(player);
        // A day is worth 144 units, but only 35 are missing to the limit of 50. The balance is
        // full at once, while the text still shows 15 until the icons land.
        player.minimise(24 * 3600);
        enter(player);
        EXPECT_EQ(player.text("Stamina"), "15/50") << "the rest is still in flight";
        EXPECT_EQ(stamina(), 50);
        setBalance(Currency::Stamina, 49);
        // The timer is shown rounded up: a little over 12 seconds reads 13s. When it runs out at
        // 49 of 50, the last unit is paid and the timer itself is removed, since nothing is left
        // to wait for.
        mode().ReplaceStaminaTimer(12.2f);
        player.wait(0.05);
        EXPECT_EQ(player.text("RefillTimer"), "13s");
        mode().ReplaceStaminaTimer(0.3f);
        player.wait(1);
        EXPECT_EQ(player.text("Stamina"), "50/50");
        EXPECT_EQ(player.text("RefillTimer"), "MAX");
        EXPECT_FALSE(mode().hasStaminaTimer());
    });
}

// The three ways give 15 each. The gems cost 20, so the starting 10 lead to the gem packs instead,
// and going back from there returns to the refill, where the same button then works.
TEST(BuildingStamina, IsRefilledForAVideoGemsOrATicket) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        setBalance(Currency::Stamina, 0);
        press(player, "Stamina");
        press(player, "RewardedVideoButton");
        ASSERT_TRUE(player.waitUntil([] { return stamina() == 15; }));

        player.wait(1);
        press(player, "Stamina");
        press(player, "PurchaseButton");
        EXPECT_TRUE(player.sees("GemPacks")) << "10 gems aren't enough";
        setBalance(Currency::HardCurrency, 20);
        player.pressBack();
        player.wait(0.7);
        press(player, "PurchaseButton");
        EXPECT_EQ(stamina(), 30);
        EXPECT_EQ(gems(), 0);

        setBalance(Currency::Stamina, 45);
        setBalance(Currency::Ticket, 2);
        press(player, "Stamina");
        EXPECT_TRUE(player.sees("2 left"));
        // A plain tap, without the pause that press() adds, so that he leaves while the gain is
        // still on its way. 45 + 15 is 60, which goes past the limit of 50 and has to be kept in
        // full.
        player.tap("TicketButton");
        leave(player);
        enter(player);
        EXPECT_EQ(stamina(), 60) << "past the limit, and not lost by leaving at once";
        EXPECT_EQ(tickets(), 1);
        press(player, "Stamina");
        press(player, "TicketButton");
        EXPECT_EQ(tickets(), 1) << "nothing is sold to him who is full";
    });
}

// Follows the gems through a chain of purchases: 19, plus 80 for money, is 99; the coins and the
// ticket pack together take 70 and leave 29.
TEST(BuildingStore, SellsCoinsAndTicketsForGemsAndGemsForMoney) {
    play(Profile(), [](Player& player) {
        // Multiplies what a coin pack holds: the cell reads x3K, and the 500 coins at the start
        // become 3500.
        boardMap().Idle.IdleCostMultiplier = 3;
        enterToShop(player);
        // Just too little for the small coin pack, so the first try has to end in the popup and
        // leave the gems untouched.
        setBalance(Currency::HardCurrency, 19);
        openOffers(player);
        EXPECT_FALSE(player.sees("TapToBuildGameUi"));
        EXPECT_TRUE(player.sees("x3K"));
        pressIn(player, "coins_small");
        ASSERT_TRUE(player.sees("NotEnoughCashPopup"));
        EXPECT_EQ(gems(), 19);
        press(player, "OkButton");

        Device::script("store.buy", "buy", 0.2);
        pressIn(player, "gems_few");
        player.wait(1);
        EXPECT_EQ(gems(), 99);
        pressIn(player, "coins_small");
        EXPECT_EQ(coins(), 3500);
        pressIn(player, "TicketPackCell");
        EXPECT_TRUE(player.sees("Ticket Purchased"));
        EXPECT_EQ(tickets(), 5);
        EXPECT_EQ(gems(), 29);

        player.pressBack();
        player.wait(0.7);
        EXPECT_EQ(player.text("Gems"), "29");
        EXPECT_TRUE(PlayerPrefs::GetBool("TapToBuild.StoreSeen"));
    });
}

TEST(BuildingStore, SaysSoWhenThereIsNoWayToPay) {
    play(Profile(), [](Player& player) {
        // Nine failures are queued and not one, so that a repeated attempt to start the store
        // fails as well.
        for (int attempt = 0; attempt < 9; ++attempt) Device::script("store.start", "fail");
        enterToShop(player);
        openOffers(player);
        pressIn(player, "gems_few");
        EXPECT_TRUE(player.sees("IapFailPopup"));
        EXPECT_EQ(gems(), 10);
    });
}

// Buys three products from outside the mode, ends the game as killed, and then enters twice. The
// first entry must hand over everything; the second must find the same balances, or something was
// paid again.
TEST(BuildingStore, WhatIsDeliveredWhileTheModeIsClosedArrivesOnce) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            results::begin(player);
            const ScriptableTapToBuildStoreConfig& store = *Configs::TapToBuildStore;
            // A braced list in a loop needs elements of one type, hence the conversion of the
            // first product.
            for (const std::shared_ptr<ScriptableIapItem>& product :
                 {std::shared_ptr<ScriptableIapItem>(store.IapShopOptions[0]),
                  store.FirstTimeTicketOfferIAPProduct, store.ThirtyDaysPackIAPProduct}) {
                Device::script("store.buy", "buy", 0.1);
                // The purchase runs over several frames. Waiting for its task keeps the three from
                // overlapping, and makes sure that each is finished before the game is killed.
                const Task<TransactionResult> purchase = buyProduct(product, "test");
                ASSERT_TRUE(player.waitUntil([&] { return purchase.isDone(); }));
            }
        },
        EndOfRun::Killed);
    for (int run = 0; run < 2; ++run) {
        play(profile, [](Player& player) {
            enterToShop(player);
            // 10 at the start plus what the three products pay; the 40 are the first day of the
            // thirty-day pack. No day passes between the two runs, so the second has no further
            // day to pay.
            EXPECT_EQ(gems(), 10 + 80 + 150 + 40);
            EXPECT_EQ(tickets(), 30);
        });
    }
}

TEST(BuildingStore, GivesFreeGemsAFewTimesADay) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        openOffers(player);
        // Applies to the first of the three videos. A skipped one pays nothing and doesn't use up
        // a claim: two videos at 10 gems make 30, and the counter stands at 2 of 3.
        Device::script("rewarded.show", "skip");
        for (int video = 0; video < 3; ++video) {
            pressIn(player, "FreeGemsCell");
            sitThroughVideo(player);
        }
        EXPECT_EQ(gems(), 30) << "the first one was skipped";
        EXPECT_TRUE(player.sees("Watch a video Ad to earn gems (2/3)"));

        setBalance(Currency::Ticket, 1);
        // With a ticket he gets the third claim without a video, which brings the gems to 40 and
        // starts the countdown.
        pressIn(player, "FreeGemsCell");
        press(player, "TicketButton");
        EXPECT_EQ(tickets(), 0);
        EXPECT_THAT(player.text("Deactive"), testing::StartsWith("3 more in\n14:59:"));
        // Asks for a claim behind the button's back, as a late answer might. None is left for the
        // day, so the gems stay at 40.
        mode().CreateEntity().isRequestStoreRewardedOfferClaim(true);
        player.wait(0.1);
        EXPECT_EQ(gems(), 40);

        // Leaves and enters again before reading how many claims remain, so that the number comes
        // through a fresh visit.
        const auto videosAtNextVisit = [&] {
            leave(player);
            enter(player);
            return mode().rewardedVideoHardCurrencyClaimedOffer().Value;
        };
        EXPECT_EQ(videosAtNextVisit(), 0);
        player.minimise(24 * 3600);
        // The second, short absence falls on the same new day. It must not take back the refill
        // that the long one brought.
        player.minimise(60);
        EXPECT_EQ(videosAtNextVisit(), 3) << "also in the day's second session";
        mode().CreateEntity().isRequestStoreRewardedOfferClaim(true);
        player.wait(0.1);
        EXPECT_EQ(videosAtNextVisit(), 2);
    });
}

// Runs in zones west of, at and east of UTC, because a day's end worked out in the wrong zone
// would show up hours off. The videos for gems and the free chest of the experts are used up first
// and must both return when the countdown on the store's cell ends.
TEST(BuildingStore, WhatComesDailyComesWhenItsCountdownEnds) {
    for (const int zone : {-8, 0, 9}) {
        play(Profile(), [zone](Player& player) {
            Clock::source(std::make_shared<SteppedClock>(Clock::utcNow(), TimeSpan::ofHours(zone)));
            enterToShop(player, 12);
            Device::script("store.buy", "buy", 0.2);
            press(player, "PurchaseButton");
            player.wait(2);
            EXPECT_THAT(player.text("Countdown"), testing::HasSubstr("23h 59m")) << zone;
            closeModals(player);

            ExpertService::claimFreeChest();
            // Uses up the day's three claims by request, which spares the test three videos.
            for (int video = 0; video < 3; ++video)
                mode().CreateEntity().isRequestStoreRewardedOfferClaim(true);
            player.wait(0.1);
            closeModals(player);
            openOffers(player);
            const std::string countdown = player.text("Deactive");
            int hours = 0, minutes = 0, seconds = 0;
            // sscanf returns how many numbers it read; anything but 3 means the text has another
            // form, and the jump below would be worked out from zeros.
            ASSERT_EQ(std::sscanf(countdown.c_str(), "3 more in\n%d:%d:%d", &hours, &minutes, &seconds), 3);
            // Jumps to about 4 seconds before the end. After 2 seconds both offers must still be
            // closed, after 6 both must be open, so an error of a few seconds either way is
            // noticed.
            skipSeconds(hours * 3600 + minutes * 60 + seconds - 4);
            player.wait(2);
            EXPECT_TRUE(player.sees("Deactive") && mode().isRewardedVideoExpertsOfferClaimed()) << zone;
            player.wait(4);
            EXPECT_FALSE(player.sees("Deactive") || mode().isRewardedVideoExpertsOfferClaimed()) << zone;
        });
    }
}

// Collects the different states that the saved data passes through during the video: videos
// watched, claims left, gems. Exactly two may appear, from none, 3 and 10 straight to 1, 2 and 20.
// A state between them, such as 1, 3 and 10, would cost the player his gems if the game ended
// right there.
TEST(BuildingStore, AVideoIsCountedInTheFrameThatPaysItsGems) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        openOffers(player);
        pressIn(player, "FreeGemsCell");
        const auto states = keptWithin(player, 12, [](const Kept& kept) {
            return kept.text("Oskeln.Ads.TotalRewardedVideos") + " " +
                   kept.text("RewardedVideo.HardCurrency.ClaimedOffer") + " " +
                   kept.text("TapToBuild.HardCurrency");
        });
        EXPECT_THAT(states, testing::ElementsAre(" 3 10", "1 2 20"));
    });
}

// Level 9 brings a gift of 3 tickets, which closing the popup with the back button claims as well.
// At level 14 the paid offer follows; declined, it can still be bought through its button, and its
// 30 tickets make 33.
TEST(BuildingTickets, TheGiftComesOnceAndTheOfferStaysOnItsButton) {
    play(Profile(), [](Player& player) {
        enterToShop(player, 9);
        ASSERT_TRUE(player.sees("FreeSkipTicketsPopup"));
        player.pressBack();
        player.wait(0.5);
        EXPECT_TRUE(player.sees("Ticket Claimed"));
        leave(player);
        enter(player);
        EXPECT_FALSE(player.sees("FreeSkipTicketsPopup"));
        EXPECT_EQ(tickets(), 3);

        mode().ReplacePlayerLevel(14);
        player.wait(0.7);
        ASSERT_TRUE(player.sees("TicketOneTimeOfferPopupView"));
        player.pressBack();
        player.wait(0.7);
        press(player, "TicketOfferButton");
        Device::script("store.buy", "buy", 0.2);
        press(player, "BuyButton");
        player.wait(1);
        EXPECT_EQ(tickets(), 33);
        EXPECT_FALSE(player.sees("TicketOneTimeOfferPopupView"));
    });
}

TEST(BuildingOffers, TheStoreComesAfterEvolutionsAndNoAdsAfterAnInterstitial) {
    play(Profile(), [](Player& player) {
        Configs::TapToBuildOffer->StoreOfferPopupFrequency = 3;
        Configs::TapToBuildOffer->StoreOfferPopupUnlockLevel = 1;
        enterToShop(player);
        // Puts evolved pieces on the board directly. The short wait lets the mode count them but
        // ends before a popup of the same moment is half a second old.
        const auto evolve = [&](std::initializer_list<Vector2Int> cells) {
            for (const Vector2Int cell : cells) put("wood_2", cell).isEvolved(true);
            player.wait(0.3);
        };
        evolve({{0, 0}, {1, 0}});
        EXPECT_FALSE(player.sees("StoreOfferPopup"));
        // Two evolutions were too few; this is the third, which the frequency of 3 asks for.
        evolve({{2, 0}});
        // Comes about 0.3 seconds after the evolution. A tap that was meant for the board must not
        // open the store by accident; the same button works after the pause.
        player.tapBlindly("OpenButton");
        player.wait(0.7);
        EXPECT_FALSE(player.sees("GemPacks")) << "a tap in the first half second";
        press(player, "OpenButton");
        EXPECT_TRUE(player.sees("GemPacks"));
        // Three more would be due for another offer, but they happen while the store is open, so
        // the offer lapses instead of greeting him on the way out.
        evolve({{3, 0}, {4, 0}, {5, 0}});  // by a worker
        closeModals(player);
        EXPECT_FALSE(player.seesWithin(1, "StoreOfferPopup")) << "he has just been there";
        tapSpawnButton(player);  // the offer waits for a pause
        evolve({{0, 1}, {1, 1}, {2, 1}});
        // Opens the store while the offer is still held back by the tap on the spawn button. The
        // waiting offer has to be dropped, not shown once the store closes.
        pull("OpenStore");
        player.wait(0.7);
        closeModals(player);
        EXPECT_FALSE(player.seesWithin(1, "StoreOfferPopup")) << "he was faster than the offer";

        AdService& ads = *OskelnService::Instance().AdService;
        // Reports interstitials without showing any, which is enough to bring up the offer against
        // ads. Buying it turns the ads off, closes the popup and takes away its button.
        ads.TotalInterstitialsChanged(1);
        ads.TotalInterstitialsChanged(2);
        player.wait(0.7);
        Device::script("store.buy", "buy", 0.2);
        press(player, "OpenButton");
        player.wait(1);
        EXPECT_TRUE(ads.AdsDisabled());
        EXPECT_FALSE(player.sees("NoAdsOfferPopup"));
        EXPECT_FALSE(isEntryShown(player, "NoAdsOfferButton"));
    });
}

TEST(BuildingOffers, DontRepeatWhatThePlayerHasJustDeclined) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        OskelnService::Instance().AdService->TotalInterstitialsChanged(1);
        // The interstitial makes the popup due, but he goes to the button first and cancels the
        // payment. That counts as his answer, so the popup must stay away.
        Device::script("store.buy", "cancel", 0.2);
        press(player, "NoAdsOfferButton");
        EXPECT_FALSE(player.seesWithin(4, "NoAdsOfferPopup"));
    });
}

TEST(BuildingOffers, TheStoreDoesntCallWhoeverHasJustPaidForNoAds) {
    play(Profile(), [](Player& player) {
        Configs::TapToBuildOffer->StoreOfferPopupUnlockLevel = 1;
        enterToShop(player);
        mode().ReplaceStoreOfferIndex(1);
        tapSpawnButton(player);  // the offer waits for a pause
        put("wood_2", {0, 0}).isEvolved(true);
        player.wait(0.1);
        // Grants the product directly, 0.1 seconds after the evolution, so that it arrives before
        // the pause that the store's offer is waiting for.
        Configs::Iap->NoAds->Grant();
        EXPECT_FALSE(player.seesWithin(3, "StoreOfferPopup"));
    });
}

// Offers wait for a pause, and he may be faster.
TEST(BuildingOffers, DontComeForWhatThePlayerIsBuying) {
    play(Profile(), [](Player& player) {
        enterToShop(player, 11);
        // The payment takes 1 second. At 0.7 it is still under way and no offer may be open; at
        // 1.7 it is done, and whatever it brought up is closed; at 3.7 no offer may have followed.
        const auto buyAtOnce = [&](const std::shared_ptr<ScriptableIapItem>& product) {
            Device::script("store.buy", "buy", 1);
            buyProduct(product, "test");
            for (const double seconds : {0.7, 2.0}) {
                player.wait(seconds);
                EXPECT_FALSE(ModalService::Instance().HasAnyModalUi()) << product->Id();
                player.wait(1);
                closeModals(player);
            }
        };
        // The level and the purchase change without a frame between them, so the offer falls due
        // just as he is already buying it.
        mode().ReplacePlayerLevel(Configs::TapToBuildOffer->ThirtyDaysHardCurrencyPackOfferUnlockLevel);
        buyAtOnce(Configs::TapToBuildStore->ThirtyDaysPackIAPProduct);
        mode().ReplacePlayerLevel(Configs::TapToBuildOffer->PermanentWorkerUnlockLevel);
        buyAtOnce(Configs::TapToBuildStore->PermanentWorkerIAPProduct);
        OskelnService::Instance().AdService->TotalInterstitialsChanged(1);
        buyAtOnce(Configs::Iap->NoAds);
    });
}

TEST(BuildingOffers, DontComeWithoutAPrice) {
    play(Profile(), [](Player& player) {
        // Cut before entering, so that no prices arrive. The popups at the two levels then stay
        // away, but their buttons remain.
        Phone::network(PhoneNetwork::None);
        enterToShop(player);
        mode().isTicketPopupFirstTimeSeen(true);  // their offer comes between the two others
        const ScriptableTapToBuildOfferConfig& offers = *Configs::TapToBuildOffer;
        for (const int level :
             {offers.ThirtyDaysHardCurrencyPackOfferUnlockLevel, offers.PermanentWorkerUnlockLevel}) {
            mode().ReplacePlayerLevel(level);
            player.wait(2);
            EXPECT_FALSE(ModalService::Instance().HasAnyModalUi()) << "level " << level;
        }
        for (const char* button : {"ThirtyDaysButton", "PermanentWorkerButton", "TicketOfferButton"})
            EXPECT_TRUE(isEntryShown(player, button)) << button << ": it stays for sale";
    });
}

TEST(BuildingThirtyDays, PaysEachDayOnceAndAVideoRestoresALostOne) {
    using enum HardCurrencyPackRewardStatus;
    play(Profile(), [](Player& player) {
        // Three days at 40 gems make the 120 in the popup, and let the test see the pack through
        // to its end.
        Configs::TapToBuildOffer->ThirtyDaysHardCurrencyPackTotalOfferDays = 3;
        enterToShop(player, 12);
        ASSERT_TRUE(player.sees("Total:          120"));
        Device::script("store.buy", "buy", 0.2);
        press(player, "PurchaseButton");
        player.wait(2);
        EXPECT_EQ(gems(), 50);

        // Moves the clock while the mode is closed, so the days are worked out on entering. The
        // jumps add up: -30 and then 30 + 49 end 49 hours after the purchase.
        const auto daysAfter = [&](double hours) {
            leave(player);
            skipSeconds(hours * 3600);
            enter(player);
            closeModals(player);
            return *mode().thirtyDaysHardCurrencyPackOffer().Days;
        };
        // A clock set back must neither take the first day away nor open another.
        EXPECT_THAT(daysAfter(-30), testing::ElementsAre(Claimed, Locked, Locked));
        // After 49 hours the second day has gone by unclaimed and the third has begun.
        EXPECT_THAT(daysAfter(30 + 49), testing::ElementsAre(Claimed, Lost, Active));
        player.tap("ThirtyDaysButton");
        player.wait(0.5);
        // The calendar claims an open day by itself shortly after it appears, and this tap falls
        // close to that. 50 + 40 is 90; paying both would give 130.
        pressIn(player, "Day3", "ClaimButton");
        EXPECT_EQ(gems(), 90) << "the tap and the calendar's own claim pay once together";
        player.wait(1);
        EXPECT_EQ(player.find("TimerCanvas")->get<UiGroup>()->alpha(), 0) << "no day follows";

        // The video only makes the lost day claimable again; the 40 gems come with the claim. All
        // three days are then paid, 10 + 120, and the button disappears.
        pressIn(player, "Day2", "RestoreButton");
        sitThroughVideo(player);
        pressIn(player, "Day2", "ClaimButton");
        EXPECT_EQ(gems(), 130);
        closeModals(player);
        EXPECT_FALSE(isEntryShown(player, "ThirtyDaysButton"));
    });
}

TEST(BuildingThirtyDays, ANewDayBeginsWhileTheModeIsOpen) {
    play(Profile(), [](Player& player) {
        enterToShop(player, 12);
        Device::script("store.buy", "buy", 0.2);
        press(player, "PurchaseButton");
        player.wait(2);
        // The first day has brought the gems to 50, and each new day adds 40. Nobody leaves the
        // mode or presses a claim button here: the open mode has to notice the date, and the
        // calendar pays by itself.
        for (const int paid : {90, 130}) {
            closeModals(player);
            skipSeconds(24 * 3600);
            player.wait(1);
            press(player, "ThirtyDaysButton");
            player.wait(2);
            EXPECT_EQ(gems(), paid);
        }
    });
}
