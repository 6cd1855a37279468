#include "features/economy/coin_multiplier/multiplier_sweep.h"

#include "engine/base/clock.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_bar.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/config/configs.h"
#include "framework/helpers/sequences.h"
#include "framework/saving/persisted_value.h"

GameEntity& InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(
    Contexts& contexts, InteractiveCoinMultiplierView& view) {
    GameEntity& entity = contexts.game.CreateEntity();
    entity.AddInteractiveCoinMultiplierNormalizedPosition(0);
    entity.AddInteractiveCoinMultiplierState(0);
    entity.isInteractiveCoinMultiplierMoving(true);
    entity.AddView(&view);
    view.Link(contexts, entity);
    return entity;
}

std::vector<float> InteractiveCoinMultiplierService::GetMultipliers(bool getUpgradedValues) {
    GameContext& game = Contexts::sharedInstance().game;
    std::vector<float> multipliers = *game.interactiveCoinMultiplierMultipliers().Value;
    if (getUpgradedValues && game.isCoinMultiplierUpgraded()) {
        const std::vector<float>& upgraded = *game.coinMultiplierUpgradeMultipliers().Value;
        std::copy_n(upgraded.begin(), std::min(upgraded.size(), multipliers.size()), multipliers.begin());
    }
    return multipliers;
}

bool InteractiveCoinMultiplierService::CheckMultiplierAvailable() {
    return LevelService::CurrentLevelType() != LevelKind::Normal ||
           Configs::Coilvane->InteractiveCoinMultiplierMinLevel < LevelService::CurrentLevel();
}

InteractiveCoinMultiplierFeature::InteractiveCoinMultiplierFeature(Contexts& contexts) {
    using namespace InteractiveCoinMultiplier;
    Add<InitializeSystem>(contexts);
    Add<PersistedValue<InteractiveCoinMultiplierInteractionCountComponent, GameEntity>>(
        contexts.game, GameMatcher::InteractiveCoinMultiplierInteractionCount(),
        "InteractiveCoinMultiplier.InteractionCount");
    Add<AvailableSystem>(contexts);
    Add<SweepSystem>(contexts);
}

namespace InteractiveCoinMultiplier {

void InitializeSystem::Initialize() {
    game_.ReplaceInteractiveCoinMultiplierMultipliers(
        multipliersOf(&ScriptableCoilvaneConfig::InteractiveCoinMultiplierMultipliers, 1));
}

AvailableSystem::AvailableSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.game, {GameMatcher::CompletedLevels().Added()}),
      game_(contexts.game) {}

void AvailableSystem::Trigger() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    game_.isInteractiveCoinMultiplierAvailable(
        config.InteractiveCoinMultiplierEnabled && LevelService::CurrentLevelType() == LevelKind::Normal &&
        IsInIntervalSequence(LevelService::CompletedLevels() + 1, config.InteractiveCoinMultiplierMinLevel,
                             config.InteractiveCoinMultiplierLevelInterval));
}

SweepSystem::SweepSystem(Contexts& contexts)
    : moving_(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::InteractiveCoinMultiplierNormalizedPosition(),
                             GameMatcher::InteractiveCoinMultiplierMoving()))) {}

void SweepSystem::Execute() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    if (moving_.count() == 0 || !config.InteractiveCoinMultiplierEnabled) return;
    if (config.InteractiveCoinMultiplierMoveCycleDuration > 0)
        cycle_ = config.InteractiveCoinMultiplierMoveCycleDuration;
    const int pieces = int(InteractiveCoinMultiplierService::GetMultipliers(true).size());
    for (GameEntity& bar : moving_.GetEntities()) {
        const float position = std::fmod(
            bar.interactiveCoinMultiplierNormalizedPosition().Value + Clock::delta() / cycle_, 1.0f);
        bar.ReplaceInteractiveCoinMultiplierNormalizedPosition(position);
        const int lit = std::clamp(int(position * float(pieces)), 0, pieces - 1);
        if (lit != bar.interactiveCoinMultiplierState().Index) bar.ReplaceInteractiveCoinMultiplierState(lit);
    }
}

}  // namespace InteractiveCoinMultiplier
