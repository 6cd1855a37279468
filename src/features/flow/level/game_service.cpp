#include "features/flow/level/game_service.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/obstacles/revival.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"

void GameService::Revive() {
    const std::string type = LevelService::CurrentLevelType();
    LevelService::CancelFail();
    game().isLevelFailed(false);
    board().isInputEnabled(true);

    if (type == LevelKind::Challenge && game().hasChallengeRemainingMoves() &&
        game().challengeRemainingMoves().Value == 0)
        game().ReplaceChallengeRemainingMoves(1);
    if (type == LevelKind::Boss && game().hasBossMovesAndTime() && game().bossMovesAndTime().Moves == 0)
        game().ReplaceBossMovesAndTime(1, game().bossMovesAndTime().Time);
    if (type == LevelKind::Normal && game().hasLevelMoves())
        game().ReplaceLevelMoves(game().levelMoves().Value + 1);
    if (game().hasAdventureLevelMoves())
        game().ReplaceAdventureLevelMoves(game().adventureLevelMoves().Value + 1);
    if (game().hasLevelLives()) game().ReplaceLevelLives(game().levelLives().Value + 1);

    removeWhatHasKilled();
    for (CoilvaneEntity& dead : SnakeService::GetDeadSnakes().GetEntities())
        dead.snake().SnakeController->ReviveSnake();
    if (game().hasSnakeDeadLost()) game().RemoveSnakeDeadLost();
}
