// Coins, from wherever they are earned to the purse.
//
//     CollectCurrencyAt(contexts.game, 25, button.object().position());
//
// The purse has them in the next pass of the rules. Those with a place of origin also fly from there to the
// coin counter that is on the screen.
#pragma once

#include <string>

#include "components/game.h"
#include "engine/curve.h"
#include "framework/configs.h"

struct PrefabCurrencyConfig : Config {
    float FlyingMoneyCurveDistance = 0.35f;  // how far a flight bows, as a part of its length
    float FlyingMoneyDuration = 1.1f,
          FlyingMoneyDelay = 0.4f;  // seconds: a flight; at most, until one starts
    std::int32_t FlyingMoneyMaxParticles = 16;
    std::shared_ptr<Curve>
        FlyingMoneyParticlesCurve;  // how many fly for so many coins; none: one for each two
    FIELDS(Config, FlyingMoneyCurveDistance, FlyingMoneyDuration, FlyingMoneyDelay, FlyingMoneyMaxParticles,
           FlyingMoneyParticlesCurve)
};

struct CurrencyService {
    static constexpr const char* GoldCurrencyId = "GC";
    static std::int32_t GetGoldCurrencyBalance();
    static std::int32_t GetParticlesCountForReward(std::int32_t amount, const Curve* customCurve = nullptr);
};

GameEntity& CollectCurrency(GameContext& game, std::int32_t amount);
// From a point on the screen, in pixels; what stands on a canvas has its position there.
GameEntity& CollectCurrencyAt(GameContext& game, std::int32_t amount, Vector2 screenPoint);
GameEntity& CollectCurrencyFromWorld(GameContext& game, std::int32_t amount, Vector3 position,
                                     std::shared_ptr<Curve> customCurve = {});

// Where they came from or what they were spent on: "level_end", "main", and what it was in detail.
void reportCurrencyReceived(const std::string& location, const std::string& subLocation, std::int32_t amount,
                            const std::string& details = {},
                            const std::string& currencyType = "SoftCurrency");
void reportCurrencySpent(const std::string& location, const std::string& subLocation, std::int32_t amount,
                         const std::string& details = {}, const std::string& currencyType = "SoftCurrency");
