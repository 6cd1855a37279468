/*
 * Reads and changes balances in one way for callers, whether they sit in the mode's entities or,
 * for shared coins, in the wallet. ReceiveCurrency and SpendCurrency choose the place with
 * isInWallet, store the result in PlayerPrefs and then report it. Showing a change is a separate
 * step: AnimateCurrency makes an entity that the counters react to.
 */
#include "taptobuild/currency/currencies.h"

#include "components/tap_to_build.h"
#include "framework/helpers/scene_helpers.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/wallet.h"
#include "taptobuild/shell/ads.h"
#include "taptobuild/shell/amounts.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

bool isInWallet(TapToBuildCurrencyType type) {
    return type == TapToBuildCurrencyType::SoftCurrency && mode().isTapToBuildUsingOskCurrency();
}

// A type without a balance entity counts as 0.
BigInteger GetCurrency(TapToBuildCurrencyType type) {
    if (isInWallet(type)) return Wallet::Instance().GetBalance(SharedCoinsId);
    const TapToBuildEntity* balance = GetEntityWithCurrency(mode(), type);
    return balance ? balance->currency().Value : 0;
}

bool CanAfford(TapToBuildCurrencyType type, const BigInteger& amount) { return GetCurrency(type) >= amount; }

const CurrencyConfig& GetCurrencyConfig(TapToBuildCurrencyType type) {
    const TapToBuildEntity* holder = GetEntityWithTapToBuildCurrencyConfig(mode(), type);
    // Storing needs the config's key, so SetCurrency throws here too if it is called before the
    // configs are loaded.
    if (!holder) throw std::logic_error("The currencies aren't loaded");
    return *holder->tapToBuildCurrencyConfig().Value;
}

// Shared coins too, so that the player keeps them if the mode stops sharing.
static void store(TapToBuildCurrencyType type) {
    PlayerPrefs::SetString(GetCurrencyConfig(type).Key, GetCurrency(type).text());
}

void SetCurrency(TapToBuildCurrencyType type, const BigInteger& amount) {
    // An existing entity is reused, so a type doesn't end up with two balances.
    TapToBuildEntity* balance = GetEntityWithCurrency(mode(), type);
    (balance ? *balance : mode().CreateEntity()).ReplaceCurrency(type, amount);
    // Has to follow the change, because store reads the balance back. For shared coins it reads
    // the wallet, so the wallet's balance is written and not the amount.
    store(type);
}

void ReceiveCurrency(TapToBuildCurrencyType type, const std::string& source, const std::string& details,
                     const BigInteger& amount) {
    if (isInWallet(type)) {
        Wallet::Instance().AddCurrency(SharedCoinsId, AsInt(amount));
        store(type);
    } else {
        SetCurrency(type, GetCurrency(type) + amount);
    }
    // Reported after the change, so the last argument is the new balance: 5 received on top of 10
    // is reported as 5 and 15.
    TrackCurrencyReceived(type, source, details, amount, GetCurrency(type));
}

static bool isBoughtForMoney(TapToBuildCurrencyType type) {
    return type == TapToBuildCurrencyType::HardCurrency || type == TapToBuildCurrencyType::Ticket;
}

Stake stakeOf(TapToBuildCurrencyType price) { return isBoughtForMoney(price) ? Stake::Much : Stake::Coins; }

void SpendCurrency(TapToBuildCurrencyType type, const std::string& source, const std::string& details,
                   const BigInteger& amount, bool sound) {
    if (isInWallet(type)) {
        Wallet::Instance().TryTakeCurrency(SharedCoinsId, AsInt(amount));
        store(type);
    } else {
        SetCurrency(type, GetCurrency(type) - amount);
    }
    if (isBoughtForMoney(type)) TapToBuildAdService::sparePlayer();
    if (sound) playSound(GetCurrencyConfig(type).SpendAudio);
    TrackCurrencySpent(type, source, details, amount, GetCurrency(type));
}

void AnimateCurrency(TapToBuildCurrencyType type, const BigInteger& amount, Vector3 source) {
    TapToBuildEntity& animation = mode().CreateEntity();
    // The last argument is false for an amount of 0; the counters then go straight to the balance,
    // without sound or icons.
    animation.AddCurrencyAnimation(type, amount, source, amount != 0);
    // The entity is just a message about one gain, so it is marked for removal as soon as it is
    // filled.
    animation.isDestroyed(true);
}

void flyAfterPopup(TapToBuildCurrencyType type, const BigInteger& amount) {
    constexpr float SecondsUntilCountersShow = 0.1f;
    // The call runs after this function has returned, so the lambda holds copies. The screen's
    // centre is worked out at that later moment.
    whileOpen().after(SecondsUntilCountersShow, [=] { AnimateCurrency(type, amount, screenCenter()); });
}

Vector3 screenCenter() { return screenSize() / 2; }

}  // namespace TapToBuild
