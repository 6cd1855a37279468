/*
 * Works out what a player gets back when going on with a lost level, and takes the payment for it.
 * Amounts and prices come from the level lives settings, and the price also depends on the revives
 * already used. The giving itself is left to the caller's callback, which runs after a watched
 * video or a successful payment. Coins spent are also recorded as a PaidContinuation.
 */
#include "features/flow/limits/lives_recovery.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/economy/coins/currency.h"
#include "features/economy/store/store.h"
#include "features/flow/limits/paid_continuation.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/level_lives_settings.h"
#include "framework/helpers/sequences.h"
#include "ui/screens/game_ads.h"

// With 3 lives at the start and 5 in the settings the answer is 3; without a starting count the 5
// stands.
static std::int32_t atMostAllLives(std::int32_t lives) {
    return game().hasCurrentLevelLivesCount() ? std::min(lives, game().currentLevelLivesCount().Value)
                                              : lives;
}

std::int32_t LevelService::GetLivesToRecoverWithRv() {
    return atMostAllLives(Configs::LevelLives->RecoverLives);
}

std::int32_t LevelService::GetLivesToRecoverWithCoins() {
    return atMostAllLives(Configs::LevelLives->RecoverLivesForCoinsAmount);
}

std::int32_t LevelService::GetSecondsToRecoverWithRv() {
    return Configs::LevelLives->RecoverSecondsForRvAmount;
}

std::int32_t LevelService::GetSecondsToRecoverWithCoins() {
    return Configs::LevelLives->RecoverSecondsForCoinsAmount;
}

std::int32_t LevelService::GetLivesRecoveryCoinCost() {
    const std::int32_t times = game().hasRevivesUsed() ? game().revivesUsed().Value : 0;
    // The number of revives used is the index: none takes the first price, one the second.
    const std::int32_t* price = GetAtIndexClamped(Configs::LevelLives->RecoveryCoinsCostPerRevive, times);
    if (!price) throw std::logic_error("RecoveryCoinsCostPerRevive names no price");
    return *price;
}

void LevelService::RecoverLivesWithRv(std::function<void()> onSuccess, const AdCallParameters& parameters) {
    GameAdService::ShowRewardedVideo(parameters, [onSuccess = std::move(onSuccess)](bool isRewarded) {
        if (isRewarded && onSuccess) onSuccess();
    });
}

bool LevelService::RecoverLivesWithCoins(const std::function<void()>& onSuccess, const std::string& location,
                                         const std::string& subLocation) {
    const std::int32_t price = GetLivesRecoveryCoinCost();
    // A failed payment runs no callback and leaves no record.
    if (!CurrencyService::TryTakeGoldCurrency(price)) {
        OpenStore();
        return false;
    }
    if (onSuccess) onSuccess();
    // Moves and Seconds stay 0, so Initialize pays these coins back and puts nothing on the
    // waiting list.
    PaidContinuation paid;
    paid.Level = CurrentLevelID();
    paid.Coins = price;
    paid.store();
    reportCurrencySpent(location, subLocation, price);
    return true;
}
