#include "features/economy/coins/owed_coins.h"

#include "engine/base/preferences.h"
#include "features/economy/coins/currency.h"
#include "framework/helpers/numbers.h"

static constexpr const char *PromisedKey = "Game.CurrencyOwed.Promised",
                            *UnderWayKey = "Game.CurrencyOwed.UnderWay";

static void store(const char* key, std::int64_t coins) {
    if (coins > 0)
        Preferences::setInt(key, saturated(coins));
    else
        Preferences::remove(key);
}

void OwedCoins::promise(std::int32_t coins) { store(PromisedKey, coins); }

void OwedCoins::setOut(std::int32_t coins) {
    store(UnderWayKey, std::int64_t(Preferences::getInt(UnderWayKey)) + coins);
}

void OwedCoins::payWhatIsLeft() {
    for (const char* key : {PromisedKey, UnderWayKey}) {
        const std::int32_t coins = Preferences::getInt(key);
        Preferences::remove(key);
        if (coins > 0) CurrencyService::AddGoldCurrency(coins);
    }
}
