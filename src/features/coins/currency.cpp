/*
 * Turns coins that are earned into request entities and reports coins that come or go.
 * CollectCurrency makes an entity with the amount and the collected flag, and the other two
 * collecting functions add a place of origin to that same entity. CollectCurrencySystem later pays
 * the request into the wallet and starts the flight. The origin is added after the flag, so it
 * must be there before that system runs, which holds as long as nothing runs a pass in between.
 */
#include "features/coins/currency.h"

#include "framework/wallet.h"
#include "monetization/tracking.h"

std::int32_t CurrencyService::GetGoldCurrencyBalance() {
    return Wallet::Instance().GetBalance(GoldCurrencyId);
}

// A curve passed in wins over the configured one, and with neither it is half the amount. The
// result is rounded up before it is capped: 5 coins give 2.5 and so 3, while 100 give 50 and so
// the default limit of 16.
std::int32_t CurrencyService::GetParticlesCountForReward(std::int32_t amount, const Curve* customCurve) {
    const PrefabCurrencyConfig& config = *Configs::Currency;
    const Curve* curve = customCurve ? customCurve : config.FlyingMoneyParticlesCurve.get();
    const float count = curve ? (*curve)(float(amount)) : float(amount) / 2;
    return std::min(std::int32_t(std::ceil(count)), config.FlyingMoneyMaxParticles);
}

GameEntity& CollectCurrency(GameContext& game, std::int32_t amount) {
    GameEntity& request = game.CreateEntity();
    request.AddCurrencyAmount(CurrencyService::GoldCurrencyId, amount);
    request.isCurrencyCollected(true);
    return request;
}

GameEntity& CollectCurrencyAt(GameContext& game, std::int32_t amount, Vector2 screenPoint) {
    GameEntity& request = CollectCurrency(game, amount);
    request.AddCurrencySourceScreen(screenPoint);
    return request;
}

GameEntity& CollectCurrencyFromWorld(GameContext& game, std::int32_t amount, Vector3 position,
                                     std::shared_ptr<Curve> customCurve) {
    GameEntity& request = CollectCurrency(game, amount);
    request.AddCurrencySourceWorld(position);
    // Without a curve the component is left out, and the collecting system then passes null, which
    // leads back to the configured curve.
    if (customCurve) request.AddFlyingParticleCustomCurve(std::move(customCurve));
    return request;
}

static void report(const char* event, const std::string& location, const std::string& subLocation,
                   std::int32_t amount, const std::string& details, const std::string& currencyType) {
    // The balance is read at this moment, so coins whose request has not been carried out yet are
    // not in it.
    track(event, 1,
          {{"location", location},
           {"sublocation", subLocation},
           {"amount", amount},
           {"balance", CurrencyService::GetGoldCurrencyBalance()},
           {"details", details},
           {"currency_type", currencyType}});
}

void reportCurrencyReceived(const std::string& location, const std::string& subLocation, std::int32_t amount,
                            const std::string& details, const std::string& currencyType) {
    report("currency_receive", location, subLocation, amount, details, currencyType);
}
void reportCurrencySpent(const std::string& location, const std::string& subLocation, std::int32_t amount,
                         const std::string& details, const std::string& currencyType) {
    report("currency_spend", location, subLocation, amount, details, currencyType);
}
