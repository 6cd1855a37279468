/*
 * Holds the ways in which gold reaches and leaves the purse, and the reports about it.
 * CurrencyService works on the wallet directly. The collect functions instead put a request entity
 * into the game and enter the amount with OwedCoins, for the wallet's balance doesn't show it yet.
 * balanceWith adds such coins to the balance, and payAndReport uses it to report what the player
 * will have once all have arrived.
 */
#include "features/economy/coins/currency.h"

#include "features/economy/coins/owed_coins.h"
#include "framework/helpers/numbers.h"
#include "framework/reports/tracking.h"
#include "framework/saving/wallet.h"

std::int32_t CurrencyService::GetGoldCurrencyBalance() {
    return Wallet::Instance().GetBalance(GoldCurrencyId);
}

bool CurrencyService::TryTakeGoldCurrency(std::int32_t quantity) {
    // To the wallet a lack of coins is an error; to a player who asks for something it is an answer.
    return GetGoldCurrencyBalance() >= quantity &&
           Wallet::Instance().TryTakeCurrency(GoldCurrencyId, quantity);
}

void CurrencyService::AddGoldCurrency(std::int32_t quantity) {
    Wallet::Instance().AddCurrency(GoldCurrencyId, quantity);
}

std::int32_t CurrencyService::GetParticlesCountForReward(std::int32_t amount, const Curve* customCurve) {
    const PrefabCurrencyConfig& config = *Configs::Currency;
    const Curve& curve = customCurve ? *customCurve : config.FlyingMoneyParticlesCurve;
    // Rounded up, then capped: a curve value of 7.2 gives 8, or 5 where the maximum is 5.
    return std::int32_t(std::min(std::ceil(curve(float(amount))), float(config.FlyingMoneyMaxParticles)));
}

GameEntity& CollectCurrency(std::int32_t amount) {
    GameEntity& request = game().CreateEntity();
    request.AddCurrencyAmount(CurrencyService::GoldCurrencyId, amount);
    request.isCurrencyCollected(true);
    // The other two collect functions come through here, so their coins are entered as well.
    // balanceWith would fall short by a request that isn't.
    OwedCoins::setOut(amount);
    return request;
}

GameEntity& CollectCurrencyAt(std::int32_t amount, Vector2 screenPoint) {
    GameEntity& request = CollectCurrency(amount);
    request.AddCurrencySourceScreen(screenPoint);
    return request;
}

GameEntity& collectCurrencyFromWorld(std::int32_t amount, Vector3 position,
                                     std::shared_ptr<Curve> customCurve) {
    GameEntity& request = CollectCurrency(amount);
    request.AddCurrencySourceWorld(position);
    // No curve, no component: whoever reads the request has to ask whether it is there.
    if (customCurve) request.AddFlyingParticleCustomCurve(std::move(customCurve));
    return request;
}

static void report(const char* event, const std::string& location, const std::string& subLocation,
                   std::int32_t amount, const std::string& details, const std::string& currencyType,
                   std::optional<std::int32_t> balance) {
    // An empty balance stands for the wallet's at this moment, without the coins still under way.
    // A given 0 counts as a balance and is reported as 0.
    track(event, 1,
          {{"location", location},
           {"sublocation", subLocation},
           {"amount", amount},
           {"balance", balance ? *balance : CurrencyService::GetGoldCurrencyBalance()},
           {"details", details},
           {"currency_type", currencyType}});
}

void reportCurrencyReceived(const std::string& location, const std::string& subLocation, std::int32_t amount,
                            const std::string& details, const std::string& currencyType,
                            std::optional<std::int32_t> balance) {
    logDebug("Tracking", format("TrackCurrencyReceived Location: {0}, SubLocation: {1}, Amount: {2}",
                                location, subLocation, amount));
    report("currency_receive", location, subLocation, amount, details, currencyType, balance);
}

void reportCurrencySpent(const std::string& location, const std::string& subLocation, std::int32_t amount,
                         const std::string& details, const std::string& currencyType,
                         std::optional<std::int32_t> balance) {
    logDebug("Tracking", format("TrackCurrencySpend Location: {0}, SubLocation: {1}, amount: {2}", location,
                                subLocation, amount));
    report("currency_spend", location, subLocation, amount, details, currencyType, balance);
}

std::int32_t balanceWith(std::int32_t coins) {
    // Summed in 64 bits, so that large amounts can't overflow before they are brought back into
    // the range of 32. With 100 in the wallet, 30 under way and 20 new, it gives 150.
    return saturated(std::int64_t(CurrencyService::GetGoldCurrencyBalance()) + OwedCoins::underWay() + coins);
}

void payAndReport(std::int32_t coins, std::optional<Vector2> screenPoint, const std::string& location,
                  const std::string& subLocation, const std::string& details) {
    // Reported before the request is made: CollectCurrency enters the coins as under way, and
    // balanceWith would then count them twice, 170 instead of 150 with the numbers given there.
    reportCurrencyReceived(location, subLocation, coins, details, "SoftCurrency", balanceWith(coins));
    GameEntity& request = CollectCurrency(coins);
    if (screenPoint) request.AddCurrencySourceScreen(*screenPoint);
}
