/*
 * Moves the level's clock on by a frame and writes times as text. runClock fetches the time left,
 * countDown takes off the frame or ends the level, and a time is stored just when one is returned,
 * so a rest leaves it untouched.
 */
#include "features/modes/shared/level_clock.h"

#include "components/game.h"
#include "components/game_state.h"
#include "ecs/contexts.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "ui/modal/modal_service.h"

std::optional<float> countDown(float seconds, std::int32_t awaitedSnakes) {
    const bool isResting = gameState().isPause() || ModalService::Instance().HasAnyModalUi();
    if (isResting || !LevelService::isUndecided()) return {};
    if (seconds > Clock::delta()) return seconds - Clock::delta();
    // With 0.01 left and a frame of 0.02 nothing is returned, so 0.01 stays stored.
    if (SnakeService::GetRemainingSnakesGroup().count() > awaitedSnakes) LevelService::loseByLimit();
    return {};
}

void runClock(std::int32_t awaitedSnakes) {
    const auto left = secondsLeft();
    if (!left) return;
    if (const auto seconds = countDown(*left, awaitedSnakes)) setSecondsLeft(*seconds);
}

std::string minutesAndSeconds(double seconds) {
    // Rounding to milliseconds first keeps a time just under a whole second from losing one:
    // 74.9999 gives "01:15", while 74.9 gives "01:14".
    const std::int64_t whole = std::llround(std::max(seconds, 0.0) * 1000) / 1000;
    return format("{0:00}:{1:00}", whole / 60, whole % 60);
}
