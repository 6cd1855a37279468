/*
 * Follows one player from a running level through the pause menu and the settings and back, once
 * by the button and once by the back key. The level's clock must run in play and stand still in
 * between.
 */
#include "components/game.h"
#include "components/game_state.h"
#include "ecs/contexts.h"
#include "framework/text/localization.h"
#include "play/player.h"

// The pause leads to the menu and the settings, and back into the level.
TEST(Menu, RestsTheGameAndSpeaksThePlayersLanguage) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        player.wait(1);
        game().ReplaceLevelTime(60);
        player.tap(Vector2{540, 960});  // the first snake: time runs from the first move on
        player.wait(1);
        player.tap("Pause");
        // Read right after the tap and later compared for equality, so the clock has to stop with
        // the tap and not when the menu has appeared.
        const float timeLeft = game().levelTime().Value;
        EXPECT_LT(timeLeft, 60);
        ASSERT_TRUE(player.seesWithin(1, "Coilvane MainMenu"));
        player.wait(1);
        EXPECT_TRUE(gameState().isPause());
        EXPECT_FALSE(player.sees("Level 1"));

        player.tap("SettingsButton");
        ASSERT_TRUE(player.seesWithin(1, "Settings"));
        player.wait(1);
        LocalizationService::Instance().Language("German");
        // A single frame is enough for the open screen to change its texts.
        player.wait(1.0 / 60);
        EXPECT_TRUE(player.sees("Einstellungen"));
        player.tap("BackButton");
        player.wait(1);

        player.wait(10);
        EXPECT_EQ(game().levelTime().Value, timeLeft);
        // The button is found by its text, which is German by now.
        player.tap("Spielen");
        player.wait(1);
        EXPECT_LT(game().levelTime().Value, timeLeft);
        EXPECT_FALSE(gameState().isPause());
        EXPECT_FALSE(player.sees("Coilvane MainMenu"));
        EXPECT_TRUE(player.sees("Level 1"));

        player.tap("Pause");
        player.wait(1);
        player.pressBack();
        player.wait(1);
        EXPECT_FALSE(gameState().isPause());
        EXPECT_FALSE(player.sees("Coilvane MainMenu"));
    });
}
