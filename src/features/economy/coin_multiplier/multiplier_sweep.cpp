/*
 * Moves the light of the multiplier bars and settles what their pieces are worth. At the start the
 * configured multipliers go into the game context, where GetMultipliers reads them, so that step
 * has to come before a bar moves. SweepSystem then advances each moving bar entity by the frame's
 * time and turns its position into the index of the lit piece. Apart from that, a change in the
 * completed levels decides whether the bar is available.
 */
#include "features/economy/coin_multiplier/multiplier_sweep.h"

#include "components/game.h"
#include "ecs/reactive_system.h"
#include "engine/base/clock.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_bar.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/helpers/sequences.h"
#include "framework/saving/stored_values.h"

GameEntity& InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(
    InteractiveCoinMultiplierView& view) {
    GameEntity& entity = game().CreateEntity();
    entity.AddInteractiveCoinMultiplierNormalizedPosition(0);
    entity.AddInteractiveCoinMultiplierState(0);
    entity.isInteractiveCoinMultiplierMoving(true);
    entity.AddView(&view);
    view.Link(Contexts::sharedInstance(), entity);
    return entity;
}

std::vector<float> InteractiveCoinMultiplierService::GetMultipliers(bool getUpgradedValues) {
    std::vector<float> multipliers = *game().interactiveCoinMultiplierMultipliers().Value;
    if (getUpgradedValues && game().isCoinMultiplierUpgraded()) {
        const std::vector<float>& upgraded = *game().coinMultiplierUpgradeMultipliers().Value;
        // The shorter list sets the count: with five pieces and three upgraded numbers, the first
        // three are replaced and the last two stay.
        std::copy_n(upgraded.begin(), std::min(upgraded.size(), multipliers.size()), multipliers.begin());
    }
    return multipliers;
}

bool InteractiveCoinMultiplierService::CheckMultiplierAvailable() {
    // The minimum itself is left out: with a minimum of 5, normal level 5 gives false and level 6
    // true. Other kinds of level pass whatever their number.
    return LevelService::CurrentLevelType() != LevelKind::Normal ||
           Configs::Coilvane->InteractiveCoinMultiplierMinLevel < LevelService::CurrentLevel();
}

namespace {

// The numbers hold for the whole run.
struct InitializeSystem final : IInitializeSystem {
    void Initialize() override {
        game().ReplaceInteractiveCoinMultiplierMultipliers(
            multipliersOf(&ScriptableCoilvaneConfig::InteractiveCoinMultiplierMultipliers, 1));
    }
};

struct AvailableSystem final : UnfilteredReactiveSystem<GameEntity> {
    AvailableSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::CompletedLevels().Added()}) {}

    void Trigger() override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        // One more than the completed levels, as the flag is for the level that follows them: with
        // 4 completed, 5 is tested.
        game().isInteractiveCoinMultiplierAvailable(
            config.InteractiveCoinMultiplierEnabled &&
            LevelService::CurrentLevelType() == LevelKind::Normal &&
            IsInIntervalSequence(LevelService::CompletedLevels() + 1,
                                 config.InteractiveCoinMultiplierMinLevel,
                                 config.InteractiveCoinMultiplierLevelInterval));
    }
};

struct SweepSystem final : IExecuteSystem {
    SweepSystem()
        : moving_(
              game().GetGroup(GameMatcher::AllOf(GameMatcher::InteractiveCoinMultiplierNormalizedPosition(),
                                                 GameMatcher::InteractiveCoinMultiplierMoving()))) {}
    void Execute() override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        if (moving_.count() == 0 || !config.InteractiveCoinMultiplierEnabled) return;
        // Zero can't be divided by and a negative duration would run the light backwards, so the
        // last positive one stays in use.
        if (config.InteractiveCoinMultiplierMoveCycleDuration > 0)
            cycle_ = config.InteractiveCoinMultiplierMoveCycleDuration;
        const int pieces = int(InteractiveCoinMultiplierService::GetMultipliers(true).size());
        for (GameEntity& bar : moving_.GetEntities()) {
            // The remainder carries the overshoot into the next round: at 0.98, with 0.1 seconds
            // of a 2 second cycle, 1.03 becomes 0.03.
            const float position = std::fmod(
                bar.interactiveCoinMultiplierNormalizedPosition().Value + Clock::delta() / cycle_, 1.0f);
            bar.ReplaceInteractiveCoinMultiplierNormalizedPosition(position);
            const int lit = std::clamp(int(position * float(pieces)), 0, pieces - 1);
            // The position changes each frame, the state only when another piece lights up, so
            // what reacts to it isn't stirred in between.
            if (lit != bar.interactiveCoinMultiplierState().Index)
                bar.ReplaceInteractiveCoinMultiplierState(lit);
        }
    }

private:
    Group<GameEntity>& moving_;
    float cycle_ = 2;  // seconds: the last that made sense
};

}  // namespace

InteractiveCoinMultiplierFeature::InteractiveCoinMultiplierFeature() {
    Add<InitializeSystem>();
    Add<StoredValue>(game(), GameMatcher::InteractiveCoinMultiplierInteractionCount(),
                     "InteractiveCoinMultiplier.InteractionCount");
    Add<AvailableSystem>();
    Add<SweepSystem>();
}
