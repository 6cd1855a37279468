/*
 * Plays through the ways to get a skin: buying, drawing, videos, links, offers on the map and
 * progress filled by won levels, then the bar for new items and a reward cell. Tests change the
 * configuration, start the game, tap real buttons and compare coins, worn skins and events. Waits
 * are part of the tests, since many checks concern what happens when a draw, a video or a screen
 * is interrupted. Runs that share a Profile show what survives a restart, also after the first was
 * killed.
 */
#include "play/meta/wardrobe.h"

#include "device/ad_mediation.h"
#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/economy/coins/level_currency.h"
#include "features/economy/rewards/reward_kinds.h"
#include "features/economy/rewards/reward_view.h"
#include "features/meta/city/city_config.h"
#include "features/meta/wardrobe/new_item_bar.h"
#include "framework/config/remote_config.h"
#include "framework/helpers/assets.h"
#include "framework/helpers/text_helpers.h"
#include "play/map.h"

using namespace results;
using namespace wardrobe;

// The button has to be present, as the result of find is used unchecked.
static bool works(Player& player, const char* button) {
    return player.find(button)->get<UiButtonBase>()->RespondsToInteraction();
}

TEST(Wardrobe, ASkinIsBoughtOnlyWithEnoughCoins) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            begin(player);
            // One coin short of the 1200 that snake_skin_5 costs. Both the buy button and the cell
            // itself must end in the popup, and continuing from it closes the wardrobe without a
            // purchase.
            setCoins(1199);
            open(player);
            player.tap(cell(player, "snake_skin_5").below("BuyButton")->rect()->screenRect().center());
            player.wait(1);
            player.tap("CancelButton");
            player.wait(1);
            tapCell(player, "snake_skin_5");
            player.wait(1);
            player.tap("ContinueButton");
            player.wait(1);
            EXPECT_FALSE(player.sees("SkinScreen") || player.sees("SkinBuyNoMoneyPopup"));
            EXPECT_EQ(coins(), 1199);
            EXPECT_EQ(events("skin_selected", {"id"}), "");

            // Exactly 500 + 1200, enough for both skins. The second tap on snake_skin_5 comes when
            // it is already owned and must not be charged again.
            setCoins(1700);
            open(player);
            tapCell(player, "snake_skin_4");
            tapCell(player, "snake_skin_5");
            tapCell(player, "snake_skin_5");
            close(player);
            EXPECT_EQ(coins(), 0);
            // Two purchases were made, but this text holds the later one; the unlock events below
            // list both in order.
            EXPECT_EQ(reported("currency_spend"), "skin SnakeSkin 1200 ");
            EXPECT_EQ(events("skin_unlocked", {"purchase_type", "method", "cost"}),
                      "Buy specific 500; Buy specific 1200");
            // Two skins were tapped, yet one selection is reported: the skin worn in the end.
            EXPECT_EQ(events("skin_selected", {"skinId", "method"}), "snake_skin_5 Manual");
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        begin(player);
        EXPECT_TRUE(owns("snake_skin_4"));
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_5");
        EXPECT_EQ(coins(), 0);
    });
}

TEST(Wardrobe, ADrawIsPaidWhenItEndsAndTheNextOneCostsMore) {
    play(Profile(), [](Player& player) {
        // One snake skin is owned from the start, so the first draw takes the first price, 500,
        // and the next one 750.
        Configs::Skin->SpecificThemeCost = {500, 750};
        begin(player);
        setCoins(1200);
        open(player);
        player.tap("UnlockRandomMoneyButton");
        player.wait(1);
        // Leaving in the middle of a draw cancels it. The wait afterwards is longer than a draw
        // takes, so a late payment would show up.
        close(player);
        player.wait(3);
        EXPECT_EQ(coins(), 1200) << "left before it had ended";
        EXPECT_FALSE(owns("snake_skin_2"));

        open(player);
        player.tap("UnlockRandomMoneyButton");
        player.wait(1);
        // Pressed again while the draw is running: this must neither start a second draw nor
        // charge twice.
        player.tap("UnlockRandomMoneyButton");
        player.wait(2.3);
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_2");
        // 1200 - 500 leaves 700, which is below the next price of 750, so the button is dead. The
        // 50 coins for the video bring the sum to exactly 750 and wake it again.
        EXPECT_EQ(coins(), 700);
        EXPECT_EQ(events("skin_unlocked", {"method", "cost"}), "random 500");
        EXPECT_TRUE(player.sees("750"));
        EXPECT_FALSE(works(player, "UnlockRandomMoneyButton"));

        player.tap("GetMoneyThroughAdsButton");
        ASSERT_TRUE(player.waitUntil([] { return coins() == 750; }));
        EXPECT_TRUE(works(player, "UnlockRandomMoneyButton"));
    });
}

TEST(Wardrobe, AnImpatientFingerDrawsOnceAndBuysNoSkinThatCameBeneathIt) {
    play(Profile(), [](Player& player) {
        begin(player);
        setCoins(3000);
        open(player);
        // Taps the place about four times a second, whatever lies beneath it. The wait is a little
        // shorter than the step of 0.25 to allow for the time of the tap itself.
        const auto drum = [&](Vector2 place, double seconds) {
            for (double passed = 0; passed < seconds; passed += 0.25) {
                player.tapBlindly(place);
                player.wait(0.22);
            }
        };
        const Vector2 draw = player.find("UnlockRandomMoneyButton")->rect()->screenRect().center();
        // Some 26 taps go by while one draw starts and ends, and just one may be paid. A second
        // would show in the sum, because it would cost more than 300.
        drum(draw, 6.5);
        player.wait(3);
        EXPECT_EQ(coins(), 3000 - 300) << "each draw costs more than the last";

        setCoins(3000);
        // The place is measured while the screen is open, as the cell can't be found once it is
        // closed. The tapping then starts before the screen opens and goes on while the cell comes
        // in under the finger. The 3000 coins would pay for the skin, so an unchanged sum proves
        // that no tap bought it.
        const Vector2 place = player.find("snake_skin_4")->rect()->screenRect().center();
        close(player);
        player.tapBlindly(place);
        SkinScreenView::open();
        drum(place, 2);
        EXPECT_EQ(coins(), 3000);
    });
}

TEST(Wardrobe, TheLastSkinIsFramedAlsoWhenItIsDrawnRightAfterAnother) {
    play(Profile(), [](Player& player) {
        begin(player);
        setCoins(10000);
        const SkinService::Skins left = SkinService::GetLockedSkins("SnakeSkin", SkinUnlockType::Money);
        // Unlocks all but the first two, so that the second draw has a single candidate. At least
        // two skins must be locked for money, or the subspan would start beyond the end.
        for (const auto& skin : std::span(left).subspan(2)) SkinService::find(skin->Id)->isSkinUnlocked(true);
        open(player);
        player.tap("UnlockRandomMoneyButton");
        player.wait(3.2);
        ASSERT_TRUE(player.sees("DrawFrame"));
        // Starts the last draw while the frame of the one before is still showing; the frame must
        // be there again at once.
        player.tap("UnlockRandomMoneyButton");
        player.wait(0.2);
        EXPECT_TRUE(player.sees("DrawFrame"));
    });
}

TEST(Wardrobe, AVideoGivesItsSkinHoweverTheDrawIsCutShort) {
    Profile profile;
    // Returns a second after the touch blocker appears, with the draw still going on. A failed
    // ASSERT leaves just this lambda, so the caller would carry on.
    const auto watch = [](Player& player) {
        open(player, 2);
        player.tap("UnlockRandomRewardedButton");
        ASSERT_TRUE(player.seesWithin(10, "TouchBlocker"));
        player.wait(1);
    };
    play(
        profile,
        [&](Player& player) {
            begin(player);
            watch(player);
            // The first draw is cut short by closing the screen, the second by killing the run.
            // Each video must still give exactly one skin, which is why environment_9 has to stay
            // locked.
            close(player);
            EXPECT_EQ(worn("Environment"), "environment_7");
            watch(player);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        begin(player);
        EXPECT_TRUE(owns("environment_7") && owns("environment_8"));
        EXPECT_FALSE(owns("environment_9"));
    });
}

TEST(Wardrobe, CellsUnlockForAVideoOrALinkAndLetGoOfTheirSkinsWithTheScreen) {
    play(Profile(), [](Player& player) {
        std::string opened;
        // Catches addresses instead of opening them. It reports success, since an address that
        // starts with the prefix is not empty.
        Phone::opener("https://", [&](const std::string& address) { return !(opened = address).empty(); });
        begin(player);
        open(player);
        tapCell(player, "snake_skin_14");
        // The skipped video must not give the skin. The script holds for one showing, so the
        // second tap on the same cell gets a whole video and succeeds.
        Device::script("rewarded.show", "skip");
        tapCell(player, "snake_skin_9");
        player.wait(8);
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_1");
        tapCell(player, "snake_skin_9");
        ASSERT_TRUE(player.waitUntil([] { return worn("SnakeSkin") == "snake_skin_9"; }));
        player.wait(1);
        tapCell(player, "snake_skin_3");
        close(player);
        EXPECT_NE(opened, "");
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_3");

        // With the screen closed the skin is unlocked but not put on. With it open, the same call
        // also puts the skin on, because a living cell responds. If closed screens kept listening,
        // snake_skin_7 would be worn here.
        SkinService::unlock(*SkinService::find("snake_skin_7"));
        player.wait(0.1);
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_3");
        open(player);
        SkinService::unlock(*SkinService::find("snake_skin_11"));
        player.wait(0.1);
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_11");
    });
}

TEST(Wardrobe, ASwipeTurnsOnePageAndADragUpwardsNone) {
    play(Profile(), [](Player& player) {
        begin(player);
        open(player);
        // Each title is the page expected after the drag. The first swipe goes back from the first
        // page and has nowhere to go. The second moves 400 across but 700 along the height, so it
        // counts as no swipe. The long ones move exactly one page each, forward twice and then
        // back.
        const std::tuple<Vector2, Vector2, const char*> drags[] = {{{200, 900}, {900, 900}, "Snakes"},
                                                                   {{600, 500}, {200, 1200}, "Snakes"},
                                                                   {{1000, 900}, {100, 880}, "Accessories"},
                                                                   {{1000, 900}, {100, 880}, "Places"},
                                                                   {{200, 900}, {900, 900}, "Accessories"}};
        for (const auto& [from, to, title] : drags) {
            player.drag(from, to);
            player.wait(0.6);
            EXPECT_TRUE(player.sees(title)) << title;
        }
        EXPECT_TRUE(player.sees("FOR COINS"));
        // The sharp s becomes two letters, accented letters and the ligature keep their form, and
        // a character without case passes through unchanged.
        EXPECT_EQ(upperCase("Für große Taten, fête, cœur, 音"), "FÜR GROSSE TATEN, FÊTE, CŒUR, 音");
    });
}

TEST(Wardrobe, APageMayBringItsOwnCells) {
    play(Profile(), [](Player& player) {
        Phone::opener("https://", [](const std::string&) { return true; });
        // One kind of cell for each of the first three pages. They are set before the game begins,
        // so the screen builds its pages from them.
        const char* const cells[] = {"SkinCustomLevelCell", "SkinCustomFollowCell", "SkinCustomProgressCell"};
        for (std::size_t i = 0; i < std::size(cells); ++i)
            Configs::CoilvaneSkins->SkinPages[i].CustomSkinSelectionView = Assets::Load<Template>(cells[i]);
        begin(player);
        open(player);
        EXPECT_TRUE(player.sees("Levels 0/7"));
        player.tap("Tab 1");
        player.wait(0.6);
        tapCell(player, "accessory_1");
        player.wait(0.5);
        EXPECT_EQ(worn("Accessory"), "accessory_1");
        player.tap("Tab 2");
        player.wait(0.6);
        // Changed while the page is open: the cell must drop its lock without being rebuilt by a
        // new opening of the screen.
        SkinService::find("environment_2")->isSkinUnlockable(true);
        EXPECT_FALSE(cell(player, "environment_2").below("LockIcon")->active());
        tapCell(player, "environment_2");
        EXPECT_TRUE(player.waitUntil([] { return worn("Environment") == "environment_2"; }));
    });
}

// --- after a level ---

TEST(SkinOffer, ComesOnTheMapAfterTheEighteenthLevelAndItsAdvertisement) {
    play(Profile({"SagaMap", "SkinOffers"}), [](Player& player) {
        // Keys and values belong together by position. Both advertisement times become 1, so that
        // an interstitial can come within this short run.
        RemoteConfig::GetInstance().Init(
            R"({"data": {"keys": ["oskeln_ads_first_interstitial_delay",
            "oskeln_ads_interstitial_display_interval"], "values": ["1", "1"]}})");
        int advertisements = 0;
        AdMediation::events(AdKind::Interstitial).displayed += [&](const AdFacts&) { ++advertisements; };
        saga::goHome(player, 18);
        saga::playNext(player);
        Configs::Coilvane->DailyGiftEnabled = Configs::CityBuilding->CityBuildingEnabled = true;  // due, too
        Configs::Coilvane->DailyGiftMinSession = 1;
        win(player);
        player.tap("PlainContinueButton");
        ASSERT_TRUE(player.seesWithin(15, "RewardedSkinOfferPopup"));
        // The gift and the city presentation are due at the same moment, but the skin offer has to
        // come alone.
        EXPECT_FALSE(player.sees("DailyGiftPopup") || player.sees("CityBuildingPresentationPopup"));
        EXPECT_EQ(advertisements, 1);
        player.wait(1);
        player.tap("ClaimButton");
        EXPECT_TRUE(player.waitUntil([] { return worn("SnakeSkin") == "snake_skin_7"; }));
        EXPECT_TRUE(player.seesWithin(3, "Wardrobe"));
    });
}

TEST(SkinOffer, TakesTurnsAndGivesOnlyForAWholeVideo) {
    play(Profile({"SkinOffers"}), [](Player& player) {
        // No longer a skin for a video, so it drops out of the offers and the round below is three
        // skins long.
        settingsOf("environment_12").UnlockType = SkinUnlockType::Buy;
        Configs::Skin->RewardedPopupSkinsStartLevel = 10;
        Configs::Skin->RewardedPopupSkinsLevelInterval = 5;
        begin(player);
        // Being at level n + 1 means that n are completed, hence the extra one.
        const auto isOfferedAt = [&](int completed) {
            goTo(player, completed + 1);
            game().isLevelContinueTrigger(true);
            player.wait(1);
            return player.sees("RewardedSkinOfferPopup");
        };
        EXPECT_FALSE(isOfferedAt(19));
        // Offers fall due at 10, 15, 20 and so on. Level 20 is two intervals after the start and
        // brings the third skin, snake_skin_11; 25 is three intervals on and starts the round
        // again with snake_skin_7. At 35, five intervals on, it would be the third again, which is
        // owned by then.
        ASSERT_TRUE(isOfferedAt(20));
        player.tap("ClaimButton");
        ASSERT_TRUE(player.waitUntil([] { return worn("SnakeSkin") == "snake_skin_11"; }));
        player.wait(1.2);
        EXPECT_TRUE(player.sees("It's yours!"));
        player.wait(1);
        EXPECT_FALSE(isOfferedAt(20));

        ASSERT_TRUE(isOfferedAt(25));
        Device::script("rewarded.show", "skip");
        player.tap("ClaimButton");
        // A skipped video closes the offer as well, just without giving the skin.
        EXPECT_TRUE(player.waitUntil([&] { return !player.sees("RewardedSkinOfferPopup"); }));
        EXPECT_FALSE(owns("snake_skin_7"));

        ASSERT_TRUE(isOfferedAt(35)) << "the last one is owned, so the first comes";
        player.wait(1.2);
        player.tap("No, thanks");
        player.wait(1);
        EXPECT_FALSE(player.sees("RewardedSkinOfferPopup"));
    });
}

// Makes two skins fill up by winning. The upper bound of the step is exclusive, so 60 and 61 give
// exactly 60 percent a win, and two wins fill a skin. Fixing the coins of a level in the same way
// keeps chance out of the sums.
static void beginFilling(Player& player) {
    for (const char* id : {"snake_skin_9", "snake_skin_10"})
        settingsOf(id).UnlockType = SkinUnlockType::Progress;
    Configs::Skin->MinLevelForProgressSkin = 0;
    Configs::Skin->MinProgress = 60;
    Configs::Skin->MaxProgress = 61;
    Configs::LevelCurrency->CurrencyFromLevelCompleteMin =
        Configs::LevelCurrency->CurrencyFromLevelCompleteMax = 25;
    switchLimitsOff();
    begin(player);
}

static void winAndFill(Player& player, int level) {
    goTo(player, level);
    win(player);
    player.wait(2.5);
}

TEST(SkinProgress, PaysTheLevelOnceWithAndWithoutTheBar) {
    Profile profile;
    play(profile, [](Player& player) {
        beginFilling(player);
        // The step is read when a level is won, so it can still be changed after the start: two
        // wins at 10 make the 20% expected below.
        Configs::Skin->MinProgress = 10;
        Configs::Skin->MaxProgress = 11;
        winAndFill(player, 9);
        game().isCoinMultiplierEnabled(true);
        player.wait(1);
        int before = coins();
        player.tap("CancelButton");
        player.wait(4);
        EXPECT_EQ(coins() - before, 50);

        winAndFill(player, 5);
        EXPECT_TRUE(player.sees("+50") && player.sees("20%"));
        // Taken after the win, so the difference shows that the coins arrive with the tap on the
        // button and not before.
        before = coins();
        player.tap("ContinueButton");
        player.wait(2);
        EXPECT_EQ(coins() - before, 50);
        EXPECT_EQ(LevelService::CompletedLevels(), 5);
        // A distinct sum for the next start: if the level's pay were still noted as owed, it would
        // come on top of the 7.
        setCoins(7);
    });
    play(profile, [](Player& player) {
        begin(player);
        EXPECT_EQ(coins(), 7) << "nothing is owed any more";
    });
}

TEST(SkinProgress, AFullSkinWaitsForItsVideoAndOneLetGoWaitsInTheWardrobe) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            beginFilling(player);
            winAndFill(player, 5);
            // The second win brings 60 + 60 percent and fills the skin. Its video is skipped and
            // the run killed, so the full skin has to be stored to be offered again.
            winAndFill(player, 6);
            Device::script("rewarded.show", "skip");
            player.tap("Get Bee");
            player.wait(1);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        beginFilling(player);
        // One win alone gives 60 percent, so the offer that follows shows that the full skin was
        // kept.
        winAndFill(player, 5);
        player.tap("Get Bee");
        ASSERT_TRUE(player.seesWithin(10, "ContinueButton"));
        EXPECT_EQ(worn("SnakeSkin"), "snake_skin_9");

        winAndFill(player, 5);
        winAndFill(player, 6);
        // Letting the skin go ends its filling for good, which leaves nothing for the next win to
        // fill. It can still be had from its cell in the wardrobe.
        player.tap("LoseSkinButton");
        EXPECT_TRUE(player.seesWithin(2, "Maybe next time"));
        winAndFill(player, 6);
        EXPECT_TRUE(player.sees("CoilvaneLevelCompletePopup")) << "nothing is left to fill";
        goTo(player, 7);
        open(player);
        tapCell(player, "snake_skin_10");
        EXPECT_TRUE(player.waitUntil([] { return worn("SnakeSkin") == "snake_skin_10"; }));
    });
}

TEST(NewItemBar, AddsTheWonLevelOnTheWayToTheNextThing) {
    play(Profile(), [](Player& player) {
        const auto table = NewItemsUnlockConfig::Load();
        const char* written =
            R"({"sets":[{"levelSet":0,"items":[{"item":1,"level":12},{"item":2,"level":30}]}]})";
        read(*table, Json::parse(written));
        ASSERT_TRUE(table->Save());
        // The saved text must equal the written one, including the order of its fields.
        EXPECT_EQ(Json::parse(*Files::read(Files::list("_Coilvane").at(0))).text(), written);
        begin(player);
        // Items come at levels 12 and 30, so the bar is 30 - 12 = 18 long. Winning level 20 moves
        // it from 19 - 12 = 7 to 8, and level 30 completes it.
        for (const auto& [level, before, after] : {std::tuple(20, "7/18", "8/18"), {30, "17/18", "18/18"}}) {
            goTo(player, level);
            game().isLevelComplete(true);
            EXPECT_TRUE(player.seesWithin(3, before));
            EXPECT_TRUE(player.seesWithin(3, after));
        }
        for (const bool hides : {true, false}) {
            Configs::Coilvane->NewItemBarHideWhenAllUnlock = hides;
            // Past the last item there is nothing to count towards, so the setting decides whether
            // the bar is hidden or announces more.
            goTo(player, 31);
            win(player);
            EXPECT_EQ(player.sees("Coming soon"), !hides);
            EXPECT_EQ(player.sees("ItemIcon"), !hides);
        }
    });
}

TEST(RewardCell, ShowsTheMultipliedAmountAMomentLater) {
    play(Profile(), [](Player& player) {
        begin(player);
        Reward reward;
        reward.RewardDefinition = Configs::CoilvaneRewards->GetRewardDefinition<CoinReward>();
        reward.Amount = 15;
        auto& view =
            Assets::Instantiate<RewardView>("RewardCell", &game().gameCanvasEntity()->view().Value->object());
        view.SetupReward(reward);
        // The old amount stays for a moment before 15 * 2 replaces it, so the first check must
        // come without a wait.
        view.ApplyMultiplier(reward, 2);
        EXPECT_TRUE(player.sees("+15"));
        EXPECT_TRUE(player.seesWithin(0.2, "+30"));
    });
}
