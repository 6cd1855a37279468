/*
 * Checks the win streak from its count to its screen: wins raise it, giving up resets it, and a
 * chest pays once even across restarts. The event is started through a debug option, and levels
 * are then won by setting the completion flag directly. Runs that share a Profile compare what was
 * stored with what the next run reads.
 */
#include "features/meta/win_streak/win_streak.h"

#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "engine/scene/world.h"
#include "features/meta/win_streak/win_streak_screen.h"
#include "play/console.h"
#include "play/map.h"

using namespace results;

static std::int32_t streak() { return WinStreakData::current()->CurrentStreak(); }

// There is no current streak until the option is pulled, in a later run as well. Pulling it there
// takes up the stored streak instead of starting from zero.
static void beginStreak(Player& player) {
    Phone::isDebugBuild(true);
    Configs::WinStreak->UnlockLevel = 0;
    begin(player);
    EXPECT_FALSE(WinStreakData::current());
    pull("StartWinStreak");
}

static void winLevels(Player& player, int count) {
    for (int i = 0; i < count; ++i) {
        // The same level is entered anew each time, since a repeated win counts too.
        goTo(player, 6);
        game().isLevelComplete(true);
        player.wait(0.1);
    }
}

TEST(WinStreak, GrowsWithWinsBreaksOnGivingUpAndPaysEachChestOnce) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            beginStreak(player);
            const int before = coins();
            winLevels(player, 3);
            EXPECT_EQ(streak(), 3);
            game().CreateEntity().isGiveUp(true);
            player.wait(0.1);
            EXPECT_EQ(streak(), 0);
            winLevels(player, 3);
            // The streak has reached three twice, but the chest at three paid its 50 coins once.
            EXPECT_EQ(coins() - before, 50);
            const Json stored = Json::parse(Preferences::getText("WinStreakData"));
            EXPECT_EQ(stored["_chestsCollected"].text(), "[3]");
            EXPECT_EQ(stored["MaxStreak"].asInteger(), 3);
            EXPECT_TRUE(stored["IsEventActive"].asBool());
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        beginStreak(player);
        EXPECT_EQ(streak(), 3);
        goTo(player, 6);
        // The level was entered before the event ended and is won at its end, so the win no longer
        // counts. Entering the next level then clears the streak and opens a new event.
        Clock::source(std::make_shared<SteppedClock>(WinStreakData::current()->EventEndDate()));
        game().isLevelComplete(true);
        player.wait(0.1);
        EXPECT_EQ(streak(), 3) << "the event is over";
        goTo(player, 7);
        EXPECT_EQ(streak(), 0);
        EXPECT_TRUE(WinStreakData::current()->IsEventActive());
    });
}

TEST(WinStreak, AChestIsStoredInTheFrameThatPaysIt) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            beginStreak(player);
            winLevels(player, 2);
            goTo(player, 6);
            game().isLevelComplete(true);
            // Returns as soon as the streak reads 3, and the run is killed right there. Were the
            // chest stored any later, the next run could collect it again.
            ASSERT_TRUE(player.waitUntil([] { return streak() == 3; }));
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        beginStreak(player);
        EXPECT_FALSE(WinStreakData::current()->CanCollectChest(3));
    });
}

TEST(WinStreak, ItsButtonOnTheMapLeadsToThePath) {
    play(Profile({"SagaMap"}), [](Player& player) {
        Phone::isDebugBuild(true);
        Configs::WinStreak->NodesCount = 12;
        saga::goHome(player, 12);
        EXPECT_FALSE(player.sees("WinStreak"));
        pull("StartWinStreak");
        player.wait(0.6);
        WinStreakData::current()->CurrentStreak(3);
        // Either text may show, depending on whether the first second of the three days has
        // passed.
        EXPECT_TRUE(player.sees("2d 23h 59m") || player.sees("3d 0h 0m"));
        player.tap("WinStreak");
        player.wait(1);
        const WinStreakScreen& screen = *World::find<WinStreakScreen>();
        EXPECT_EQ(screen.TrunkRoot->object().children().size(), 6u);
        EXPECT_EQ(screen.CellsRoot->anchoredPosition().y, 13 * 256 - 768);
        const auto cells = screen.object().allBelow<WinStreakCell>();
        EXPECT_EQ(std::ranges::count_if(
                      cells, [](auto* cell) { return cell->StreakBadgeImage->color() == cell->EarnedColor; }),
                  3);
        // The cells are listed from the end of the path, so the front one is the last node.
        EXPECT_FALSE(cells.front()->ChestRoot->active()) << "the last node shows no chest";
        // Unloading the game takes its debug options along, so pulling one must throw.
        pull("Unload");
        player.wait(0.1);
        for (const char* option : {"OpenWinStreak", "AlmostWinDailyRace"})
            EXPECT_THROW(pull(option), std::logic_error) << option << " went with the game";
    });
}
