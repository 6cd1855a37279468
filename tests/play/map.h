// Short cuts on the map, for tests that play with the extra "SagaMap".
#pragma once

#include "features/flow/level/level_progress.h"
#include "features/flow/saga/saga_map_service.h"
#include "play/results.h"

namespace saga {

inline bool isHome() { return game().isMainMenu(); }

// To the map, on which the node of this number is played next. At any time, also first of all.
inline void goHome(Player& player, int level) {
    ASSERT_TRUE(player.waitUntil([] { return isHome() || LevelService::IsPlayingLevel(); }));
    game().ReplaceSagaCurrentLevel(level - 1);
    game().ReplaceCompletedLevels(level - 1);
    game().ReplaceCurrentLevel(level - 1);
    game().isMainMenu(false);
    game().isFirstPopUpShown(false);
    SagaMapService::GoToMainMenu();
    player.wait(1.5);
}

// The play button, and past what the level explains. A special node ends at its offer.
inline void playNext(Player& player) {
    player.tap("PlayLevelButton");
    results::passExplanations(player);
}

// As the player would go on from the popup, but without its coins and advertisements.
inline void winAndContinue(Player& player) {
    results::win(player);
    SagaMapService::CompleteNextLevelWrapper({}, LevelService::StartNextLevel);
    player.wait(1.5);
}

}  // namespace saga
