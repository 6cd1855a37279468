/*
 * Starts the game again and again on a kept Profile: on the same day and on the next, after
 * switching away and back, and after kills at different moments. Each test checks what must
 * survive and what must be gone.
 */
#include "app/game_switcher.h"
#include "components/app.h"
#include "components/audio.h"
#include "components/coilvane.h"
#include "components/game.h"
#include "engine/base/clock.h"
#include "framework/saving/user_data.h"
#include "framework/saving/wallet.h"
#include "play/player.h"

static bool isPlaying() { return board().hasGameFeaturesAfterLoadingMainScene(); }

TEST(Start, ReachesTheMainScene) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.waitUntil(&isPlaying, 1.5));
        EXPECT_EQ(app().activeGameEntity()->game().GameName, "Coilvane");
        EXPECT_EQ(game().gameSession().Value, 1);
        EXPECT_TRUE(board().isInitializedOnNewDay());
    });
    // The same day again: the session count goes on to 2, but the work for a new day isn't
    // repeated.
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.waitUntil(&isPlaying, 1.5));
        EXPECT_EQ(game().gameSession().Value, 2);
        EXPECT_FALSE(board().isInitializedOnNewDay());
    });
    // The clock is replaced before the first wait, so the start itself already sees the later day.
    play(profile, [](Player& player) {
        // The clocks went forward in the night: the day had 23 hours.
        Clock::source(std::make_shared<SteppedClock>(DateTime(2026, 3, 2, 23, 30, 0, 0, DateKind::Universal),
                                                     TimeSpan::ofSeconds(3600)));
        ASSERT_TRUE(player.waitUntil(&isPlaying)) << "after the advertisement that greets him";
        EXPECT_EQ(game().gameSession().Value, 3);
        EXPECT_TRUE(board().isInitializedOnNewDay());
    });
}

TEST(Start, AGameLeavesNothingBehindAndComesBack) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.waitUntil(&isPlaying));
        // From here on any logged error fails the test, also those during the switches.
        addLogSink([](LogLevel level, std::string_view source, std::string_view text) {
            EXPECT_NE(level, LogLevel::Error) << source << ": " << text;
        });
        player.wait(1);
        // The sound setting, the multiplier and the unlocked skins are set in order to be found
        // again after the switches.
        audio().isMuted(true);
        game().isCoinMultiplierEnabled(true);
        for (GameEntity& skin : game().GetEntities(GameMatcher::SkinId())) skin.isSkinUnlocked(true);
        // Any address serves as a blocker; leaving the game has to empty the set.
        game().defaultGameUiBlockers().Value->insert(&player);
        GameSwitcherService::Instance().SwitchGame("");
        player.wait(0.1);
        EXPECT_FALSE(isPlaying());
        EXPECT_FALSE(app().isActiveGame());
        // Entities tagged with the game and those of the board go, while the mute flag stays.
        EXPECT_TRUE(GetEntitiesWithGameTag(game(), "Coilvane").empty());
        EXPECT_EQ(board().count(), 0);
        EXPECT_TRUE(game().defaultGameUiBlockers().Value->empty());
        EXPECT_TRUE(audio().isMuted());
        GameSwitcherService::Instance().SwitchGame("Coilvane");
        EXPECT_TRUE(player.waitUntil(&isPlaying));
        EXPECT_TRUE(player.seesWithin(1, "Level 1"));
        EXPECT_TRUE(game().isCoinMultiplierEnabled());
        for (const GameEntity& skin : game().GetEntities(GameMatcher::SkinId()))
            EXPECT_TRUE(skin.isSkinUnlocked()) << skin.skinId().Value;
        GameSwitcherService::Instance().SwitchGame("Coilvane");  // out and in within one frame
        player.wait(1);
        EXPECT_TRUE(isPlaying());
        EXPECT_TRUE(player.sees("Level 1"));
        // The parameter is the number that the player sees: 3 leads to "Level 3".
        const auto third = std::make_shared<GameSwitcherStartLevelParameter>(3);
        GameSwitcherService::Instance().SwitchGame("Coilvane", {third});
        EXPECT_TRUE(player.seesWithin(1, "Level 3"));
    });
}

TEST(Start, KilledAtAnyMomentItKeepsWhatWasSaved) {
    Profile profile;
    for (int run = 0; run < 12; ++run) {
        play(
            profile,
            [run](Player& player) {
                ASSERT_TRUE(player.waitUntil([] { return UserData::Instance().IsLoaded(); }));
                // Each run adds one coin, so run 0 finds 0, run 1 finds 1 and so on. A lost or
                // doubled save shows in the next run.
                EXPECT_EQ(Wallet::Instance().GetBalance("GC"), run);
                Wallet::Instance().AddCurrency("GC", 1);
                // The kill comes at least a frame after the change, from about 0.02 seconds in the
                // first run to about 0.57 in the last.
                player.wait(run * 0.05 + 1.0 / 60);
            },
            EndOfRun::Killed);
    }
}
