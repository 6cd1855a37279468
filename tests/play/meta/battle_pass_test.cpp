/*
 * Plays a season of the pass from its first day to its end: tokens that climb levels, rewards, the
 * booster, purchases, reminders and clocks that go wrong. A test usually shares one profile
 * between several runs and sets up the season's costs and the time in a run before it arrives on
 * the map, since neither is carried over. From then on it earns tokens and taps rewards, and
 * compares coins, saved values and reports. The season lasts 7 days and its last chance 2 more,
 * which the times in the tests build on.
 */
#include "device/app_store.h"
#include "device/notification_center.h"
#include "engine/base/preferences.h"
#include "engine/scene/world.h"
#include "features/meta/battle_pass/battle_pass_popups.h"
#include "features/meta/battle_pass/battle_pass_screen.h"
#include "features/meta/battle_pass/battle_pass_systems.h"
#include "features/meta/battle_pass/game_rewards.h"
#include "features/meta/battle_pass/token_screen.h"
#include "framework/config/remote_config.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/notification_service.h"
#include "play/console.h"
#include "play/map.h"
#include "play/meta/wardrobe.h"

using namespace results;
using Service = BattlePassService;
using Reward = std::shared_ptr<IBattlePassRewardConfiguration>;

namespace {

constexpr double Hour = 3600, Day = 24 * Hour;
// The helpers of the map need the first extra; the second brings the pass.
const Extras::Names OnTheMap{"SagaMap", "SeasonPass"};

IBattlePassConfig& season() { return *Configs::EasterBattlePass; }
// Looked up anew at each call by the season's current id, so it follows a test that changes the
// id. The result is dereferenced at once, so the pass must exist already.
BattlePassEntity& pass() { return *Service::GetBattlePassById(season().EventId()); }
// Counts only the tokens towards the next level. With costs of 10, 20 and 30, a total of 45 leaves
// 15 here.
std::int32_t tokens() { return pass().battlePassTokenAmount().Value; }
std::string seasonReports() {
    return events("battle_pass_main", {"event_status", "total_hours", "is_premium"});
}

Reward coinsOf(std::int32_t amount) {
    const auto reward = std::make_shared<CoinsBattlePassRewardConfiguration>();
    reward->CoinAmount = amount;
    return reward;
}

template <class Kind>
Reward skinOf(std::string id) {
    const auto reward = std::make_shared<Kind>();
    reward->SkinId = std::move(id);
    return reward;
}

// Before the game has started: 250 coins free and 400 premium on each level.
void setCosts(std::initializer_list<std::int32_t> costs) {
    // The levels of the season are replaced, so there are as many as there are costs. A fully
    // claimed level is worth 650 coins, from which the sums in the tests are made. A later run has
    // to set the costs again.
    season().Settings.Levels.clear();
    for (const std::int32_t cost : costs) {
        BattlePassInstanceLevelConfiguration& level = season().Settings.Levels.emplace_back();
        level.LevelUpCost = cost;
        level.Free = coinsOf(250);
        level.Premium = coinsOf(400);
    }
}

// Every run begins at the same moment otherwise, and in universal time.
void startLater(double seconds, double zoneHours = 0) {
    // Counts from the clock's present time, so calls within one run add up: 23 hours, then 2, then
    // minus 2 end at 23 again.
    Clock::source(std::make_shared<SteppedClock>(Clock::utcNow() + TimeSpan::ofSeconds(seconds),
                                                 TimeSpan::ofHours(zoneHours)));
}

// Node 25 comes next on the map, which is far enough for the season to start with its usual
// settings; node 12 is not.
void arrive(Player& player) {
    saga::goHome(player, 25);
    player.wait(2);  // until videos and prices are there
}

// Grants under a fixed id, so it doesn't fit a test that renames the season. The short wait lets
// the game count the tokens before they are compared.
void earn(Player& player, std::int32_t amount) {
    Service::grantTokens("Easter2024", amount);
    player.wait(0.05);
}

// Returns the screen after its opening has settled. It must have opened by then, as the view that
// was found is dereferenced.
BattlePassMainScreenView& open(Player& player) {
    Service::ShowMainScreen(pass(), "open_button");
    player.wait(1.5);
    return *World::find<BattlePassMainScreenView>();
}

// Rows count from zero: row 0 holds the rewards of level 1.
BattlePassRewardUiViewCell& row(Player& player, int index) {
    return *player.find(format("BattlePassUiViewCell{0}", index))->get<BattlePassRewardUiViewCell>();
}

// Tapped by place, because the free and the premium button are reached through their row and not
// by a name of their own.
void tap(Player& player, const Ref<BattlePassRewardButtonView>& button) {
    player.tap(button->rect().screenRect().center());
    player.wait(0.3);
}

// The first call installs the sink, and the static guard keeps later calls from adding another.
// Tests therefore call it once before the moment they care about, even without using the result.
// Warnings and worse from the pass or from saving are collected.
std::vector<std::string>& complaints() {
    static std::vector<std::string> lines;
    [[maybe_unused]] static const int sink =
        addLogSink([](LogLevel level, std::string_view source, std::string_view text) {
            if (level >= LogLevel::Warning && (source == "BattlePass" || source == "Saving"))
                lines.emplace_back(text);
        });
    return lines;
}

}  // namespace

// The season may start from level 26, so it isn't there at 25 and begins with the win that leads
// on. Its 168 hours are the 604800 seconds between the saved start and end. In the second run
// there is no second report of a start, and the new mark has given way to a badge.
TEST(SeasonPass, StartsByPlayingIntroducesItselfAndPaysTokensForWins) {
    Profile profile(OnTheMap);
    play(
        profile,
        [](Player& player) {
            season().BattlePassStartLevel = 26;
            saga::goHome(player, 25);
            EXPECT_FALSE(player.sees("Pass"));
            saga::playNext(player);
            saga::winAndContinue(player);
            EXPECT_EQ(seasonReports(), "start 168 False");
            EXPECT_EQ(events("reward_stage", {"reward_name", "milestone_index"}), "Coins_25 1; Coins_50 1");
            EXPECT_EQ(*parseInteger(Preferences::getText("BattlePass.Easter2024.End")) -
                          *parseInteger(Preferences::getText("BattlePass.Easter2024.Start")),
                      604800);
            EXPECT_TRUE(player.sees("NewIconContainer"));
            EXPECT_TRUE(player.sees("6d 23h"));

            saga::playNext(player);
            ASSERT_TRUE(player.sees("EasterPassIntroPopup"));
            player.tap("ContinueButton");
            player.wait(1);
            EXPECT_TRUE(player.sees("0/5"));
            const std::string screens = events("screen_view", {"screen_name", "details"});
            EXPECT_NE(screens.find("battle_pass_rewards_screen intro_popup"), screens.npos) << screens;
            player.pressBack();
            player.wait(1);
            // The win pays 5 tokens, just the cost of the first level. The game is killed one
            // frame later, so the next run finds level 1 only if it was saved at once.
            game().isLevelComplete(true);
            player.wait(1.0 / 60);
            EXPECT_EQ(reported("currency_receive"), "NormalLevelComplete  5 ");
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Pass"));
        player.wait(1);
        EXPECT_EQ(levelOf(pass()), 1) << "the level is saved in the frame of the win";
        EXPECT_EQ(seasonReports(), "");
        EXPECT_FALSE(player.sees("NewIconContainer"));
        EXPECT_TRUE(player.find("Pass")->below("Badge")->active());
        player.tap("Pass");
        ASSERT_TRUE(player.seesWithin(1, "Step 2"));
        player.wait(1);
        EXPECT_TRUE(player.sees("TutorialFinger"));
        // The finger points at the first reward until that is claimed.
        tap(player, row(player, 0).FreemiumView);
        EXPECT_FALSE(row(player, 0).FreemiumView->TutorialFinger->active());
    });
}

// After 5 and 40 tokens the costs of 10 and 20 are paid and 15 remain. The bar has to show the two
// levels one after the other before it stops at 15. The last 100 fill the top level, and what is
// left over is dropped.
TEST(SeasonPass, TokensClimbStepByStepAndTheBarCountsThem) {
    play(Profile(OnTheMap), [](Player& player) {
        setCosts({10, 20, 30});
        arrive(player);
        const BattlePassTokenUiView& bar = *World::find<BattlePassTokenScreenView>()->Bar;
        const auto shown = [&] { return bar.MoneyText->text() + " at " + bar.LevelLabel->Text(); };
        earn(player, 5);
        player.wait(1.8);
        EXPECT_EQ(shown(), "5 at 0");

        earn(player, 40);  // while it lingers
        EXPECT_EQ(levelOf(pass()), 2);
        EXPECT_EQ(tokens(), 15);
        // Two levels have been reached, with a free and a premium reward each.
        EXPECT_EQ(Service::GetAvailableRewards("Easter2024").size(), 4u);
        for (const char* step : {"0 at 1", "0 at 2", "15 at 2"})
            EXPECT_TRUE(player.waitUntil([&] { return shown() == step; }, 1.5)) << step;

        // Waits for the moment in which the bar has begun to fade, as new tokens must bring it
        // back from there too.
        ASSERT_TRUE(player.waitUntil(
            [] { return World::find<BattlePassTokenScreenView>()->CanvasGroup->alpha() < 1; }));
        earn(player, 100);  // while it fades
        EXPECT_TRUE(player.waitUntil([&] { return shown() == "30 at Max"; }, 3));
        EXPECT_EQ(tokens(), 0);
        EXPECT_TRUE(player.waitUntil([&] { return !bar.object().active(); }, 2));
        // At the top there is nothing left to climb, so these tokens must not show the bar again.
        earn(player, 5);
        player.wait(0.5);
        EXPECT_FALSE(bar.object().active());
    });
}

TEST(SeasonPass, StepsThatAnUpdateMakesCheaperArePassedWithWhatWasGatheredForThem) {
    // In the season, in its last chance, and seconds before and after the end of that.
    for (const double days : {1., 7.2, 8.99997, 9.0001}) {
        // With 7 and 2 days, the season is over after 9. The two last values lie about 3 seconds
        // before that and 9 seconds after it.
        SCOPED_TRACE(days);
        const Profile profile(OnTheMap);
        play(profile, [](Player& player) {
            setCosts({10, 50, 50});
            arrive(player);
            // Pays level 1 and leaves 45 of the 50 for level 2. At the new cost of 20 they pass
            // levels 2 and 3, and 5 remain.
            earn(player, 10 + 45);
            // The two rewards of level 1 are taken now, so the four found later can only belong to
            // levels 2 and 3.
            for (BattlePassEntity* reward : Service::GetAvailableRewards("Easter2024"))
                Service::collect({*reward, {}}, true);
        });
        play(profile, [&](Player& player) {
            setCosts({10, 20, 20});
            startLater(days * Day);
            arrive(player);
            EXPECT_EQ(levelOf(pass()), 3);
            EXPECT_EQ(tokens(), 5);
            EXPECT_EQ(Service::GetAvailableRewards("Easter2024").size(), 4u);
            EXPECT_TRUE(player.sees("Pass"));
        });
    }
}

TEST(SeasonPass, EachKindOfLevelPaysItsOwnTokens) {
    play(Profile({"SeasonPass"}), [](Player& player) {
        // A level this dear isn't reached here, so the difference in tokens is exactly what a win
        // has paid.
        setCosts({1000});
        season().BattlePassStartLevel = 1;
        season().ReceiveTokensFromBonusLevelComplete = false;
        season().Theme->ShowIntroPopupOnFirstActive = false;
        begin(player);
        EXPECT_TRUE(player.sees("PassInLevel")) << "without the map its button stands beside the board";
        // A rule of its own, run by hand below. The kind and the win are put back before the next
        // wait, so no frame in between shows the game a won level.
        AwardTokensOnLevelCompleteSystem award;
        const std::pair<const char*, int> kinds[] = {
            {LevelKind::Boss, 10},     {LevelKind::Plexen3D, 8}, {LevelKind::Adventure, 5},
            {LevelKind::Challenge, 0}, {LevelKind::Bonus, 0},    {LevelKind::MonthlyCalendar, 0}};
        for (const auto& [kind, worth] : kinds) {
            const std::int32_t before = tokens();
            // The win is shown to this one rule alone, as there is no such level on the board.
            game().ReplaceLevelType(kind);
            game().isLevelComplete(true);
            static_cast<IExecuteSystem&>(award).Execute();
            game().isLevelComplete(false);
            game().ReplaceLevelType(LevelKind::Normal);
            player.wait(0.05);
            EXPECT_EQ(tokens() - before, worth) << kind;
        }
    });
}

// Only level 1 is reached, so a tap on row 1 pays nothing and explains why. The premium reward
// survives a broken-off video, comes with the second one, and isn't paid again at a third tap.
TEST(SeasonPass, RewardsArePaidOnceFreeForATapAndPremiumForAVideo) {
    Profile profile(OnTheMap);
    play(
        profile,
        [](Player& player) {
            setCosts({10, 10, 10});
            arrive(player);
            earn(player, 10);
            open(player);
            setCoins(0);
            tap(player, row(player, 1).FreemiumView);
            EXPECT_TRUE(player.sees("Find more eggs first."));

            Device::script("rewarded.show", "skip");
            tap(player, row(player, 0).PremiumView);
            player.wait(8);
            EXPECT_EQ(coins(), 0);
            EXPECT_TRUE(row(player, 0).PremiumView->AdIcon->active());
            tap(player, row(player, 0).PremiumView);
            player.wait(8);
            EXPECT_EQ(coins(), 400);
            tap(player, row(player, 0).PremiumView);
            EXPECT_TRUE(player.sees("You have this already."));

            // Tapped without the helper's wait: the report is checked and the game killed right
            // after the tap. The next run must still find 400 and 250, which make 650 coins.
            player.tap(row(player, 0).FreemiumView->rect().screenRect().center());
            EXPECT_EQ(events("reward_claim", {"reward_name", "is_claimed_all", "is_premium"}),
                      "Coins_400 False True; Coins_250 False False");
            EXPECT_EQ(reported("currency_receive"), "battlepass Easter2024_free 250 ");
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        setCosts({10, 10, 10});
        arrive(player);
        EXPECT_EQ(coins(), 650);
        EXPECT_EQ(Preferences::getInt("BattlePass.Easter2024.0.Reward.0.State"), 2);
        EXPECT_FALSE(Service::HasAnyAvailableRewards("Easter2024"));

        earn(player, 10);
        open(player);
        // The video for one reward has been started when the purchase of all of them arrives.
        // Three levels of 650 make 1950 coins, so the reward under way must not be paid by both.
        player.tap(row(player, 1).PremiumView->rect().screenRect().center());
        season().Theme->GetAllRewardsIapProduct->Grant();
        player.wait(8);
        EXPECT_EQ(coins(), 3 * 650) << "the video's reward came with all the others";
    });
}

TEST(SeasonPass, SkinsAreUnlockedAndPutOnOrPaidInCoins) {
    play(Profile(OnTheMap), [](Player& player) {
        setCosts({1, 1, 1, 1});
        // A reference to the season's own levels, changed before the pass starts. Levels 1 and 2
        // carry the same skin on purpose, since the second one has to be paid in coins.
        auto& levels = season().Settings.Levels;
        levels[0].Free = levels[1].Free = skinOf<SnakeSkinBattlePassRewardConfiguration>("snake_skin_bunny");
        levels[2].Free = skinOf<SoundSkinBattlePassRewardConfiguration>("sound_duck");
        // A reward that only points to a shared one. It must pay like the one inside, here 7
        // coins.
        const auto shared = std::make_shared<TemplateBattlePassRewardConfiguration>();
        shared->Template = std::make_shared<ScriptableTemplateBattlePassRewardConfiguration>();
        shared->Template->BattlePassRewardConfiguration = coinsOf(7);
        levels[3].Free = shared;
        // An empty reward hides its button without a complaint. A missing one has no line to it
        // either, but is complained about once.
        levels[0].Premium = std::make_shared<EmptyBattlePassRewardConfiguration>();
        levels[1].Premium = nullptr;
        complaints();
        arrive(player);
        EXPECT_EQ(complaints().size(), 1u) << "of the missing reward";
        earn(player, 4);
        open(player);
        setCoins(0);
        EXPECT_FALSE(row(player, 0).PremiumView->object().active());
        EXPECT_FALSE(row(player, 1).LineToPremium->active());

        // The popup stays for a while after the claim: still there after 1.4 seconds, gone 0.7
        // seconds later. The skin is put on without a further tap.
        const auto claimSkin = [&](int level, const char* popup) {
            tap(player, row(player, level).FreemiumView);
            player.wait(0.4);
            ASSERT_TRUE(player.sees(popup));
            player.tap("ClaimButton");
            player.wait(1.4);
            EXPECT_TRUE(player.sees(popup));
            player.wait(0.7);
            EXPECT_FALSE(player.sees(popup));
        };
        claimSkin(0, "BattlePassSkinUnlockedPopup");
        claimSkin(2, "BattlePassSoundUnlockedPopup");
        EXPECT_EQ(wardrobe::worn(SkinType::SnakeSkin), "snake_skin_bunny");
        EXPECT_EQ(wardrobe::worn(SkinType::Sound), "sound_duck");
        EXPECT_EQ(coins(), 0);

        // This skin is owned already, so 300 coins come in its place. With the 7 of the shared
        // reward the purse ends at 307.
        tap(player, row(player, 1).FreemiumView);
        EXPECT_EQ(reported("currency_receive"), "Easter2024 skin_reward 300 skin_fallback_currency");
        tap(player, row(player, 3).FreemiumView);
        EXPECT_EQ(coins(), 307);
    });
}

TEST(SeasonPass, TheTrackPassesByAtTheFirstVisitAndJumpsLater) {
    play(Profile(OnTheMap), [](Player& player) {
        arrive(player);
        earn(player, 115);
        ASSERT_EQ(levelOf(pass()), 8);
        // Distance from the middle of the window to the eighth row, that of the level just
        // reached. Small means that the track has come to rest there.
        const auto offCentre = [&] {
            const Rect window = player.find("Scroll")->rect()->screenRect();
            return std::abs(row(player, 7).rect().screenRect().center().y - window.center().y);
        };
        // True says that the screen was opened. The second call, while it is open, must be
        // refused.
        EXPECT_TRUE(Service::ShowMainScreen(pass(), "open_button"));
        player.wait(0.2);
        EXPECT_FALSE(Service::ShowMainScreen(pass(), "open_button"));
        // At 1 the track is still at its start. On the first visit it then glides to the reached
        // level, and the finger appears only after it has arrived.
        EXPECT_NEAR(World::find<BattlePassMainScreenView>()->Scroll->verticalPosition(), 1, 0.001);
        EXPECT_FALSE(player.sees("TutorialFinger"));
        player.wait(1.2);
        EXPECT_LT(offCentre(), 2);
        EXPECT_FALSE(player.sees("TutorialFinger"));
        EXPECT_TRUE(player.seesWithin(0.4, "TutorialFinger"));
        player.pressBack();
        player.wait(1);
        player.tap("Pass");
        // On a later visit the row is in the middle after a tenth of a second, without the glide.
        player.wait(0.1);
        EXPECT_LT(offCentre(), 2);
    });
}

TEST(SeasonPass, TheBoosterMultipliesTokensUntilItsTimeIsUp) {
    Profile profile(OnTheMap);
    play(
        profile,
        [](Player& player) {
            arrive(player);
            open(player);
            player.tap("GetTokensBoosterButton");
            player.wait(0.8);
            EXPECT_TRUE(player.sees("24:00h"));
            EXPECT_TRUE(player.sees("Find 2x the eggs for 24 hours, or until the season ends."));
            player.tap("BuyButton");
            player.wait(1.5);
            EXPECT_FALSE(player.sees("EasterPassTokensBoosterPopup"));
            EXPECT_TRUE(player.sees("2x on all awarded tokens"));
            // Two tokens arrive as they would for a win, and the booster makes 4 of them. The
            // report must give the multiplied number and name the booster.
            Service::CreateTokensReceivedEntity(pass(), 2, "NormalLevelComplete");
            player.wait(0.05);
            EXPECT_EQ(tokens(), 4);
            EXPECT_TRUE(
                events("currency_receive", {"amount", "boosters"}).ends_with("4 token_multiplier_iap"));
        },
        EndOfRun::Killed);
    for (const bool isFromEarlierVersion : {false, true}) {
        play(profile, [&](Player& player) {
            // The clock is now 23 hours on and its zone 9 hours east. Of the 24 hours one must be
            // left, so the zone may not count, neither with the date that the game saved nor with
            // the local date written below.
            startLater(23 * Hour, 9);  // far in the east by now
            if (isFromEarlierVersion)
                PlayerPrefs::SetDateTime("Easter2024_TokensBoosterPurchaseDate",
                                         Clock::now() - TimeSpan::ofHours(23));
            // A multiplier of 0 would wipe out earned tokens. The booster must treat it as 1.
            season().TokensBoosterMultiplier = 0;
            arrive(player);
            EXPECT_EQ(pass().battlePassTokensBooster().Value, 1);
            EXPECT_NEAR(pass().battlePassTokensBoosterCountdown().Value, Hour, 60);
            open(player);
            EXPECT_TRUE(player.sees("ActiveTokensBoosterPanel"));
            // Now 25 hours after the purchase, so the booster ends under the open screen. When the
            // clock goes back by the same two hours it must return, so running out may not delete
            // the purchase.
            startLater(2 * Hour);
            player.wait(0.1);
            EXPECT_FALSE(pass().hasBattlePassTokensBooster());
            EXPECT_FALSE(player.sees("ActiveTokensBoosterPanel"));
            startLater(-2 * Hour);
            player.wait(0.1);
            EXPECT_TRUE(pass().hasBattlePassTokensBooster()) << "the clock was wrong for a moment";
        });
    }
}

TEST(SeasonPass, BuyingAllInTheLastChanceGivesTheRestAndEndsTheSeason) {
    Profile profile(OnTheMap);
    play(profile, [](Player& player) {
        setCosts({10, 10, 10, 10});
        arrive(player);
        earn(player, 20);
    });
    play(profile, [](Player& player) {
        setCosts({10, 10, 10, 10});
        // Twenty seconds before the seven days are over, so the last chance begins while the game
        // runs.
        startLater(7 * Day - 20);
        arrive(player);
        ASSERT_TRUE(player.waitUntil([] { return pass().isBattlePassLastChance(); }, 30));
        player.wait(0.6);
        EXPECT_TRUE(player.find("Pass")->below("Badge")->active());
        setCoins(0);
        // The first tap brings the offer on top of the track. The back key closes the offer alone,
        // and the rewards can then be claimed beneath it.
        player.tap("Pass");
        player.wait(1);
        EXPECT_TRUE(player.sees("Last chance!"));
        player.pressBack();
        player.wait(1);
        EXPECT_FALSE(player.sees("Last chance!"));
        tap(player, row(player, 0).FreemiumView);
        EXPECT_TRUE(player.waitUntil([] { return coins() == 250; })) << "what was earned stays free";
        player.pressBack();
        player.wait(1);
        EXPECT_TRUE(player.find("Pass")->below("Badge")->active()) << "there is more of it";
        player.tap("Pass");
        player.wait(1);
        // Counts only the levels that weren't reached: 3 and 4, at 650 each. What levels 1 and 2
        // still hold was earned and isn't advertised as part of the purchase.
        EXPECT_EQ(player.text("GoldRewardLabel"), "+1300");
        // The first try to buy is called off, and the second must work on the same popup.
        Device::script("store.buy", "cancel");
        player.tap("PurchaseButton");
        player.wait(2);
        player.tap("PurchaseButton");
        ASSERT_TRUE(player.seesWithin(3, "EasterBattlePassIapSuccessPopup"));
        player.wait(0.5);
        // Four levels of 650 make 2600, including the 250 claimed before, which may not be paid
        // again.
        EXPECT_EQ(coins(), 4 * 650);
        EXPECT_TRUE(events("currency_receive", {"balance"}).ends_with(" 2600"));
        EXPECT_TRUE(pass().areBattlePassAllRewardsClaimed());
        EXPECT_EQ(events("reward_stage", {"milestone_index", "is_claimed_all"}),
                  "3 True; 3 True; 4 True; 4 True");
        // Ends as complete because everything has been claimed, with the 168 hours of the season
        // proper. The pass then leaves the map although its last chance would still run.
        EXPECT_EQ(seasonReports(), "complete 168 True");
        player.tap("PlayButton");
        player.wait(1);
        player.pressBack();
        player.wait(1);
        EXPECT_TRUE(player.sees("PlayLevelButton"));
        EXPECT_FALSE(player.sees("Pass"));
    });
}

// With a single level that is reached, the purchase has nothing more to give, so the last chance
// opens without an offer. The season stays active after the first claim and ends with the second,
// without its remaining reminder.
TEST(SeasonPass, WhoHasReachedTheTopClaimsTheRestInTheLastChanceAndIsOfferedNothing) {
    Profile profile(OnTheMap);
    play(profile, [](Player& player) {
        setCosts({10});
        arrive(player);
        earn(player, 10);
        open(player);
    });
    play(profile, [](Player& player) {
        setCosts({10});
        startLater(8 * Day);
        arrive(player);
        setCoins(0);
        EXPECT_TRUE(player.find("Pass")->below("Badge")->active());
        player.tap("Pass");
        player.wait(1.5);
        EXPECT_FALSE(player.sees("Last chance!"));
        tap(player, row(player, 0).FreemiumView);
        EXPECT_TRUE(pass().isBattlePassActive());
        tap(player, row(player, 0).PremiumView);
        player.wait(8);
        EXPECT_EQ(coins(), 650);
        EXPECT_FALSE(pass().isBattlePassActive());
        EXPECT_FALSE(NotificationService::Instance().IsEventScheduled(1806));
        EXPECT_EQ(seasonReports(), "complete 168 False");
    });
}

TEST(SeasonPass, TheBackKeyLeavesTheThanksBeforeTheScreenBeneath) {
    play(Profile(OnTheMap), [](Player& player) {
        arrive(player);
        open(player);
        player.tap("GetAllRewardsButton");
        player.wait(0.8);
        player.tap("PurchaseButton");
        player.wait(2);
        // Listed from top to bottom: one press of the back key may close just one of them.
        for (const char* top : {"EasterBattlePassIapSuccessPopup", "EasterPassMainScreen"}) {
            ASSERT_TRUE(player.sees(top));
            player.pressBack();
            player.wait(1);
            EXPECT_FALSE(player.sees(top));
        }
    });
}

TEST(SeasonPass, PaidRewardsArriveOnceWheneverTheGameIsKilled) {
    for (const bool hasAnswered : {false, true}) {
        Profile profile(OnTheMap);
        play(profile, [&](Player& player) {
            setCosts({10, 10});
            arrive(player);
            setCoins(0);
            open(player);
            // Puts itself in front of the game's own handler, which it keeps in its capture. The
            // process then ends on the spot, without destructors, either before the game has
            // learned of the purchase or right after. The return is there only for the type.
            AppStore::deliver() = [&, deliver = AppStore::deliver()](const StoreProduct& product) {
                if (hasAnswered) deliver(product);
                std::_Exit(0);
                return AppStore::Verdict::Pending;
            };
            player.tap("GetAllRewardsButton");
            player.wait(0.8);
            player.tap("PurchaseButton");
            player.wait(1.5);
            // Reached only if the process hasn't ended, which means that the store never
            // delivered.
            ADD_FAILURE() << "Nothing was bought";
        });
        play(profile, [](Player& player) {
            setCosts({10, 10});
            arrive(player);
            // Whether the purchase was handled before the end or has to be delivered again, two
            // levels of 650 are paid once.
            EXPECT_EQ(coins(), 2 * 650);
            EXPECT_EQ(levelOf(pass()), 2);
            EXPECT_FALSE(Service::HasAnyAvailableRewards("Easter2024"));
            open(player);
            EXPECT_TRUE(player.sees("AllRewardCollected"));
            EXPECT_FALSE(player.sees("GetTokensBoosterPanel"));
        });
    }
}

TEST(SeasonPass, APurchaseThatComesBeforeThePassWaitsForIt) {
    play(Profile(OnTheMap), [](Player& player) {
        // Makes sure that there is no pass yet. The purchase is kept aside until arriving starts
        // one, and the saved note of it must be gone afterwards.
        ASSERT_TRUE(Service::GetAllBattlePasses().empty());
        season().Theme->TokensBoosterIapProduct->Grant();
        arrive(player);
        EXPECT_TRUE(pass().hasBattlePassTokensBooster());
        EXPECT_FALSE(Preferences::has("BattlePass.LatePurchases"));
    });
}

TEST(SeasonPass, AllRewardsDeliveredBeforeTheSeasonAreNotOfferedAgain) {
    Profile profile(OnTheMap);
    play(profile, [](Player& player) {
        // Node 12 is before the season's start, so the purchase comes while the season isn't
        // running. In the next run it starts with nothing left to claim and no reminder of
        // unclaimed rewards.
        saga::goHome(player, 12);
        season().Theme->GetAllRewardsIapProduct->Grant();
    });
    play(profile, [](Player& player) {
        arrive(player);
        EXPECT_TRUE(pass().isBattlePassActive());
        EXPECT_FALSE(Service::HasAnyAvailableRewards("Easter2024"));
        EXPECT_FALSE(NotificationService::Instance().IsEventScheduled(1801));
    });
}

TEST(SeasonPass, WhoBoughtAllKeepsWhatHeEarnsOnLevelsThatAnUpdateAdds) {
    // Earned before the purchase, which leaves the rest of it, and after the update.
    for (const auto& [before, after] : {std::pair(0, 20), {40, 0}}) {
        SCOPED_TRACE(before);
        const Profile profile(OnTheMap);
        play(profile, [&](Player& player) {
            // With 40 tokens level 1 takes 10, and 30 of 50 remain when all is bought. The update
            // adds levels for 20 each, so those 30 reach level 3 and leave 10. In the other case
            // the 20 earned after the update do the same.
            setCosts({10, 50});
            arrive(player);
            earn(player, before);
            season().Theme->GetAllRewardsIapProduct->Grant();
        });
        // The run without new tokens comes second, to see that the two rewards of level 3 are
        // still there after another start and haven't doubled.
        for (const std::int32_t earned : {after, 0}) {
            play(profile, [&](Player& player) {
                setCosts({10, 50, 20, 20});
                arrive(player);
                earn(player, earned);
                EXPECT_EQ(Service::GetAvailableRewards("Easter2024").size(), 2u);
            });
        }
    }
}

TEST(SeasonPass, NothingRemindsOfASeasonOrSellsItsBoosterAfterItsEnd) {
    play(Profile(OnTheMap), [](Player& player) {
        // Shortened before the start: a reminder due after four days then lies outside the season
        // and may not be planned.
        season().DurationSeconds = 3 * IBattlePassConfig::Day;
        arrive(player);
        EXPECT_TRUE(NotificationService::Instance().IsEventScheduled(1802));
        EXPECT_FALSE(NotificationService::Instance().IsEventScheduled(1803)) << "due after four days";
        open(player);
        player.tap("GetTokensBoosterButton");
        player.wait(0.8);
        // Six days away, past the three of the season and the two of its last chance, with the
        // booster's popup open. Coming back must take the offers away even though their screens
        // are still there.
        player.minimise(6 * Day);
        player.wait(1);
        EXPECT_FALSE(player.sees("BuyButton"));
        EXPECT_FALSE(player.sees("GetTokensBoosterButton"));
        EXPECT_TRUE(player.sees("00m 00s"));
    });
}

TEST(SeasonPass, RemindsGivesALastChanceAndEndsOnceWhileThePlayerIsAway) {
    Profile profile(OnTheMap);
    play(profile, [](Player& player) {
        arrive(player);
        // 80 breaks of 50 seconds add up to more than an hour, but none is long enough to count as
        // having left. The first reminder therefore still stands.
        for (int video = 0; video < 80; ++video) player.minimise(50);
        EXPECT_TRUE(NotificationService::Instance().IsEventScheduled(1801)) << "he was here for an hour";
        player.minimise(0.7 * Day);
        player.wait(0.1);
        EXPECT_FALSE(NotificationService::Instance().IsEventScheduled(1801)) << "he has come by himself";
        player.minimise(1);
    });
    // Only looks at what the phone has waiting and doesn't touch the season. An id that isn't
    // found gives -1, which fails both checks.
    play(profile, [](Player&) {
        const auto daysUntil = [](int id) {
            const auto& waiting = NotificationCenter::waiting();
            const auto found = std::ranges::find(waiting, id, &PhoneNotification::id);
            return found == waiting.end() ? -1 : (found->time - Clock::now()).totalDays();
        };
        EXPECT_NEAR(daysUntil(1804), 6, 0.01);
        EXPECT_NEAR(daysUntil(1805), 8, 0.01);
    });
    // Visits in the order of time, on one profile. On day 10 the end is reported with 216 hours,
    // the 7 and 2 days together. The visit on day 11 must not report it again.
    const struct {
        double days;
        bool isActive, isLastChance;
        const char* report;
    } visits[] = {{2.2, true, false, ""},
                  {8, true, true, ""},
                  {10, false, false, "incomplete 216 False"},
                  {11, false, false, ""}};
    for (const auto& visit : visits) {
        play(profile, [&](Player& player) {
            startLater(visit.days * Day);
            arrive(player);
            EXPECT_EQ(player.sees("Pass"), visit.isActive) << visit.days;
            EXPECT_EQ(pass().isBattlePassLastChance(), visit.isLastChance) << visit.days;
            EXPECT_EQ(seasonReports(), visit.report) << visit.days;
            EXPECT_FALSE(NotificationService::Instance().IsEventScheduled(1802));
            EXPECT_EQ(NotificationService::Instance().IsEventScheduled(1804), visit.days < 6);
        });
    }
}

TEST(SeasonPass, ADeviceThatSleptShowsTheTrueRestAndTheLateStillClaimWhatTheyEarned) {
    Profile profile(OnTheMap);
    play(
        profile,
        [&](Player& player) {
            arrive(player);
            earn(player, 5);
            // The phone sleeps while the game stays open. After 3 days 4 are left, and after 8
            // days 1 is left of the last chance. On day 13 all of it is over, but the unclaimed
            // rewards earn the player 2 days more.
            player.closeLid(3 * Day);
            EXPECT_NEAR(secondsLeftOf(pass()), 4 * Day, 60);
            player.closeLid(5 * Day);
            EXPECT_TRUE(pass().isBattlePassLastChance());
            EXPECT_NEAR(secondsLeftOf(pass()), Day, 60);
            player.closeLid(5 * Day);
            EXPECT_NEAR(secondsLeftOf(pass()), 2 * Day, 60);
        },
        EndOfRun::Killed);
    // Day 14 lies within the two days given on day 13, and day 30 beyond them. The rewards are
    // still listed then, although the season is no longer active.
    for (const auto& [days, isThere] : {std::pair(14, true), {30, false}}) {
        play(profile, [&](Player& player) {
            startLater(days * Day);
            arrive(player);
            EXPECT_EQ(pass().isBattlePassActive(), isThere);
            EXPECT_TRUE(Service::HasAnyAvailableRewards("Easter2024"));
        });
    }
}

TEST(SeasonPass, WhoLeavesForSecondsAsTheLastChanceEndsCanStillClaim) {
    Profile profile(OnTheMap);
    play(profile, arrive);
    play(profile, [](Player& player) {
        startLater(9 * Day - 100);
        arrive(player);
        earn(player, 5);
        // Five seconds away don't count as an absence, so the time simply runs on. The 50 seconds
        // below do count and bring two days for claiming, although both together are less than the
        // 100 that were left.
        player.minimise(5);
        player.wait(0.1);
        EXPECT_LT(secondsLeftOf(pass()), 100) << "a glance away, or a video";
        player.minimise(50);
        player.wait(0.1);
        EXPECT_NEAR(secondsLeftOf(pass()), 2 * Day, 60);
    });
}

TEST(SeasonPass, WhoCameMinutesBeforeItsEndIsNotLateYetForWhatHeEarned) {
    const Profile profile(OnTheMap);
    play(profile, [](Player& player) {
        arrive(player);
        earn(player, 5);
    });
    // The first visit comes about three minutes before the end and must not use up the extra time.
    // That begins with the return on day 14 and lasts two days: day 15 is still inside, day 17 is
    // not.
    for (const auto& [days, isThere] : {std::pair(8.998, true), {14, true}, {15, true}, {17, false}}) {
        play(profile, [&](Player& player) {
            startLater(days * Day);
            arrive(player);
            EXPECT_EQ(pass().isBattlePassActive(), isThere) << days;
        });
    }
}

TEST(SeasonPass, NeitherAWrongClockNorALostFlagCostsTheSeason) {
    // Five years ahead and more than fifty back. Once the clock is right again, the season must
    // run its full seven days from then, with the level and the rewards that were earned under the
    // wrong one.
    for (const double days : {1832., -20000.}) {
        Profile profile(OnTheMap);
        play(profile, [&](Player& player) {
            startLater(days * Day);
            arrive(player);
            earn(player, 5);
        });
        for (const double later : {0., 3.}) {
            play(profile, [&](Player& player) {
                startLater(later * Day);
                arrive(player);
                EXPECT_NEAR(secondsLeftOf(pass()), (7 - later) * Day, 60);
                EXPECT_EQ(levelOf(pass()), 1);
                EXPECT_TRUE(Service::HasAnyAvailableRewards("Easter2024"));
                // The next run has to recognise the season without this flag.
                Preferences::remove("BattlePass.Easter2024.WasActiveLastSession");
            });
        }
    }
}

TEST(SeasonPass, OneThatAWrongClockBeganDoesNotComeBackWithItsDate) {
    Profile profile(OnTheMap);
    // One profile goes through these days in turn. The season begun on day 1832 is replaced by one
    // on day 0, which is over on day 30. Day 1833 would fall within the first one's dates, and
    // must not bring it back.
    for (const auto& [day, isActive] : {std::pair(1832, true), {0, true}, {30, false}, {1833, false}}) {
        play(profile, [&](Player& player) {
            startLater(day * Day);
            arrive(player);
            EXPECT_EQ(pass().isBattlePassActive(), isActive) << day;
        });
    }
}

// Each wrong clock is followed by the right one.
TEST(SeasonPass, ASeasonThatRunsLosesNoDayToAWrongClockOrANewSetting) {
    Profile profile(OnTheMap);
    play(profile, [](Player& player) {
        arrive(player);
        earn(player, 5);
    });
    for (const double day : {2., 8.}) {
        // A run with the wrong clock comes first and one with the right clock second, so each
        // error has a chance to spoil the saved dates. Errors may add time but not take it away,
        // which is why the rest is only checked from below.
        for (const double error : {-100., -10., 10.}) {
            play(profile, [&](Player& player) {
                startLater((day + error) * Day);
                arrive(player);
            });
            play(profile, [&](Player& player) {
                // The new setting of three days is for later seasons. The one that runs keeps its
                // seven, so 5 days are left on day 2, and one of the last chance on day 8.
                season().DurationSeconds = 3 * IBattlePassConfig::Day;
                startLater(day * Day);
                arrive(player);
                const bool isLastChance = day > 7;
                EXPECT_TRUE(pass().isBattlePassActive());
                EXPECT_EQ(pass().isBattlePassLastChance(), isLastChance) << error;
                EXPECT_GT(secondsLeftOf(pass()), (isLastChance ? 1 : 5) * Day - 60) << error;
                EXPECT_EQ(Service::GetAvailableRewards("Easter2024").size(), 2u);
            });
        }
    }
    play(profile, [&](Player& player) {
        startLater(30 * Day);
        arrive(player);
        EXPECT_FALSE(pass().isBattlePassActive());
        // From day 30 back to day 2 within the same run: the season that had just ended must be
        // active again, with 5 days left.
        startLater(-28 * Day);
        player.wait(0.1);
        EXPECT_NEAR(secondsLeftOf(pass()), 5 * Day, 60) << "the clock was put right while the game ran";
    });
}

TEST(SeasonPass, StartsOnlyWithinItsDatesAndInTheCycleOfItsEpoch) {
    play(Profile(OnTheMap), [](Player& player) {
        season().HasLimitedDateRange = true;
        // The end date counts up to its first moment: midnight of the 15th may still start, a
        // second later may not. Dates without leading zeros, days that don't exist, an empty date
        // and an end before the start refuse the season.
        const struct {
            const char *start, *end;
            DateTime now;
            bool mayStart;
        } cases[] = {{"04/01/2024", "04/15/2024", {2024, 4, 1}, true},
                     {"04/01/2024", "04/15/2024", {2024, 4, 15}, true},
                     {"04/01/2024", "04/15/2024", {2024, 4, 15, 0, 0, 1}, false},
                     {"4/1/2024", "04/15/2024", {2024, 4, 2}, false},
                     {"04/01/2024", "04/31/2024", {2024, 4, 2}, false},
                     {"", "04/15/2024", {2024, 4, 2}, false},
                     {"04/15/2026", "01/01/2026", {2026, 3, 2}, false}};
        for (const auto& each : cases) {
            season().StartDate = each.start;
            season().EndDate = each.end;
            EXPECT_EQ(season().mayStartAt(each.now), each.mayStart) << each.start << " to " << each.end;
        }
        // The dates of the last case still stand, so arriving must not start the season.
        arrive(player);
        EXPECT_FALSE(pass().isBattlePassActive());

        // Values and keys are matched by position. A duration of -5 can't be used, and the four
        // days checked below show that the usual seven stay in force.
        RemoteConfig::GetInstance().Init(R"({"data": {"values": ["03/01/2026", "04/01/2026", "-5"], "keys":
            ["EasterBattlePass_StartDate", "EasterBattlePass_EndDate", "EasterBattlePass_DurationSeconds"]}})");
        ConfigCatalog::UpdateRemoteConfigs();
        // The epoch lies 10 days back. In a cycle of 7 days that is 3 days into the second round,
        // which leaves 4.
        pass().AddBattlePassUniversalTimerEpoch(Clock::utcNow().addDays(-10));
        arrive(player);
        EXPECT_NEAR(secondsLeftOf(pass()), 4 * Day, 10);
    });
}

TEST(SeasonPass, ADamagedValueCostsThatValueAlone) {
    Profile profile(OnTheMap);
    play(profile, [](Player& player) {
        arrive(player);
        earn(player, 7);
        // Four saved values are spoiled after the game has written its own, each in another way.
        // The next run has to complain once about each, and give each its own default.
        Preferences::setText("BattlePass.Easter2024.End", "soon");
        Preferences::setInt("Easter2024_TokenAmount", -3);
        Preferences::setInt("BattlePass.Easter2024.1.Reward.5.State", 9);
        Preferences::setText("Easter2024_TokensBoosterPurchaseDate", "1e999");
    });
    play(profile, [](Player& player) {
        complaints();
        arrive(player);
        EXPECT_EQ(complaints().size(), 4u);
        EXPECT_NEAR(secondsLeftOf(pass()), 7 * Day, 30);
        // Of the 7 tokens 5 had paid level 1, which is saved apart and so survives. The spoiled
        // rest counts as 0, and the spoiled reward is locked again.
        EXPECT_EQ(levelOf(pass()), 1);
        EXPECT_EQ(tokens(), 0);
        open(player);
        EXPECT_TRUE(row(player, 5).PremiumView->Locked->active());
    });
}

TEST(SeasonPass, APluginMayBringItsOwnCellOrHaveItsIconLoaded) {
    play(Profile(OnTheMap), [](Player& player) {
        setCosts({10});
        arrive(player);
        open(player);
        BattlePassRewardButtonView& button = *row(player, 0).FreemiumView;
        // Captured by reference, so changing it later changes what the registered function returns
        // for the same reward.
        bool isCustom = true;
        Service::rewardKinds().Views.Add<CoinsBattlePassRewardConfiguration>(
            [&](const auto&, BattlePassEntity& reward) {
                InitializeBattlePassRewardData cell{
                    .NameText = "Mine", .CountText = "", .SpriteRef = AssetReference("gift")};
                if (isCustom) {
                    cell.CustomRewardContentViewInstance = Service::GetOrAddCustomRewardView(
                        reward, [&] { return &button.DefaultContentView.instantiate(); });
                }
                return cell;
            });
        BattlePassEntity& reward = *Service::GetBattlePassRewards("Easter2024").front();
        // Has the button build its content again and checks that exactly one is left, so an old
        // one can't remain beneath the new.
        const auto content = [&] {
            button.UpdateToCurrentEntityState();
            player.wait(0.1);
            EXPECT_EQ(button.ContentViewContainer->children().size(), 1u);
            return button.object().getBelow<BattlePassRewardContentView>();
        };
        const BattlePassRewardContentView* own = content();
        // The view on the button has to be the very one that the pass keeps for this reward, not
        // another copy. When the plugin stops bringing one, the kept view must be dropped too.
        EXPECT_EQ(own, Service::GetCustomRewardView(reward).get());
        EXPECT_EQ(own->Icon->sprite()->name(), "gift");
        isCustom = false;
        EXPECT_EQ(content()->RewardLabel->Text(), "Mine");
        EXPECT_FALSE(Service::HasCustomRewardView(reward));
    });
}

TEST(SeasonPass, ACountdownThatIsCutShortEndsTheSeasonUnderTheOpenScreen) {
    Profile profile(OnTheMap);
    play(profile, [](Player& player) {
        Phone::isDebugBuild(true);
        // With the season renamed, tokens come from the console, as the helper for earning grants
        // under the old id.
        season().Settings.EventId->Value = "Summer2025";
        season().TokensBoosterDurationSeconds = 12;
        saga::goHome(player, 12);
        pull("OpenSeasonPass");
        player.wait(1);
        pull("Add10BattlePassTokens");
        // Cuts the whole season short, its last chance included, so that the end comes within the
        // wait below. The report is then an end and not a last chance, and a further try to
        // shorten it throws.
        pull("SetBattlePassCountdownTo10Seconds");
        // The booster lasts 12 seconds, longer than the season now does. By the last look at the
        // panel, 13 seconds on, it has run out, and no new one may be offered.
        season().Theme->TokensBoosterIapProduct->Grant();
        player.wait(11);
        EXPECT_TRUE(player.sees("5/10"));
        EXPECT_EQ(seasonReports(), "start 168 False; incomplete 216 False");
        EXPECT_FALSE(pass().isBattlePassLastChance());
        EXPECT_THROW(pull("SetBattlePassCountdownTo10Seconds"), std::logic_error);
        player.wait(2);
        EXPECT_FALSE(player.sees("GetTokensBoosterPanel"));
        // The screen is still open after the end, and what was earned can be claimed on it. In the
        // next run just the premium reward of that level is left.
        tap(player, row(player, 0).FreemiumView);
    });
    play(profile, [](Player& player) {
        season().Settings.EventId->Value = "Summer2025";
        arrive(player);
        EXPECT_TRUE(pass().isBattlePassActive()) << "its dates say so";
        EXPECT_EQ(Service::GetAvailableRewards("Summer2025").size(), 1u) << "the other was paid";
    });
}

// Checks the settings alone, without a pass that runs. Faults come in the order of the levels and
// name them from 1, and within a level the free reward comes before the premium one.
TEST(SeasonPass, TheContentCheckNamesFaultyLevels) {
    play(Profile(), [](Player&) {
        setCosts({0, 10});
        season().Settings.Levels[1].Free = skinOf<SnakeSkinBattlePassRewardConfiguration>("hydra");
        season().Settings.Levels[1].Premium = nullptr;
        const std::vector<std::string> expected{"level 1 costs no tokens", "level 2: there is no skin hydra",
                                                "level 2: Null configurations are not valid"};
        EXPECT_EQ(season().faults(), expected);
    });
}
