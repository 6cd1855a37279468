#include "taptobuild/currency/currencies.h"

#include "components/tap_to_build.h"
#include "framework/helpers/scene_helpers.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/wallet.h"
#include "taptobuild/shell/amounts.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

static bool isInWallet(TapToBuildContext& game, TapToBuildCurrencyType type) {
    return type == TapToBuildCurrencyType::SoftCurrency && game.isTapToBuildUsingOskCurrency();
}

BigInteger GetCurrency(TapToBuildContext& game, TapToBuildCurrencyType type) {
    if (isInWallet(game, type)) return Wallet::Instance().GetBalance(SharedCoinsId);
    const TapToBuildEntity* balance = GetEntityWithCurrency(game, type);
    return balance ? balance->currency().Value : 0;
}

bool CanAfford(TapToBuildContext& game, TapToBuildCurrencyType type, const BigInteger& amount) {
    return GetCurrency(game, type) >= amount;
}

const CurrencyConfig& GetCurrencyConfig(TapToBuildContext& game, TapToBuildCurrencyType type) {
    const TapToBuildEntity* holder = GetEntityWithTapToBuildCurrencyConfig(game, type);
    if (!holder) throw std::logic_error("The currencies aren't loaded");
    return *holder->tapToBuildCurrencyConfig().Value;
}

// Shared coins too, so that the player keeps them if the mode stops sharing.
static void store(TapToBuildContext& game, TapToBuildCurrencyType type) {
    PlayerPrefs::SetString(GetCurrencyConfig(game, type).Key, GetCurrency(game, type).text());
}

void SetCurrency(TapToBuildContext& game, TapToBuildCurrencyType type, const BigInteger& amount) {
    TapToBuildEntity* balance = GetEntityWithCurrency(game, type);
    (balance ? *balance : game.CreateEntity()).ReplaceCurrency(type, amount);
    store(game, type);
}

void ReceiveCurrency(TapToBuildContext& game, TapToBuildCurrencyType type, const std::string& source,
                     const std::string& details, const BigInteger& amount) {
    if (isInWallet(game, type)) {
        Wallet::Instance().AddCurrency(SharedCoinsId, AsInt(amount));
        store(game, type);
    } else {
        SetCurrency(game, type, GetCurrency(game, type) + amount);
    }
    TrackCurrencyReceived(type, source, details, amount, GetCurrency(game, type));
}

void SpendCurrency(TapToBuildContext& game, TapToBuildCurrencyType type, const std::string& source,
                   const std::string& details, const BigInteger& amount, bool sound) {
    if (isInWallet(game, type)) {
        Wallet::Instance().TryTakeCurrency(SharedCoinsId, AsInt(amount));
        store(game, type);
    } else {
        SetCurrency(game, type, GetCurrency(game, type) - amount);
    }
    if (sound) playSound(GetCurrencyConfig(game, type).SpendAudio);
    TrackCurrencySpent(type, source, details, amount, GetCurrency(game, type));
}

void AnimateCurrency(TapToBuildContext& game, TapToBuildCurrencyType type, const BigInteger& amount,
                     Vector3 source) {
    TapToBuildEntity& animation = game.CreateEntity();
    animation.AddCurrencyAnimation(type, amount, source, amount != 0);
    animation.isDestroyed(true);
}

Vector3 screenCenter() { return ScreenSize() / 2; }

}  // namespace TapToBuild
