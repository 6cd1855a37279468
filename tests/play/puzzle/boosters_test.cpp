/*
 * Plays levels with boosters and checks three things against each other: the stock of boosters,
 * the snakes left on the board and the moves used. A booster is set off either by tapping its
 * slot, which also covers prompts and shop popups, or by fire(), which puts the request straight
 * onto the board. Wings need a second step, a tap on the snake that is to fly, while a rocket
 * finds its snakes alone. Nearly all tests call begin() and then goTo() a level, and many rely on
 * the starting stock of three of a kind. The waits between the steps are part of the checks,
 * because rockets and frozen clocks run on game time.
 */
#include "app/app_systems.h"
#include "components/app.h"
#include "components/game_state.h"
#include "engine/base/random.h"
#include "features/economy/rewards/reward_kinds.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_tables.h"
#include "features/puzzle/boosters/booster_systems.h"
#include "features/shared/levels/level_config.h"
#include "features/shared/levels/level_reader.h"
#include "features/shared/skins/skin_game_service.h"
#include "features/shared/skins/skin_service.h"
#include "framework/saving/user_data.h"
#include "play/tapping.h"
#include "ui/modal/modal_service.h"

using namespace results;
using enum BoosterType;

namespace {

std::int32_t owned(BoosterType type) { return BoosterService::Count(type); }

// Creates the request that the booster systems react to, without any slot, so it works for kinds
// that have none. The short wait lets the systems take it up. Nothing tells whether it was
// accepted, so the tests look at the stock afterwards.
void fire(Player& player, BoosterType type) {
    board().CreateEntity().AddActivateBooster(type);
    player.wait(0.05);
}

// Picks a snake at random and taps where its head appears on the screen. At least one snake must
// be left, or there is nothing to pick from.
void tapAnySnake(Player& player) {
    const auto snakes = SnakeService::GetRemainingSnakesGroup().GetEntities();
    const SnakeController& snake = *snakes[Random::global().integer(0, snakesLeft())].snake().SnakeController;
    player.tap(game().camera().Value->worldToScreen(snake.HeadTransform().position()).xy());
}

// The number of the first one that has such things.
template <auto List>
int levelWith() {
    // Loads the levels in order until the given list is not empty. The index becomes a level
    // number by adding one: a first match at index 4 is level 5.
    const std::vector<std::string>& names = Configs::BaseLevels->LevelNames;
    const auto fits = [](const std::string& name) { return !((*loadLevel(name)).*List).empty(); };
    return int(std::ranges::find_if(names, fits) - names.begin()) + 1;
}

// Turns the present level into one with sixty seconds on the clock. The clock stands still until
// isLevelFirstMove is set, which some tests do by hand.
void giveClock(Player& player) {
    game().ReplaceLevelTime(60);
    game().ReplaceLevelType("Normal");
    player.wait(0.1);
}

}  // namespace

TEST(Boosters, AreUnlockedUsedUpAndBought) {
    Profile profile;
    play(profile, [](Player& player) {
        // Removed before the game begins, so that the wings are introduced once more when their
        // level is reached.
        UserData::Instance().DeleteKey("BoosterTutorial.Wings");
        begin(player);
        EXPECT_FALSE(player.sees("Boosters"));
        goTo(player, 8);
        EXPECT_EQ(player.text("LevelLockLabel"), "Level 9");
        EXPECT_FALSE(player.sees("TimeFreeze")) << "there is no clock";

        // The index counts from zero, so this is level 9, the one named on the lock.
        LevelService::StartLevel(8);
        ASSERT_TRUE(player.seesWithin(1, "New booster!"));
        player.wait(1);
        player.tap("Take it");
        EXPECT_TRUE(player.seesWithin(1, "FlyingImage"));
        player.wait(1.5);

        // Counts the stock before each use: three uses take it from 3 to none, and each must cost
        // exactly one snake.
        for (const char* count : {"3", "2", "1"}) {
            EXPECT_EQ(player.text("CountContainer"), count);
            const int before = snakesLeft();
            player.tap("Wings");
            EXPECT_TRUE(player.seesWithin(1, "Choose who flies"));
            tapAnySnake(player);
            player.wait(2);
            EXPECT_EQ(snakesLeft(), before - 1);
            EXPECT_FALSE(player.sees("Choose who flies"));
        }
        // Snakes that leave on wings cost no moves, although the player tapped them.
        EXPECT_EQ(game().movesUsed().Value, 0);
        EXPECT_EQ(BoosterService::Inventory(Wings).boosterLevelUses().Value, 3);
        EXPECT_EQ(reported("currency_spend"), "Wings Normal 1 ");

        // Leaves 179 coins, one less than the price of 180, so the first tap on the button leads
        // to the store.
        CurrencyService::TryTakeGoldCurrency(coins() - 179);
        player.tap("Wings");
        player.wait(1);
        // The position is kept because the button is tapped again after the store, and a last time
        // when the purchase may already have closed the popup.
        const Vector2 button = player.find("BoosterBuyMorePopup")->below("GetButton")->position().xy();
        player.tap(button);
        ASSERT_TRUE(player.seesWithin(1, "StoreMainScreen")) << "one coin short";
        player.wait(1);
        player.tap("$0.99");
        player.wait(4);
        player.tap(button);
        player.tap(button);
        player.wait(1);
        // The store adds 500 coins and one purchase takes 180, which leaves 499. The second tap
        // must not buy again, or both the coins and the count of 3 would be off.
        EXPECT_EQ(coins(), 179 + 500 - 180);
        EXPECT_EQ(player.text("CountContainer"), "3");
        // Brings the stock to 5, a number that the next run can find only if it was saved.
        BoosterService::AddBoosters(Wings, 2);
    });
    play(profile, [](Player& player) {
        begin(player);
        EXPECT_FALSE(player.sees("New booster!"));
        EXPECT_EQ(player.text("CountContainer"), "5");
    });
}

TEST(Boosters, ComeOneForAWholeVideoWhereCoinsDontBuyThem) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        Configs::Boosters->BoostersForCoinsEnabled = false;
        // Takes more than there is, which empties the stock without driving it below zero: the
        // count after the skipped video is 0.
        BoosterService::AddBoosters(Wings, -10);
        goTo(player, 10);
        EXPECT_TRUE(player.sees("RvContainer"));
        // The skipped video comes first, while the stock is still empty. Then the watched one must
        // give exactly one.
        for (const auto& [viewer, count] : {std::pair("skip", 0), std::pair("watch", 1)}) {
            Device::script("rewarded.show", viewer);
            player.tap("Wings");
            player.wait(10);
            EXPECT_EQ(owned(Wings), count);
        }
    });
}

TEST(Boosters, CostNothingWhenTheyCanDoNothing) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        goTo(player, 21);
        fire(player, TimeFreeze);
        giveClock(player);
        fire(player, TimeFreeze);
        EXPECT_EQ(owned(TimeFreeze), 3) << "no clock, and one that doesn't run yet";
        game().isLevelFirstMove(true);
        player.wait(1);
        // The stock starts at 3. The first round uses one, leaving 2, and the line at the end of
        // the loop takes another, leaving 1. The second round uses that one, and its second tap
        // comes with an empty stock while the clock is frozen, so no offer to buy may appear.
        for (const int left : {2, 0}) {
            for (int taps = 0; taps < 2; ++taps) {
                player.tapBlindly("TimeFreeze");
            }
            EXPECT_EQ(owned(TimeFreeze), left) << "the second tap finds the clock frozen";
            EXPECT_FALSE(player.seesWithin(0.5, "BoosterBuyMorePopup"));
            // Ends the freeze by hand so that the next round can start a new one without waiting
            // it out.
            game().RemoveTimeStop();
            BoosterService::AddBoosters(TimeFreeze, -1);
        }

        fire(player, Wings);
        // While the wings wait for a snake, a rocket is turned down and not charged. Firing the
        // wings a second time puts them away again.
        fire(player, Rocket);
        EXPECT_TRUE(board().areSnakeWingsReady());
        fire(player, Wings);
        EXPECT_FALSE(board().areSnakeWingsReady());
        EXPECT_EQ(owned(Rocket), 3);

        const int before = snakesLeft();
        fire(player, Rocket);
        // The second rocket comes while the first is under way and costs nothing: three snakes
        // leave and the stock falls from 3 to 2.
        fire(player, Rocket);
        fire(player, Wings);
        player.wait(3);
        EXPECT_EQ(snakesLeft(), before - 3);
        EXPECT_EQ(owned(Rocket), 2);
        EXPECT_EQ(owned(Wings), 3) << "they aren't for those that rockets drive off";

        // Starting a level anew puts away the wings that were still waiting for a snake.
        goTo(player, 21);
        EXPECT_FALSE(board().areSnakeWingsReady());
        game().isLevelFailed(true);
        fire(player, Rocket);
        EXPECT_EQ(owned(Rocket), 2);

        BoosterService::AddBoosters(Wings, -3);
        goTo(player, 10);
        freeAllBut(player, 0);
        player.tap("Wings");
        EXPECT_FALSE(player.seesWithin(0.5, "BoosterBuyMorePopup")) << "the level is as good as won";
    });
}

TEST(Boosters, HoldTheClockAndLetItGoOn) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        goTo(player, 21);
        giveClock(player);
        game().isLevelFirstMove(true);
        // Each pair is a slot and how long it stops the clock. For 17 seconds the time is compared
        // after 16.9, when it must not have changed, and after 17.2, when it must be running
        // again.
        for (const auto& [slot, seconds] : {std::pair("TimeFreeze", 17.0), std::pair("Rocket", 2.75)}) {
            player.tap(slot);
            const float time = game().levelTime().Value;
            player.wait(seconds - 0.1);
            EXPECT_EQ(game().levelTime().Value, time) << slot;
            player.wait(0.3);
            EXPECT_LT(game().levelTime().Value, time) << slot;
        }
    });
}

TEST(Boosters, RocketsHitOneAfterAnotherWhileThePlayerPlaysOn) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 21);
        // Firing the rocket has to clear this pause, or the rockets would never get going.
        gameState().isPause(true);  // as a lost connection leaves it
        const int all = snakesLeft();
        fire(player, Rocket);
        EXPECT_FALSE(gameState().isPause());
        // With the 0.05 seconds of fire(), the first check comes after 1.9 seconds, when nothing
        // has been hit. From then on one more snake is gone every quarter of a second, until there
        // are three.
        player.wait(1.6);
        for (int hit = 0; hit <= 3; ++hit) {
            player.wait(0.25);
            EXPECT_EQ(snakesLeft(), all - hit);
        }
        EXPECT_EQ(game().movesUsed().Value, 0);

        goTo(player, 21);
        fire(player, Rocket);
        // The single move counted below is this tap of the player. The rockets add none.
        tapAnySnake(player);
        player.wait(0.1);
        EXPECT_EQ(game().movesUsed().Value, 1);
    });
}

TEST(Boosters, RocketsUnderWayMayStillWinWhenTheMovesHaveRunOut) {
    play(Profile(), [](Player& player) {
        begin(player);
        goTo(player, 22);
        // Plenty of moves for clearing the board down to three snakes, as many as one rocket
        // booster takes.
        game().ReplaceLevelMoves(50);
        // A fatal failure inside the helper would only leave the helper. This macro ends the test
        // body too.
        ASSERT_NO_FATAL_FAILURE(freeAllBut(player, 3));
        game().ReplaceLevelMoves(1);
        fire(player, Rocket);
        // Uses up the last move while the rockets are still in the air. Running out must not count
        // as a loss before they have landed.
        ASSERT_NO_FATAL_FAILURE(freeASnake(player));
        EXPECT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
        EXPECT_FALSE(game().isLevelFailed());
    });
}

TEST(Boosters, RocketsEndWithTheirLevel) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        goTo(player, 21);
        const int all = snakesLeft();
        game().isLevelFirstMove(true);
        fire(player, Rocket);
        // Earlier than the first hit, so the level is restarted while all the rockets are still on
        // their way.
        player.wait(1.5);
        LevelService::StartCurrentLevel();
        player.wait(0.2);
        EXPECT_FALSE(player.sees("Rockets"));
        // Long enough for the old rockets to have landed. The new board must keep all its snakes,
        // and its first move must still be to come.
        player.wait(4);
        EXPECT_EQ(snakesLeft(), all);
        EXPECT_FALSE(game().isLevelFirstMove());
    });
}

TEST(Boosters, WinAloneWhateverStandsOnTheBoard) {
    using Has = LevelConfig;
    for (const BoosterType type : {Wings, Rocket}) {
        Profile profile;
        play(profile, [type](Player& player) {
            begin(player);
            Configs::Coilvane->GoldenSnakeEnabled = false;
            Configs::Coilvane->IsCoinMultiplierEnabled = false;
            for (const int level :
                 {levelWith<&Has::Traps>(), levelWith<&Has::SpikeBalls>(), levelWith<&Has::Propellers>(),
                  levelWith<&Has::Tubes>(), levelWith<&Has::SnakeLocks>(), levelWith<&Has::Bombs>(),
                  levelWith<&Has::Gems>(), levelWith<&Has::Carnivores>(), levelWith<&Has::FrozenSnakes>(),
                  levelWith<&Has::Glues>()}) {
                SCOPED_TRACE(format("{0} on level {1}", BoosterService::Name(type), level));
                // Popups left from the level won before would otherwise lie over the board and
                // catch the taps.
                ModalService::Instance().CloseAllPopups();
                goTo(player, level);
                const int all = snakesLeft();
                // Sets the stock to exactly 100 whatever it was, so that 100 minus the stock is
                // the number used on this level.
                BoosterService::AddBoosters(type, 100 - owned(type));
                for (int tries = 0; tries < 100 && snakesLeft() > 0 && !game().isLevelComplete(); ++tries) {
                    // Firing wings that are already waiting would put them away, so after a tap
                    // that missed, the next try goes on with the same pair.
                    if (!board().areSnakeWingsReady()) fire(player, type);
                    if (type == Wings) tapAnySnake(player);
                    // A rocket booster needs about 2.65 seconds for its three hits, a flying snake
                    // far less before the next one can be tapped.
                    player.wait(type == Wings ? 0.3 : 2.6);
                }
                EXPECT_TRUE(player.waitUntil([] { return game().isLevelComplete(); }));
                // At worst one booster goes for each snake, so none may be charged without an
                // effect.
                EXPECT_LE(100 - owned(type), all);
                EXPECT_EQ(game().movesUsed().Value, 0);
            }
        });
    }
}

TEST(Boosters, ThoseWithoutASlotWorkOnceTheyAreAdded) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        // Adds the systems for these kinds to the running game. The changes take effect with
        // CommitChanges() after the last one.
        Systems& rules = *app().appSystemsViewBarrier().Value;
        rules.Add(std::make_shared<BoosterDisarmSystem>());
        rules.Add(std::make_shared<BoosterRemoveTrapsSystem>());
        rules.Add(std::make_shared<BoosterUnlockSystem>());
        rules.Add(std::make_shared<BoosterHintSystem>()).CommitChanges();

        using Is = CoilvaneMatcher;
        // Each kind is paired with the first level that has something for it and with the group
        // that must be empty afterwards.
        for (const auto& [type, level, things] :
             {std::tuple(Disarm, levelWith<&LevelConfig::Bombs>(), &board().GetGroup(Is::Bomb())),
              std::tuple(RemoveTraps, levelWith<&LevelConfig::Traps>(), &board().GetGroup(Is::Trap())),
              std::tuple(Unlock, levelWith<&LevelConfig::SnakeLocks>(),
                         &board().GetGroup(Is::LockAttached()))}) {
            goTo(player, level);
            ASSERT_GT(things->count(), 0);
            fire(player, type);
            // The first one clears the whole group, so the second finds nothing and must leave the
            // stock at 2.
            fire(player, type);
            EXPECT_EQ(things->count(), 0);
            EXPECT_EQ(owned(type), 2) << "nothing was left for the second one";
        }
        fire(player, Hint);
        EXPECT_TRUE(player.sees("SnakeHint"));
        EXPECT_EQ(owned(Hint), 2);
    });
}

TEST(Rewards, GiveCoinsBoostersAndSkins) {
    Profile profile;
    play(profile, [](Player& player) {
        begin(player);
        const auto skinReward = std::make_shared<SnakeSkinReward>();
        skinReward->Type = SkinEnum::SkinGold;

        RewardSet chest;
        // Appends a reward to the chest and fills it at once. The reference must not be kept,
        // since the next append may move the elements.
        const auto put = [&](std::shared_ptr<RewardDefinition> kind, std::int32_t amount) {
            Reward& reward = chest.Rewards.emplace_back();
            reward.RewardDefinition = std::move(kind);
            reward.Amount = amount;
        };
        put(Configs::CoilvaneRewards->GetRewardDefinition<CoinReward>(), 50);
        put(Configs::CoilvaneRewards->GetRewardDefinition<RocketBoosterReward>(), 3);
        put(skinReward, 1);
        const std::int32_t before = coins();
        // The 2 multiplies the amounts: 50 coins become 100, and 3 rockets become 6, which with
        // the 3 from the start makes 9.
        chest.Collect({500, 500}, 2);
        player.wait(0.1);
        EXPECT_EQ(coins(), before + 100);
        EXPECT_EQ(owned(Rocket), 9);
        EXPECT_TRUE(SkinService::find("snake_skin_gold")->isSkinUnlocked());
        EXPECT_EQ(SkinGameService::GetSelectedSnakeSkin(), SkinEnum::SkinGold);

        // Choosing another skin first makes a change visible. Collecting a skin that is already
        // owned must leave the player's choice alone.
        SkinService::select(*SkinService::find("snake_skin_1"), SkinSelectionMethod::Manual);
        skinReward->Collect(1, {});
        EXPECT_EQ(SkinGameService::GetSelectedSnakeSkin(), SkinEnum::Skin1A) << "he had it already";
    });
}
