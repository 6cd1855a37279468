// Coins, from wherever they are earned to the purse.
//
//     CollectCurrencyAt(25, button.object().position().xy());
//
// The purse has them in the next pass of the rules. Those with a place of origin also fly from there to the
// coin counter that is on the screen.
#pragma once

#include <optional>
#include <string>

#include "components/game.h"
#include "engine/core/curve.h"
#include "framework/config/config_catalog.h"

struct PrefabCurrencyConfig : Config {
    float FlyingMoneyCurveDistance = 0.35f;  // how far a flight bows, as a part of its length
    float FlyingMoneyDuration = 1.3f;        // seconds, until the last coin has arrived
    float FlyingMoneyDelay = 0.45f;          // the latest start of a coin, as a part of its flight
    std::int32_t FlyingMoneyMaxParticles = 24;
    // How many fly for so many coins.
    Curve FlyingMoneyParticlesCurve = Curve::through({{0, 0}, {5, 5}, {25, 12}, {100, 18}, {500, 24}});
    FIELDS(Config, FlyingMoneyCurveDistance, FlyingMoneyDuration, FlyingMoneyDelay, FlyingMoneyMaxParticles,
           FlyingMoneyParticlesCurve)
};

namespace Configs {
inline constexpr ConfigOf<PrefabCurrencyConfig> Currency{};
}

struct CurrencyService {
    static constexpr const char* GoldCurrencyId = "GC";
    static std::int32_t GetGoldCurrencyBalance();
    static bool TryTakeGoldCurrency(std::int32_t quantity);  // false, and nothing taken, when they are short
    static void AddGoldCurrency(std::int32_t quantity);
    static std::int32_t GetParticlesCountForReward(std::int32_t amount, const Curve* customCurve = nullptr);
};

GameEntity& CollectCurrency(std::int32_t amount);
// From a point on the screen, in pixels; what stands on a canvas has its position there.
GameEntity& CollectCurrencyAt(std::int32_t amount, Vector2 screenPoint);
GameEntity& collectCurrencyFromWorld(std::int32_t amount, Vector3 position,
                                     std::shared_ptr<Curve> customCurve = {});

// Where they came from or what they were spent on: "level_end", "main", and what it was in detail. The
// balance is the purse's as it stands, unless one is named: coins that were just collected are not in it yet.
void reportCurrencyReceived(const std::string& location, const std::string& subLocation, std::int32_t amount,
                            const std::string& details = {}, const std::string& currencyType = "SoftCurrency",
                            std::optional<std::int32_t> balance = {});
void reportCurrencySpent(const std::string& location, const std::string& subLocation, std::int32_t amount,
                         const std::string& details = {}, const std::string& currencyType = "SoftCurrency",
                         std::optional<std::int32_t> balance = {});

// The purse's balance once it has these and those that are already under way.
std::int32_t balanceWith(std::int32_t coins);
// Collects coins, and reports them with the balance that they make. Without a point they don't fly.
void payAndReport(std::int32_t coins, std::optional<Vector2> screenPoint, const std::string& location,
                  const std::string& subLocation, const std::string& details);
