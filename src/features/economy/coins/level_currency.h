// What a won level pays.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "framework/config/configs.h"

struct PrefabLevelCurrencyConfig : Config {
    std::int32_t CurrencyFromLevelCompleteMin = 20, CurrencyFromLevelCompleteMax = 30;
    // The bonus for a video: so many times the coins, from this level on and then every so many.
    std::int32_t CurrencyMultiplier = 3, CurrencyMultiplierLevelStart = 5,
                 CurrencyMultiplierLevelInterval = 3;
    FIELDS(Config, CurrencyFromLevelCompleteMin, CurrencyFromLevelCompleteMax, CurrencyMultiplier,
           CurrencyMultiplierLevelStart, CurrencyMultiplierLevelInterval)
    const char* remote() const override {
        return "CurrencyFromLevelCompleteMin, CurrencyFromLevelCompleteMax";
    }
};

// Drawn by the number of levels won so far: the same level always pays the same.
class LevelCompleteCurrencySystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit LevelCompleteCurrencySystem(Contexts& contexts);

protected:
    void Trigger() override;

private:
    GameContext& game_;
};

class LevelCurrencyFeature final : public Feature {
public:
    explicit LevelCurrencyFeature(Contexts& contexts) { Add<LevelCompleteCurrencySystem>(contexts); }
};

// The coins of the level that stands won; 0 when none does.
std::int32_t levelEndCurrency();
// How reports name the level that has paid: its number among those of its kind, from 1.
std::string paidLevelNumber();
