#include "features/flow/limits/level_limits.h"

#include "components/game_state.h"
#include "engine/base/clock.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/rewards/booster_service.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_tables.h"
#include "features/flow/limits/paid_continuation.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/level_lives_settings.h"
#include "ui/modal/modal_service.h"
#include "ui/views/effects.h"

namespace {

// Tells the Game context whether any snake is moving, for those who don't look at the board.
struct MoveInProgressSystem final : UnfilteredReactiveSystem<CoilvaneEntity> {
    MoveInProgressSystem()
        : UnfilteredReactiveSystem(board(), {CoilvaneMatcher::SnakeMoving().AddedOrRemoved()}),
          moving_(board().GetGroup(CoilvaneMatcher::SnakeMoving())) {}

    void Trigger() override { game().isSnakeMoveInProgress(moving_.count() > 0); }

private:
    const IGroup& moving_;
};

// Counts the snakes that have set out to leave since the clock was last stopped.
struct SnakeFreedSystem final : ReactiveSystem<CoilvaneEntity> {
    SnakeFreedSystem() : ReactiveSystem(board(), {CoilvaneMatcher::SnakeLeavingScreen().Added()}) {}

    bool Filter(CoilvaneEntity& snake) override {
        const std::string kind = LevelService::CurrentLevelType();
        return snake.isSnakeLeavingScreen() && (kind == LevelKind::Normal || kind == LevelKind::Adventure);
    }
    void Execute(Entities snakes) override {
        const std::int32_t before = game().hasFreedSnakes() ? game().freedSnakes().Value : 0;
        game().ReplaceFreedSnakes(before + std::int32_t(snakes.size()));
    }
};

// --- what a level begins with ---

std::int32_t rewardFor(LevelDifficulty difficulty) {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (difficulty == LevelDifficulty::VeryHard) return config.VeryHardLevelReward;
    if (difficulty == LevelDifficulty::Hard) return config.HardLevelReward;
    return config.NormalLevelReward;
}

// The row of the level that begins, where the table holds for the level's number. Another level that stands
// in for an unreadable one has none: those limits weren't made for it.
template <class Row>
const Row* rowOfLevel(const std::vector<Row>& table, std::int32_t number, std::int32_t from,
                      std::int32_t to) {
    const auto row = std::size_t(LevelService::CurrentLevel());
    const std::int32_t id = LevelService::SplitLevelName(Configs::BaseLevels->LevelNames.at(row)).level;
    const bool holds =
        number >= from && number <= to && row < table.size() && id == LevelService::CurrentLevelID();
    return holds ? &table[row] : nullptr;
}

constexpr std::int32_t NoLimit = -1;

// Without a row the level is easy and has no limit.
template <class Row>
Row rateLevel(const Row* row) {
    const Row limit = row ? *row : Row{};
    game().ReplaceLevelDifficulty(limit.Difficulty, rewardFor(limit.Difficulty));
    return limit;
}

void removeLives() {
    if (game().hasLevelLives()) game().RemoveLevelLives();
    if (game().hasCurrentLevelLivesCount()) game().RemoveCurrentLevelLivesCount();
}

// Hands out what the tables say, with the coins that the level's difficulty is worth.
struct StartLevelLimitsSystem final : ReactiveSystem<GameEntity> {
    StartLevelLimitsSystem() : ReactiveSystem(game(), {GameMatcher::StartLevel().Added()}) {}

    // Where both tables are switched on, that of the times says how difficult the level is.
    void Execute(Entities entities) override {
        const std::int32_t number = std::max(entities.back().startLevel().Value, 0) + 1;
        if (game().hasLevelDifficulty()) game().RemoveLevelDifficulty();
        giveMoves(number);
        giveTime(number);
        giveLives(number);
    }

private:
    void giveMoves(std::int32_t number) {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        const LevelMovesConfig* row =
            rowOfLevel(Configs::LevelMoves->LevelMovesConfigs, number, config.LevelMovesMinimumLevel,
                       config.LevelMovesMaximumLevel);
        const std::int32_t moves = config.LevelMovesEnabled ? rateLevel(row).Moves : NoLimit;
        if (moves > 0) game().ReplaceLevelMoves(moves);
        if (moves == NoLimit && game().hasLevelMoves()) game().RemoveLevelMoves();
    }
    void giveTime(std::int32_t number) {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        const LevelTimesConfig* row =
            rowOfLevel(Configs::LevelTimes->LevelTimeConfigs, number, config.LevelTimesMinimumLevel,
                       config.LevelTimesMaximumLevel);
        const std::int32_t seconds = config.LevelTimesEnabled ? rateLevel(row).Time : NoLimit;
        if (seconds > 0) game().ReplaceLevelTime(float(seconds));
        if (seconds == NoLimit && game().hasLevelTime()) game().RemoveLevelTime();
    }
    void giveLives(std::int32_t number) {
        const ScriptableLevelLivesConfig& config = *Configs::LevelLives;
        const std::int32_t* row = rowOfLevel(Configs::LevelLivesCount->Lives, number,
                                             config.LevelLivesMinimumLevel, config.LevelLivesMaximumLevel);
        const std::int32_t lives = config.LevelLivesEnabled && row ? *row : NoLimit;
        if (lives == NoLimit) removeLives();
        if (lives < 1) return;
        game().ReplaceCurrentLevelLivesCount(lives);
        game().ReplaceLevelLives(lives);
    }
};

// Another kind of level brings limits of its own.
struct EndLevelLimitsSystem final : ReactiveSystem<GameEntity> {
    EndLevelLimitsSystem() : ReactiveSystem(game(), {GameMatcher::LevelType().Added()}) {}

    void Execute(Entities entities) override {
        const std::string& type = entities.back().levelType().Value;
        if (type == LevelKind::Normal) return;
        if (game().hasLevelMoves()) game().RemoveLevelMoves();
        if (type != LevelKind::MonthlyCalendar) removeLives();
    }
};

// The end of a level, and the beginning of another, stop the clock.
struct StopLevelClockSystem final : ReactiveSystem<GameEntity> {
    StopLevelClockSystem()
        : ReactiveSystem(game(), {GameMatcher::LevelType().Added(), GameMatcher::LevelComplete().Added(),
                                  GameMatcher::LevelFailed().Added()}) {}

    bool Filter(GameEntity&) override { return true; }
    void Execute(Entities) override {
        game().isLevelFirstMove(false);
        game().isLevelMoveInProgress(false);
        if (game().hasFreedSnakes()) game().RemoveFreedSnakes();
        if (game().hasTimeStop()) game().RemoveTimeStop();
    }
};

// --- moves and time ---

bool isPlaying() { return !game().isLevelComplete() && !game().isLevelFailed(); }

// The other kinds of levels have clocks of their own.
bool isTimed() {
    if (!game().hasLevelTime() || !game().hasLevelType()) return false;
    return game().levelType().Value == LevelKind::Normal || game().levelType().Value == LevelKind::Adventure;
}

// Counts the moves of normal levels, and starts the clock with the first one.
struct LevelUseMoveSystem final : ReactiveSystem<GameEntity> {
    LevelUseMoveSystem() : ReactiveSystem(game(), {GameMatcher::SnakeMoved().Added()}) {}

    void Execute(Entities entities) override {
        if (isTimed()) game().isLevelFirstMove(true);
        if (LevelService::CurrentLevelType() == LevelKind::Normal) spendMoves(std::int32_t(entities.size()));
    }
};

struct LevelTimeSystem final : IExecuteSystem {
    void Execute() override {
        if (!isTimed() || !game().isLevelFirstMove() || game().hasTimeStop() || !isPlaying()) return;
        if (gameState().isPause() || ModalService::Instance().HasAnyModalUi()) return;
        if (game().levelTime().Value > 0)
            game().ReplaceLevelTime(std::max(game().levelTime().Value - Clock::delta(), 0.0f));
    }
};

// With no moves or no time left and snakes on the board, the level is lost. A snake that was sliding before
// this frame is waited for, since it may yet find its way out, and so is a rocket; a snake that the last move
// has sent into another is not.
struct FailByLimitsSystem final : IExecuteSystem {
    void Execute() override {
        const bool isAnyRocketFlying = board().GetGroup(CoilvaneMatcher::SnakeMarkedWithRocket()).count() > 0;
        const bool wasMoving = game().isLevelMoveInProgress();
        game().isLevelMoveInProgress(isAnyRocketFlying ||
                                     SnakeService::GetOnScreenMovingSnakes().count() > 0);
        if (wasMoving) return;

        const bool isOutOfMoves = game().hasLevelMoves() && game().levelMoves().Value < 1;
        const bool isOutOfTime = isTimed() && game().isLevelFirstMove() && game().levelTime().Value <= 0;
        if (isOutOfMoves || isOutOfTime) LevelService::loseByLimit();
    }
};

// A frozen clock goes on after a while.
struct TimeStopSystem final : ReactiveSystem<GameEntity> {
    TimeStopSystem() : ReactiveSystem(game(), {GameMatcher::TimeStop().Added()}) {}

    void Execute(Entities entities) override {
        const float seconds = entities.back().timeStop().Value;
        thaw_.kill();
        if (seconds <= -1) return;  // until the level ends
        thaw_ = callLater(nullptr, seconds + Configs::Boosters->SnowBallTravelTime, [] {
                    if (game().hasTimeStop()) game().RemoveTimeStop();
                }).realTime();
    }

private:
    TimerHandle thaw_;
};

// --- lives ---

// A snake that bumps into another one costs a life.
struct LevelSpendLiveSystem final : ReactiveSystem<CoilvaneEntity> {
    LevelSpendLiveSystem() : ReactiveSystem(board(), {CoilvaneMatcher::SnakeBumping().Added()}) {}

    void Execute(Entities entities) override {
        if (!game().hasLevelLives()) return;
        for (CoilvaneEntity& bumped : entities)
            CreateEffect(game(), "HeartEffect",
                         {.position = bumped.snakeBumping().Value->HeadTransform().position()});
        game().ReplaceLevelLives(std::max(game().levelLives().Value - std::int32_t(entities.size()), 0));
        if (game().levelLives().Value == 0) LevelService::failLater(Configs::LevelLives->LiveSpendScaleTime);
    }
};

}  // namespace

LevelLimitsFeature::LevelLimitsFeature() {
    Add<StartLevelLimitsSystem>();
    Add<PaidContinuationSystem>();
    Add<EndLevelLimitsSystem>();
    Add<StopLevelClockSystem>();
    Add<MoveInProgressSystem>();
    Add<SnakeFreedSystem>();
    Add<LevelUseMoveSystem>();
    Add<LevelSpendLiveSystem>();
    Add<TimeStopSystem>();
    Add<LevelTimeSystem>();
    Add<FailByLimitsSystem>();
}
