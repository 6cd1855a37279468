/*
 * Takes back a failed level in place: the failure is withdrawn and input is on again before a move
 * and a life are handed out; then the killers go and the dead snakes are revived.
 */
#include "features/flow/level/game_service.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/obstacles/revival.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"

// Normal levels and adventures give a move in any case, the others one to go on with.
static void giveAMove() {
    const std::string kind = LevelService::CurrentLevelType();
    const bool isExtra = kind == LevelKind::Normal || kind == LevelKind::Adventure;
    // A normal level with 3 moves left gets 4. A boss level with 3 keeps 3, and with 0 goes on
    // with 1.
    if (const auto left = movesLeft(); left && (isExtra || *left == 0)) setMovesLeft(*left + 1);
}

void GameService::Revive() {
    LevelService::cancelFail();
    game().isLevelFailed(false);
    board().isInputEnabled(true);

    giveAMove();
    if (game().hasLevelLives()) game().ReplaceLevelLives(game().levelLives().Value + 1);

    removeWhatHasKilled();
    for (CoilvaneEntity& dead : SnakeService::GetDeadSnakes().GetEntities())
        dead.snake().SnakeController->ReviveSnake();
    if (game().hasSnakeDeadLost()) game().RemoveSnakeDeadLost();
}
