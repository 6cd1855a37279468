// What a won level pays.
#pragma once

#include "ecs/systems.h"
#include "framework/config/config_catalog.h"
#include "framework/config/guarded_config.h"

struct PrefabLevelCurrencyConfig : Config, GuardedConfig {
    std::int32_t CurrencyFromLevelCompleteMin = 20, CurrencyFromLevelCompleteMax = 30;
    // The bonus for a video: so many times the coins, from this level on and then every so many.
    std::int32_t CurrencyMultiplier = 3, CurrencyMultiplierLevelStart = 5,
                 CurrencyMultiplierLevelInterval = 3;
    FIELDS(Config, CurrencyFromLevelCompleteMin, CurrencyFromLevelCompleteMax, CurrencyMultiplier,
           CurrencyMultiplierLevelStart, CurrencyMultiplierLevelInterval)
    const char* remote() const override {
        return "CurrencyFromLevelCompleteMin, CurrencyFromLevelCompleteMax";
    }
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<PrefabLevelCurrencyConfig> LevelCurrency{};
}

class LevelCurrencyFeature final : public Feature {
public:
    LevelCurrencyFeature();
};

// The coins of the level that stands won; 0 when none does.
std::int32_t levelEndCurrency();
// How reports name the level that has paid: its number among those of its kind, from 1.
std::string paidLevelNumber();
