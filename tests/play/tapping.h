// Plays a board by tapping, without a wrong move.
#pragma once

#include "components/coilvane.h"
#include "engine/render/camera.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "play/results.h"

inline int snakesLeft() { return SnakeService::GetRemainingSnakesGroup().count(); }

// Taps the head of one that can leave. In space another may lie before it, so the level is turned then.
inline void freeASnake(Player& player) {
    const int before = snakesLeft();
    for (int tries = 0; tries < 40 && snakesLeft() == before; ++tries) {
        for (CoilvaneEntity& entity : SnakeService::GetRemainingSnakesGroup().GetEntities()) {
            SnakeController& snake = *entity.snake().SnakeController;
            if (!snake.canLeave()) continue;
            player.tap(game().camera().Value->worldToScreen(snake.HeadTransform().position()).xy());
            break;
        }
        player.wait(0.1);
        if (snakesLeft() == before) player.drag({100, 400}, {250, 480});
    }
    ASSERT_LT(snakesLeft(), before);
}

inline void freeAllBut(Player& player, int left) {
    while (snakesLeft() > left) ASSERT_NO_FATAL_FAILURE(freeASnake(player));
}
