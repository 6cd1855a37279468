/*
 * Plays the grabber mini-game through simulated touches and checks level progress, obstacles, the
 * held item, coins and the return to the surrounding game. Typically a test starts a run with
 * play, opens a level by its number and sends the hand along a route of world points with steer.
 * The outcome is then read back from the shared game entities and from GrabberGameData. After a
 * pull-back the arm must come to rest before the next stroke, and after a restart the level must
 * load first, so the wait helpers stand between such steps.
 */
#include "components/app.h"
#include "components/game_state.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/phone.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "features/meta/grabber/arm.h"
#include "features/meta/grabber/grabber_data.h"
#include "features/meta/grabber/grabber_rules.h"
#include "features/meta/grabber/grabber_service.h"
#include "features/meta/grabber/obstacles.h"
#include "framework/helpers/assets.h"
#include "play/console.h"
#include "play/results.h"

using namespace results;
using Grabber::GrabberService;

namespace {

using Route = std::vector<Vector2>;

Vector2 hand() { return game().handPosition().Value.xy(); }
// The stored number counts finished levels, so it is 0 while level 1 is played. That is why tests
// write level - 1 to reach a level.
std::int32_t completed() { return GrabberGameData::current().GrabberLevel(); }
std::size_t countOf(const Matcher<GameEntity>& kind) { return game().GetEntities(kind).size(); }

// ASSERT_TRUE returns without a value, so this helper has to be void. A failure leaves this
// function but not its caller.
void waitForLevel(Player& player) {
    player.wait(0.3);
    ASSERT_TRUE(game().isGrabberLevelActive());
}

// Takes a level counted from 1. The number is stored before the start is requested, because it
// decides which level loads.
void open(Player& player, int level) {
    begin(player);
    GrabberGameData::current().GrabberLevel(level - 1);
    pull("StartGrabber");
    waitForLevel(player);
}

// Drags the hand from point to point, one stroke for each. False when it sticks or the arm pulls back.
bool steer(Player& player, const Route& route) {
    // Both are in world units: the finger moves at most 0.16 a step, and a point counts as reached
    // within 0.1.
    constexpr float Stride = 0.16f, Near = 0.1f;
    // The orthographic size is half the height of the view, so a window 2000 pixels high at size
    // 10 has 100 pixels to a unit.
    const float pixelsPerUnit = float(Window::size().y) / 2 / game().camera().Value->orthographicSize;
    for (const Vector2 point : route) {
        // Each stroke can start at the centre of the window, wherever the hand is, because the
        // hand follows the finger's movement and not its place.
        Vector2 finger = Vector2{float(Window::size().x), float(Window::size().y)} / 2;
        UserInput::put({.kind = InputEvent::PointerDown, .position = finger});
        const auto strokeEnds = [&] {
            const Vector2 way = point - hand();
            // A pull-back ends the stroke too, which saves waiting for the time limit. The check
            // after the stroke tells it from an arrival.
            if (length(way) < Near || game().isHandAnimating()) return true;
            // The step shrinks near the goal so that the hand doesn't overshoot: 3 units away it
            // is 0.16, 0.3 away it is 0.1. It is added to the finger and not to the hand, so with
            // a blocked hand the finger keeps moving until the time is up.
            finger += normalized(way) * std::min(Stride, length(way) / 3) * pixelsPerUnit;
            UserInput::put({.kind = InputEvent::PointerMove, .position = finger});
            return false;
        };
        const bool hasEnded = player.waitUntil(strokeEnds, 2.5);
        UserInput::put({.kind = InputEvent::PointerUp, .position = finger});
        player.wait(0.01);
        if (!hasEnded || game().isHandAnimating()) return false;
    }
    return true;
}

void waitForArm(Player& player) {
    ASSERT_TRUE(player.waitUntil([] { return !game().isHandAnimating(); }));
    player.wait(0.1);
}

// clang-format off
// For each level, the way to each of its gems.
const std::vector<Route> Solutions[] = {
    {{{-0.5, -1}, {-0.5, 0}, {0.5, 1}, {0.7, 3}, {1.5, 5}}},
    {{{0, 2}, {-3.7, 2}, {-3.5, 7}}, {{0, 2}, {3.7, 2}, {3.5, 7}}},
    {{{-0.5, 3.2}, {3.5, 3.2}, {-0.5, 3.6}, {-0.5, 7}}},
    {{{0, -1}, {-3.5, 0}, {0, 0.4}, {0, 3}, {-3.5, 3}, {0.5, 3}, {0.5, 8}}},
    {{{0, 2}, {3.7, 2}, {3.7, 5.8}, {1.4, 6}, {1.4, 9}, {-0.5, 10}}},
    {{{-3.5, 0}, {2.5, 0.5}, {2.5, 3}, {-2.5, 3.2}, {-2.5, 7}, {0.5, 7.3}, {0.5, 11}}},
    {{{-3.2, -1.5}, {-3.2, 4.2}, {-1.6, 4}, {0.6, 4}, {-3, 4.2}, {-3, 1.5}, {3.5, 1.2}}},
    {{{0, 0.5}, {3.5, 0.8}, {3.5, 3}, {-2.5, 3}, {-2.5, 5}, {-3.5, 6}, {-2.5, 7}, {2.5, 7}, {2.5, 9}, {-3.5, 9},
      {-3.5, 11}, {-0.5, 11}, {-0.5, 14}}},
    {{{2, 0}, {2, 2}, {3.5, 2.5}, {3.5, 10}}, {{2, 0}, {2, 2}, {3.5, 2.5}, {3, 9.5}, {-3.5, 10}}},
    {{{-1, -1}, {-1, 1}, {-3.5, 1}, {-0.5, 1}, {-0.5, 3}, {2, 3}, {2, 5}, {-0.5, 5}, {-0.5, 7}, {-3.5, 7}, {-3.5, 8},
      {-3.5, 7}, {2.5, 7}, {2.5, 11}, {3, 13}, {-2.5, 13}, {-2.5, 15}, {-3.5, 15}, {-3.5, 17}, {-0.5, 17}, {-0.5, 19},
      {-3.5, 20}},
     {{-1, -1}, {-0.7, 3}, {2, 3}, {2, 5}, {-0.5, 5}, {-0.5, 7}, {2.5, 7}, {2.5, 11}, {3, 13}, {-2.5, 13}, {-2.5, 15},
      {-3.5, 15}, {-3.5, 17}, {-0.5, 17}, {-0.5, 19}, {3.5, 20}}},
};
// clang-format on

// Saws and skulls are a matter of timing, so whoever is caught restarts and sets out a little later.
bool clearLevel(Player& player, const std::vector<Route>& routes) {
    const std::int32_t before = completed();
    for (int attempt = 0; attempt < 4; ++attempt) {
        player.wait(0.6 * attempt);
        for (const Route& route : routes) {
            // A level with two gems has two routes, and the count must not rise before the last of
            // them has been played.
            EXPECT_EQ(completed(), before) << "A gem is still out";
            // The result isn't used: success is judged by the level count once the arm is at rest.
            steer(player, route);
            waitForArm(player);
        }
        if (completed() == before + 1) return true;
        player.tap("RestartButton");
        waitForLevel(player);
    }
    return false;
}

}  // namespace

TEST(Grabber, EveryLevelIsClearedByDraggingAndAKillLosesNone) {
    // Both runs share this profile, so the second one sees what was saved before the first was
    // killed.
    Profile profile;
    const auto playAll = [](Player& player) {
        open(player, 1);
        // A level added to the configuration without a route here fails at once instead of going
        // unplayed.
        ASSERT_EQ(std::size(Solutions), Configs::GrabberLevelProgression->Levels.size());
        for (const std::vector<Route>& routes : Solutions) {
            const std::string caption = "Level " + toText(completed() + 1);
            EXPECT_EQ(player.text("GrabberCaption"), caption);
            ASSERT_TRUE(clearLevel(player, routes)) << caption;
            waitForLevel(player);
        }
    };
    play(profile, playAll, EndOfRun::Killed);
    play(profile, [](Player& player) {
        begin(player);
        EXPECT_EQ(completed(), 10);
    });
}

TEST(Grabber, TheHandFollowsTheFingerAndCoinsCountForTheLevelAlone) {
    play(Profile(), [](Player& player) {
        Window::size({1125, 2000});
        open(player, 1);
        game().camera().Value->orthographicSize = 10;
        const Vector2 start = hand();
        // At 100 pixels to a unit, 100 pixels up must raise the hand by 1.
        player.drag({500, 500}, {500, 600}, 0.1);
        player.wait(0.1);
        EXPECT_NEAR(hand().y - start.y, 1, 0.01);

        // Coins picked up in the level show in its own counter, so the wallet has to stay as it
        // was.
        const std::int32_t wallet = coins();
        ASSERT_TRUE(steer(player, {{-0.5, -1}, {-0.5, 0}, {0.5, 1}}));
        player.wait(2);
        EXPECT_EQ(player.text("GrabberCoins"), "3");
        EXPECT_EQ(coins(), wallet);

        // The second point is above the shelf, so the hand sticks at about 1.15 and the stroke
        // runs into its time limit.
        EXPECT_FALSE(steer(player, {{-2, 1}, {-2, 4}}));
        EXPECT_NEAR(hand().y, 1.15, 0.05) << "under the shelf";
        player.tap("RestartButton");
        waitForLevel(player);
        EXPECT_EQ(player.text("GrabberCoins"), "0");
        EXPECT_EQ(countOf(GameMatcher::Coin()), 3u);
        EXPECT_EQ(completed(), 0);
    });
}

TEST(Grabber, EachObstacleStopsABareHand) {
    const struct {
        const char* obstacle;
        int level;
        Route route;
        // True where the obstacle throws the arm back, false where it merely blocks the hand.
        bool pullsBack;
    } cases[] = {
        {"bomb", 2, {{0, 1}, {2.5, 1}}, true},
        {"lock", 3, {{-0.5, 7}}, false},
        {"saw", 4, {{0, 0}, {3.5, 0}}, true},
        {"skull", 4, {{0, 4}, {-1.5, 4}}, true},
        {"bricks", 6, {{2.5, 0}, {2.5, 3}}, false},
        {"beam", 7, {{-3, -1.5}, {-3, 1.5}, {3.5, 1.2}}, true},
        {"thrown beam", 9, {{2, 0}, {2, 2.2}, {-1.2, 2.2}}, true},
        {"lock of another key", 8, {{3.5, 0.8}, {3.5, 3}, {-2.5, 3}, {-2.5, 7}, {2.5, 7}, {2.5, 9}}, false},
    };
    play(Profile(), [&](Player& player) {
        open(player, 1);
        for (const auto& each : cases) {
            SCOPED_TRACE(each.obstacle);
            // Restarting loads the level that the stored number points to, which lets one run
            // visit each case.
            GrabberGameData::current().GrabberLevel(each.level - 1);
            player.tap("RestartButton");
            waitForLevel(player);
            EXPECT_FALSE(steer(player, each.route));
            // steer returns false for a stuck hand as well as for a retreating one. This flag
            // tells them apart, so it is read before the arm has come home.
            EXPECT_EQ(game().isHandAnimating(), each.pullsBack);
            EXPECT_FALSE(Grabber::heldItem());
        }
    });
}

TEST(Grabber, TheArmourKillsSkullsUntilABombSendsItBack) {
    play(Profile(), [](Player& player) {
        open(player, 6);
        ASSERT_TRUE(steer(player, {{-3.5, 0}, {2.5, 0.5}, {2.5, 3}, {2.5, 4}, {-2, 4}}));
        EXPECT_EQ(countOf(GameMatcher::Enemy()), 1u);
        EXPECT_FALSE(steer(player, {{2.5, 5}}));
        EXPECT_FALSE(Grabber::heldItem());
        waitForArm(player);
        player.wait(0.5);
        // This is the first point of the opening route. Holding an item here again shows that the
        // bomb returned it to its place and didn't destroy it.
        ASSERT_TRUE(steer(player, {{-3.5, 0}}));
        EXPECT_TRUE(Grabber::heldItem());
    });
}

TEST(Grabber, LevelsRepeatInOneOrderWithoutThoseLeftOut) {
    // The left-out levels count from 1 and the expected ones from 0: without levels 1 and 3 of
    // five, 1, 3 and 4 remain, and 99 matches nothing. If each level is left out, they all repeat.
    const std::pair<std::vector<std::int32_t>, std::set<std::int32_t>> cases[] = {
        {{1, 3, 99}, {1, 3, 4}}, {{1, 2, 3, 4, 5}, {0, 1, 2, 3, 4}}};
    for (const auto& [leftOut, expected] : cases) {
        play(Profile(), [&](Player& player) {
            Configs::GrabberLevelProgression->Levels.resize(5);
            Configs::GrabberLevelProgression->DontRepeatLevels = leftOut;
            open(player, 5);
            std::vector<std::int32_t> seen;
            // Takes one more level than the set holds. With three expected, the fourth must equal
            // the first, and as the four contain three different values, the first three can't
            // repeat.
            while (seen.size() <= expected.size()) {
                pull("SkipGrabberLevel");
                waitForLevel(player);
                seen.push_back(game().grabberLevel().Value);
            }
            EXPECT_EQ(std::set(seen.begin(), seen.end()), expected);
            EXPECT_EQ(seen.back(), seen.front());
        });
    }
}

TEST(Grabber, ItsButtonsKeepClearOfANotch) {
    play(Profile(), [](Player& player) {
        Phone::insets({.top = 60});
        open(player, 1);
        // y grows upwards, so a button is clear of the notch when its top edge is below the top of
        // the safe area.
        for (const char* name : {"BackButton", "RestartButton"})
            EXPECT_LT(player.find(name)->rect()->screenRect().max().y, Phone::safeArea().max().y);
    });
}

TEST(Grabber, ClosingOrAFailedOpeningHandsTheSnakeGameBack) {
    play(Profile(), [](Player& player) {
        Phone::isDebugBuild(true);
        begin(player);
        // Taken before the grabber first opens, as the state to which each way of closing it must
        // lead back.
        const Ref<ViewCamera> camera = game().camera().Value;
        const std::size_t scenes = World::scenes().size();
        const auto expectSnakeGame = [&] {
            player.wait(1);
            EXPECT_EQ(World::scenes().size(), scenes);
            EXPECT_TRUE(game().camera().Value == camera && camera->isRunning());
            EXPECT_EQ(countOf(GameMatcher::GrabberEntity()), 0u);
            EXPECT_FALSE(app().isAsyncLoading());
            EXPECT_FALSE(gameState().isPause());
            EXPECT_TRUE(player.sees("Pause"));
        };

        GrabberService::Instance().Start();
        // A second start while the first is under way must not leave another scene behind, which
        // the scene count shows after closing.
        GrabberService::Instance().Start();
        waitForLevel(player);
        EXPECT_FALSE(player.sees("Pause"));
        EXPECT_THROW(pull("NextLevel"), std::logic_error);
        player.tap("RestartButton");  // its level is still loading
        player.pressBack();
        expectSnakeGame();

        GrabberService::Instance().Start();
        waitForLevel(player);
        player.tap("BackButton");
        expectSnakeGame();
        EXPECT_EQ(completed(), 0);

        // The canvas can no longer be loaded, so this opening fails halfway and has to undo what
        // it had begun. It comes last because the reference isn't restored.
        GrabberAddressableAssetsCatalog::current().GrabberCanvasRef = AssetReference("NoSuchCanvas");
        GrabberService::Instance().Start();
        expectSnakeGame();
    });
}

TEST(Grabber, TheArmBendsEveryUnitAndPullsBackAlongItsCurve) {
    Grabber::Arm arm({.bendLength = 1, .segments = 4}, {0, 0}, {0, 1});
    EXPECT_TRUE(arm.isHome());
    // Seven steps of 0.4 take the tip from y 1 to 3.8.
    for (int step = 1; step <= 7; ++step) arm.AddPoint({0, 1 + 0.4f * float(step)});
    EXPECT_EQ(arm.points().size(), 5u);
    EXPECT_EQ(arm.visiblePoints().size(), 18u);
    arm.pullBack(1);
    // One unit back along the straight arm: 3.8 - 1 = 2.8.
    EXPECT_NEAR(arm.visiblePoints().back().y, 2.8, 0.01);
    // Far more than the arm's length. It must stop at its shortest form, which still has four
    // visible points, and not run empty.
    arm.pullBack(100);
    EXPECT_EQ(arm.visiblePoints().size(), 4u);
}

TEST(Grabber, WhatNoListOrScreenHoldsWorksToo) {
    play(Profile(), [](Player& player) {
        begin(player);
        GrabberGameData::current().GrabberLevel(6);
        Assets::Instantiate("GrabberStartButton", &game().gameCanvasEntity()->view().Value->object());
        player.wait(0.1);
        player.tap("GrabberStartButton");
        waitForLevel(player);

        Grabber::MovableBoxView& crate = *World::find<Grabber::MovableBoxView>();
        const float before = crate.object().position().x;
        // A contact value of -0.2 along (1, 0) has to shift the crate by about 0.3 to the right.
        crate.Separate({.points = {{{1, 0}, -0.2f}}});
        player.wait(0.1);
        EXPECT_NEAR(crate.object().position().x - before, 0.3, 0.02);

        // Opens level 3 by a bare request entity while level 7 is still open. The crate isn't used
        // after this.
        GrabberGameData::current().GrabberLevel(2);
        game().CreateEntity().isStartGrabberRequest(true);
        waitForLevel(player);
        Grabber::KeyPickUpSystem pickUp;
        GameEntity& key = game().GetEntities(GameMatcher::Key())[0];
        key.isActivated(true);
        // The system is run by hand, so the key is checked right after this one call: it is
        // already held but doesn't follow yet.
        static_cast<IExecuteSystem&>(pickUp).Execute();
        EXPECT_EQ(Grabber::heldItem(), &key);
        EXPECT_FALSE(key.hasFollow());
    });
}
