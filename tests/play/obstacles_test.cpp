/*
 * Starts levels 12 and 17 in one running game and looks at the screen: the explanation must come
 * up the first time and stay away after it was tapped off, and the gem counter belongs to level 17
 * alone of the two.
 */
#include "components/game.h"
#include "ecs/contexts.h"
#include "features/levels/level_service.h"
#include "play/player.h"

// The first level with something new explains it; a counter tells how many gems are left.
TEST(NewThings, AreExplainedOnce) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        LevelService::StartLevel(12);
        ASSERT_TRUE(player.seesWithin(5, "Lock and key"));
        player.wait(1);
        player.tap("Got it");
        player.wait(1);
        EXPECT_FALSE(player.sees("Lock and key"));

        LevelService::StartLevel(17);
        ASSERT_TRUE(player.seesWithin(5, "Let's go"));
        player.wait(1);
        player.tap("Let's go");
        player.wait(1);
        EXPECT_TRUE(player.sees("GemUiElement"));
        // Level 12 a second time in the same run, now with its explanation seen.
        LevelService::StartLevel(12);
        player.wait(1);
        EXPECT_FALSE(player.sees("GemUiElement"));
        EXPECT_FALSE(player.sees("Lock and key"));
    });
}
