#include "features/flow/limits/level_limits.h"

#include "components/game_state.h"
#include "engine/base/clock.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/rewards/booster_service.h"
#include "features/flow/level/level_tables.h"
#include "features/flow/limits/paid_continuation.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/config/configs.h"
#include "ui/modal/modal_service.h"
#include "ui/views/effects.h"

namespace {

// Tells the Game context whether any snake is moving, for those who don't look at the board.
class MoveInProgressSystem final : public UnfilteredReactiveSystem<CoilvaneEntity> {
public:
    explicit MoveInProgressSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.coilvane, {CoilvaneMatcher::SnakeMoving().AddedOrRemoved()}),
          game_(contexts.game),
          moving_(contexts.coilvane.GetGroup(CoilvaneMatcher::SnakeMoving())) {}

protected:
    void Trigger() override { game_.isSnakeMoveInProgress(moving_.count() > 0); }

private:
    GameContext& game_;
    const IGroup& moving_;
};

// Counts the snakes that have set out to leave since the clock was last stopped.
class SnakeFreedSystem final : public ReactiveSystem<CoilvaneEntity> {
public:
    explicit SnakeFreedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::SnakeLeavingScreen().Added()}),
          game_(contexts.game) {}

protected:
    bool Filter(CoilvaneEntity& snake) override {
        const std::string kind = LevelService::CurrentLevelType();
        return snake.isSnakeLeavingScreen() && (kind == LevelKind::Normal || kind == LevelKind::Adventure);
    }
    void Execute(Entities snakes) override {
        const std::int32_t before = game_.hasFreedSnakes() ? game_.freedSnakes().Value : 0;
        game_.ReplaceFreedSnakes(before + std::int32_t(snakes.size()));
    }

private:
    GameContext& game_;
};

}  // namespace

LevelLimitsFeature::LevelLimitsFeature(Contexts& contexts) {
    Add<StartLevelLimitsSystem>(contexts);
    Add<PaidContinuationSystem>(contexts);
    Add<EndLevelLimitsSystem>(contexts);
    Add<StopLevelClockSystem>(contexts);
    Add<MoveInProgressSystem>(contexts);
    Add<SnakeFreedSystem>(contexts);
    Add<LevelUseMoveSystem>(contexts);
    Add<LevelSpendLiveSystem>(contexts);
    Add<TimeStopSystem>(contexts);
    Add<LevelTimeSystem>(contexts);
    Add<FailByLimitsSystem>(contexts);
}

// --- what a level begins with ---

StartLevelLimitsSystem::StartLevelLimitsSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::StartLevel().Added()}), contexts_(contexts) {}

static std::int32_t rewardFor(LevelDifficulty difficulty) {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (difficulty == LevelDifficulty::VeryHard) return config.VeryHardLevelReward;
    if (difficulty == LevelDifficulty::Hard) return config.HardLevelReward;
    return config.NormalLevelReward;
}

// The row of the level that begins, where the table holds for the level's number. Another level that stands
// in for an unreadable one has none: those limits weren't made for it.
template <class Row>
static const Row* rowOfLevel(const std::vector<Row>& table, std::int32_t number, std::int32_t from,
                             std::int32_t to) {
    const auto row = std::size_t(LevelService::CurrentLevel());
    const std::int32_t id = LevelService::SplitLevelName(Configs::BaseLevels->LevelNames.at(row)).level;
    const bool holds =
        number >= from && number <= to && row < table.size() && id == LevelService::CurrentLevelID();
    return holds ? &table[row] : nullptr;
}

static constexpr std::int32_t NoLimit = -1;

// Where both tables are switched on, that of the times says how difficult the level is.
void StartLevelLimitsSystem::Execute(Entities entities) {
    const std::int32_t number = std::max(entities.back().startLevel().Value, 0) + 1;
    if (contexts_.game.hasLevelDifficulty()) contexts_.game.RemoveLevelDifficulty();
    giveMoves(number);
    giveTime(number);
    giveLives(number);
}

// Without a row the level is easy and has no limit.
template <class Row>
static Row rateLevel(GameContext& game, const Row* row) {
    const Row limit = row ? *row : Row{};
    game.ReplaceLevelDifficulty(limit.Difficulty, rewardFor(limit.Difficulty));
    return limit;
}

void StartLevelLimitsSystem::giveMoves(std::int32_t number) {
    GameContext& game = contexts_.game;
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const LevelMovesConfig* row = rowOfLevel(Configs::LevelMoves->LevelMovesConfigs, number,
                                             config.LevelMovesMinimumLevel, config.LevelMovesMaximumLevel);
    const std::int32_t moves = config.LevelMovesEnabled ? rateLevel(game, row).Moves : NoLimit;
    if (moves > 0) game.ReplaceLevelMoves(moves);
    if (moves == NoLimit && game.hasLevelMoves()) game.RemoveLevelMoves();
}

void StartLevelLimitsSystem::giveTime(std::int32_t number) {
    GameContext& game = contexts_.game;
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const LevelTimesConfig* row = rowOfLevel(Configs::LevelTimes->LevelTimeConfigs, number,
                                             config.LevelTimesMinimumLevel, config.LevelTimesMaximumLevel);
    const std::int32_t seconds = config.LevelTimesEnabled ? rateLevel(game, row).Time : NoLimit;
    if (seconds > 0) game.ReplaceLevelTime(float(seconds));
    if (seconds == NoLimit && game.hasLevelTime()) game.RemoveLevelTime();
}

static void removeLives(GameContext& game) {
    if (game.hasLevelLives()) game.RemoveLevelLives();
    if (game.hasCurrentLevelLivesCount()) game.RemoveCurrentLevelLivesCount();
}

void StartLevelLimitsSystem::giveLives(std::int32_t number) {
    const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
    const std::int32_t* row = rowOfLevel(Configs::LevelLivesCount->Lives, number,
                                         config.LevelLivesMinimumLevel, config.LevelLivesMaximumLevel);
    const std::int32_t lives = config.LevelLivesEnabled && row ? *row : NoLimit;
    if (lives == NoLimit) removeLives(contexts_.game);
    if (lives < 1) return;
    contexts_.game.ReplaceCurrentLevelLivesCount(lives);
    contexts_.game.ReplaceLevelLives(lives);
}

EndLevelLimitsSystem::EndLevelLimitsSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelType().Added()}), contexts_(contexts) {}

void EndLevelLimitsSystem::Execute(Entities entities) {
    const std::string& type = entities.back().levelType().Value;
    GameContext& game = contexts_.game;
    if (type == LevelKind::Normal) return;
    if (game.hasLevelMoves()) game.RemoveLevelMoves();
    if (type != LevelKind::MonthlyCalendar) removeLives(game);
}

StopLevelClockSystem::StopLevelClockSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelType().Added(), GameMatcher::LevelComplete().Added(),
                                     GameMatcher::LevelFailed().Added()}),
      contexts_(contexts) {}

void StopLevelClockSystem::Execute(Entities) {
    contexts_.game.isLevelFirstMove(false);
    contexts_.game.isLevelMoveInProgress(false);
    if (contexts_.game.hasFreedSnakes()) contexts_.game.RemoveFreedSnakes();
    if (contexts_.game.hasTimeStop()) contexts_.game.RemoveTimeStop();
}

// --- moves and time ---

static bool isPlaying(GameContext& game) { return !game.isLevelComplete() && !game.isLevelFailed(); }

// The other kinds of levels have clocks of their own.
static bool isTimed(GameContext& game) {
    if (!game.hasLevelTime() || !game.hasLevelType()) return false;
    return game.levelType().Value == LevelKind::Normal || game.levelType().Value == LevelKind::Adventure;
}

LevelUseMoveSystem::LevelUseMoveSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::SnakeMoved().Added()}), contexts_(contexts) {}

void LevelUseMoveSystem::Execute(Entities entities) {
    GameContext& game = contexts_.game;
    if (isTimed(game)) game.isLevelFirstMove(true);
    if (game.hasLevelMoves())
        game.ReplaceLevelMoves(std::max(game.levelMoves().Value - std::int32_t(entities.size()), 0));
}

void LevelTimeSystem::Execute() {
    GameContext& game = contexts_.game;
    if (!isTimed(game) || !game.isLevelFirstMove() || game.hasTimeStop() || !isPlaying(game)) return;
    if (contexts_.gameState.isPause() || ModalService::Instance().HasAnyModalUi()) return;
    if (game.levelTime().Value > 0)
        game.ReplaceLevelTime(std::max(game.levelTime().Value - Clock::delta(), 0.0f));
}

void FailByLimitsSystem::Execute() {
    GameContext& game = contexts_.game;
    const bool wasMoving = game.isLevelMoveInProgress();
    game.isLevelMoveInProgress(SnakeService::GetOnScreenMovingSnakes().count() > 0);
    if (wasMoving || !isPlaying(game) || game.isIgnoreNoMovesLeft()) return;

    const bool isOutOfMoves = game.hasLevelMoves() && game.levelMoves().Value < 1;
    const bool isOutOfTime = isTimed(game) && game.isLevelFirstMove() && game.levelTime().Value <= 0;
    if ((isOutOfMoves || isOutOfTime) && SnakeService::GetRemainingSnakesGroup().count() > 0)
        game.isLevelFailed(true);
}

TimeStopSystem::TimeStopSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::TimeStop().Added()}), contexts_(contexts) {}

void TimeStopSystem::Execute(Entities entities) {
    const float seconds = entities.back().timeStop().Value;
    thaw_.kill();
    if (seconds <= -1) return;  // until the level ends
    thaw_ = callLater(nullptr, seconds + Configs::Boosters->SnowBallTravelTime, [this] {
                if (contexts_.game.hasTimeStop()) contexts_.game.RemoveTimeStop();
            }).realTime();
}

// --- lives ---

LevelSpendLiveSystem::LevelSpendLiveSystem(Contexts& contexts)
    : ReactiveSystem(contexts.coilvane, {CoilvaneMatcher::SnakeBumping().Added()}), contexts_(contexts) {}

void LevelSpendLiveSystem::Execute(Entities entities) {
    GameContext& game = contexts_.game;
    if (!game.hasLevelLives()) return;
    for (CoilvaneEntity& bumped : entities)
        CreateEffect(game, "HeartEffect",
                     {.position = bumped.snakeBumping().Value->HeadTransform().position()});
    game.ReplaceLevelLives(std::max(game.levelLives().Value - std::int32_t(entities.size()), 0));
    if (game.levelLives().Value == 0) LevelService::FailLater(Configs::LevelLives->LiveSpendScaleTime);
}
