/*
 * Keeps two stored sums, coins promised and coins under way, so that they outlast the run.
 * Promising replaces its sum while setting out adds to the other, and at the next start both are
 * paid and reported.
 */
#include "features/economy/coins/owed_coins.h"

#include "engine/base/preferences.h"
#include "features/economy/coins/currency.h"
#include "framework/helpers/numbers.h"

static constexpr const char *PromisedKey = "Game.CurrencyOwed.Promised",
                            *UnderWayKey = "Game.CurrencyOwed.UnderWay";

// A sum of zero or less removes the key, which is how settling and arriving clear it.
static void store(const char* key, std::int64_t coins) {
    if (coins > 0)
        Preferences::setInt(key, saturated(coins));
    else
        Preferences::remove(key);
}

void OwedCoins::promise(std::int32_t coins) { store(PromisedKey, coins); }

std::int32_t OwedCoins::underWay() { return Preferences::getInt(UnderWayKey); }
// Added in 64 bits, since two large sums could overflow 32.
void OwedCoins::setOut(std::int32_t coins) { store(UnderWayKey, std::int64_t(underWay()) + coins); }

// Neither has been reported yet. Under way for longer than a frame are only a golden snake's coins, while its
// popup asks.
void OwedCoins::payWhatIsLeft() {
    for (const auto& [key, location] :
         {std::pair(UnderWayKey, "golden_snake"), std::pair(PromisedKey, "level_end")}) {
        const std::int32_t coins = Preferences::getInt(key);
        // Removed before paying, so that coins already in the purse are not still recorded as
        // owed.
        Preferences::remove(key);
        if (coins <= 0) continue;
        CurrencyService::AddGoldCurrency(coins);
        reportCurrencyReceived(location, "", coins);
    }
}
