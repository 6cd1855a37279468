/*
 * Gives a level its limits of moves, time and lives, uses them up during play and fails the level
 * when one runs out. StartLevel sets or removes the limits from the tables, and a following
 * LevelType may take some away again. The limits are components of the game context that all these
 * systems share, and a missing component means no limit. Snake moves spend moves and start the
 * clock, and bumps spend lives. Spent moves or time are noticed by a check in FailByLimitsSystem,
 * while spent lives fail the level from their own system.
 */
#include "features/level_limits/level_limits.h"

#include "components/game_state.h"
#include "engine/clock.h"
#include "engine/delayed_call.h"
#include "features/level_flow/level_tables.h"
#include "features/level_limits/level_lives_settings.h"
#include "features/levels/coilvane_config.h"
#include "features/levels/level_service.h"
#include "features/snakes/snake_controller.h"
#include "features/snakes/snake_service.h"
#include "ui/effects.h"
#include "ui/modal_service.h"

LevelLimitsFeature::LevelLimitsFeature(Contexts& contexts) {
    Add<StartLevelLimitsSystem>(contexts);
    Add<EndLevelLimitsSystem>(contexts);
    Add<StopLevelClockSystem>(contexts);
    Add<LevelUseMoveSystem>(contexts);
    Add<LevelSpendLiveSystem>(contexts);
    Add<TimeStopSystem>(contexts);
    Add<LevelTimeSystem>(contexts);
    // Added last, behind the systems that spend moves and time, so that it judges what they have
    // left.
    Add<FailByLimitsSystem>(contexts);
}

// --- what a level begins with ---

StartLevelLimitsSystem::StartLevelLimitsSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::StartLevel().Added()}), contexts_(contexts) {}

// Easy and Medium both earn the normal reward.
static std::int32_t rewardFor(LevelDifficulty difficulty) {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (difficulty == LevelDifficulty::VeryHard) return config.VeryHardLevelReward;
    if (difficulty == LevelDifficulty::Hard) return config.HardLevelReward;
    return config.NormalLevelReward;
}

void StartLevelLimitsSystem::Execute(Entities entities) {
    GameContext& game = contexts_.game;
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const ScriptableLevelLivesConfig& lives = *Configs::LevelLives;
    // The configured ranges count levels from 1: a StartLevel value of 4 is checked as level 5.
    // The table row comes from the level service instead.
    const std::int32_t number = entities.back().startLevel().Value + 1;
    // A negative level would turn into a huge index here, fail the size check below and so get no
    // row.
    const auto row = std::size_t(LevelService::CurrentLevel());
    // The row of the level that begins, on the levels for which the table holds.
    const auto find = [&](bool isEnabled, std::int32_t from, std::int32_t to, const auto& table) {
        const bool isThere = isEnabled && number >= from && number <= to && row < table.size();
        return isThere ? &table[row] : nullptr;
    };

    LevelDifficulty difficulty = LevelDifficulty::Easy;
    const auto* moves = find(config.LevelMovesEnabled, config.LevelMovesMinimumLevel,
                             config.LevelMovesMaximumLevel, Configs::LevelMoves->LevelMovesConfigs);
    if (moves) difficulty = moves->Difficulty;
    // Zero and −1 both mean no limit. The old component must then be removed, or the level would
    // go on with what was left from the one before.
    if (moves && moves->Moves > 0)
        game.ReplaceLevelMoves(moves->Moves);
    else if (game.hasLevelMoves())
        game.RemoveLevelMoves();

    const auto* time = find(config.LevelTimesEnabled, config.LevelTimesMinimumLevel,
                            config.LevelTimesMaximumLevel, Configs::LevelTimes->LevelTimeConfigs);
    // When both tables have a row, the one for times decides the difficulty. A row without a time
    // limit counts for this too.
    if (time) difficulty = time->Difficulty;
    if (time && time->Time > 0)
        game.ReplaceLevelTime(float(time->Time));
    else if (game.hasLevelTime())
        game.RemoveLevelTime();

    const std::int32_t* count = find(lives.LevelLivesEnabled, lives.LevelLivesMinimumLevel,
                                     lives.LevelLivesMaximumLevel, Configs::LevelLivesCount->Lives);
    if (count && *count > 0) {
        // This keeps the number the level began with, while LevelLives goes down. The two are set
        // and removed together here, which is why checking for one of them is enough.
        game.ReplaceCurrentLevelLivesCount(*count);
        game.ReplaceLevelLives(*count);
    } else if (game.hasLevelLives()) {
        game.RemoveLevelLives();
        game.RemoveCurrentLevelLivesCount();
    }
    game.ReplaceLevelDifficulty(difficulty, rewardFor(difficulty));
}

EndLevelLimitsSystem::EndLevelLimitsSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelType().Added()}), contexts_(contexts) {}

// "Normal" keeps its limits, "MonthlyCalendar" loses the moves but keeps the lives, and other
// types lose both. The time limit isn't touched here.
void EndLevelLimitsSystem::Execute(Entities entities) {
    const std::string& type = entities.back().levelType().Value;
    GameContext& game = contexts_.game;
    if (type == "Normal") return;
    if (game.hasLevelMoves()) game.RemoveLevelMoves();
    if (type == "MonthlyCalendar" || !game.hasLevelLives()) return;
    game.RemoveLevelLives();
    game.RemoveCurrentLevelLivesCount();
}

StopLevelClockSystem::StopLevelClockSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelType().Added(), GameMatcher::LevelComplete().Added(),
                                     GameMatcher::LevelFailed().Added()}),
      contexts_(contexts) {}

// Runs at a new level type as well as at a win or a loss. Clearing the first move makes the clock
// wait for the next one, and a time stop isn't carried over.
void StopLevelClockSystem::Execute(Entities) {
    contexts_.game.isLevelFirstMove(false);
    if (contexts_.game.hasTimeStop()) contexts_.game.RemoveTimeStop();
}

// --- moves and time ---

static bool isPlaying(GameContext& game) { return !game.isLevelComplete() && !game.isLevelFailed(); }

LevelUseMoveSystem::LevelUseMoveSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::SnakeMoved().Added()}), contexts_(contexts) {}

void LevelUseMoveSystem::Execute(Entities entities) {
    GameContext& game = contexts_.game;
    // The clock starts with the first move, so looking at the board beforehand costs no time.
    if (game.hasLevelTime()) game.isLevelFirstMove(true);
    if (game.hasLevelMoves())
        game.ReplaceLevelMoves(std::max(game.levelMoves().Value - std::int32_t(entities.size()), 0));
}

void LevelTimeSystem::Execute() {
    GameContext& game = contexts_.game;
    // Time runs only after the first move, outside a time stop and while the level is neither won
    // nor lost.
    if (!game.hasLevelTime() || !game.isLevelFirstMove() || game.hasTimeStop() || !isPlaying(game)) return;
    if (contexts_.gameState.isPause() || ModalService::Instance().HasAnyModalUi()) return;
    // At zero the component is no longer replaced, so a spent clock causes no further changes.
    if (game.levelTime().Value > 0)
        game.ReplaceLevelTime(std::max(game.levelTime().Value - Clock::delta(), 0.0f));
}

void FailByLimitsSystem::Execute() {
    GameContext& game = contexts_.game;
    // A limit that doesn't exist can't run out, hence the check before each value is read.
    const bool isOutOfMoves = game.hasLevelMoves() && game.levelMoves().Value < 1;
    const bool isOutOfTime = game.hasLevelTime() && game.levelTime().Value <= 0;
    if ((!isOutOfMoves && !isOutOfTime) || !isPlaying(game) || game.isIgnoreNoMovesLeft()) return;
    // Snakes still moving may be the ones that clear the board, so the verdict waits for a later
    // frame.
    if (SnakeService::GetOnScreenMovingSnakes().count() > 0) return;
    // With no snakes remaining the level isn't failed, even if the last move or second is gone.
    if (SnakeService::GetRemainingSnakesGroup().count() > 0) game.isLevelFailed(true);
}

TimeStopSystem::TimeStopSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::TimeStop().Added()}), contexts_(contexts) {}

void TimeStopSystem::Execute(Entities entities) {
    const float seconds = entities.back().timeStop().Value;
    if (seconds <= -1) return;  // until the level ends
    // A new stop replaces the pending end of the earlier one. If a 10 second stop begins 6 seconds
    // into another, it ends 16 seconds after the first began instead of being cut short at 10.
    thaw_.kill();
    thaw_ = callLater(nullptr, seconds, [this] {
                // The end of the level may have removed the stop before this call comes.
                if (contexts_.game.hasTimeStop()) contexts_.game.RemoveTimeStop();
            }).realTime();
}

// --- lives ---

LevelSpendLiveSystem::LevelSpendLiveSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::SnakeBumping().Added()}), contexts_(contexts) {}

void LevelSpendLiveSystem::Execute(Entities entities) {
    GameContext& game = contexts_.game;
    if (!game.hasLevelLives()) return;
    // Every bump gets its effect at the snake's head, even if there are more bumps than lives
    // left.
    for (CoilvaneEntity& bumped : entities)
        CreateEffect(game, "HeartEffect",
                     {.position = bumped.snakeBumping().Value->HeadTransform().position()});
    game.ReplaceLevelLives(std::max(game.levelLives().Value - std::int32_t(entities.size()), 0));
    // FailByLimitsSystem doesn't look at lives, so the loss has to be set off here, after the
    // configured delay.
    if (game.levelLives().Value == 0) LevelService::FailLater(Configs::LevelLives->LiveSpendScaleTime);
}
