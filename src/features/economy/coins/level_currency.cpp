#include "features/economy/coins/level_currency.h"

#include "components/game.h"
#include "ecs/reactive_system.h"
#include "engine/base/random.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/helpers/sequences.h"

std::vector<std::string> PrefabLevelCurrencyConfig::faults() const {
    if (CurrencyFromLevelCompleteMin >= 0) return {};
    return {"A won level takes coins"};
}

namespace {

// Drawn by the number of levels won so far: the same level always pays the same.
struct LevelCompleteCurrencySystem final : UnfilteredReactiveSystem<GameEntity> {
    LevelCompleteCurrencySystem()
        : UnfilteredReactiveSystem(game(), {GameMatcher::LevelComplete().AddedOrRemoved()}) {}

    void Trigger() override {
        if (game().isLevelComplete()) {
            const PrefabLevelCurrencyConfig& config = *Configs::LevelCurrency;
            Random random{std::uint64_t(LevelService::CompletedLevels())};
            const std::int32_t most = std::min(config.CurrencyFromLevelCompleteMax, INT32_MAX - 1);
            game().ReplaceLevelEndCurrency(random.integer(config.CurrencyFromLevelCompleteMin, most + 1));
        } else if (game().hasLevelEndCurrency()) {
            game().RemoveLevelEndCurrency();
        }
    }
};

}  // namespace

LevelCurrencyFeature::LevelCurrencyFeature() { Add<LevelCompleteCurrencySystem>(); }

std::int32_t levelEndCurrency() { return game().hasLevelEndCurrency() ? game().levelEndCurrency().Value : 0; }

std::string paidLevelNumber() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const std::string type = LevelService::CurrentLevelType();
    const std::int32_t normal = LevelService::CompletedLevels() + 1;
    if (type == LevelKind::Normal) return toText(normal);
    // On the map bosses come at other levels than those at which they are offered without one.
    const int offer = GetIndexInIntervalSequence(normal, config.BossStartLevel, config.BossLevelCadence);
    if (type == LevelKind::Boss && offer >= 0) return toText(offer + 1);
    // A gift may come before any level has begun.
    return toText(game().hasCurrentLevel() ? LevelService::CurrentLevel() + 1 : 1);
}
