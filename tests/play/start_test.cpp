/*
 * Starts the game on a new profile and expects the main scene within 1.5 seconds, with Coilvane as
 * the active game.
 */
#include "components/app.h"
#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "play/player.h"

TEST(Start, ReachesTheMainScene) {
    Profile profile;
    play(profile, [](Player& player) {
        Contexts& contexts = Contexts::sharedInstance();
        ASSERT_TRUE(
            player.waitUntil([&] { return contexts.coilvane.hasGameFeaturesAfterLoadingMainScene(); }, 1.5));
        EXPECT_EQ(contexts.app.activeGameEntity()->game().GameName, "Coilvane");
    });
}
