// The four balances of the building game, and the only ways to earn and spend them.
//
//     ReceiveCurrency(TapToBuildCurrencyType::HardCurrency, "shop", "", 5);
//     AnimateHardCurrency(5, screenCenter());
//
// Every change is stored at once, so that it reaches the disk together with what it paid for. A counter shows
// a gain when its animation arrives; one of amount 0 only refreshes it. Where the mode shares the snake
// game's coins, the soft currency is the wallet's balance.
#pragma once

#include "components/types.h"
#include "engine/canvas/pointer.h"
#include "taptobuild/shell/kinds.h"

namespace TapToBuild {

inline constexpr TapToBuildCurrencyType AllCurrencies[] = {
    TapToBuildCurrencyType::SoftCurrency, TapToBuildCurrencyType::HardCurrency,
    TapToBuildCurrencyType::Stamina, TapToBuildCurrencyType::Ticket};
inline constexpr std::string_view SharedCoinsId = "GC";

bool isInWallet(TapToBuildCurrencyType type);  // the coins, where they are shared
BigInteger GetCurrency(TapToBuildCurrencyType type);
bool CanAfford(TapToBuildCurrencyType type, const BigInteger& amount);
const CurrencyConfig& GetCurrencyConfig(TapToBuildCurrencyType type);
Stake stakeOf(TapToBuildCurrencyType price);  // for the button that asks for it

// Unreported, and never the shared wallet.
void SetCurrency(TapToBuildCurrencyType type, const BigInteger& amount);
void ReceiveCurrency(TapToBuildCurrencyType type, const std::string& source, const std::string& details,
                     const BigInteger& amount);
// Whether or not it can be afforded; tryPay (store/paying.h) asks first.
void SpendCurrency(TapToBuildCurrencyType type, const std::string& source, const std::string& details,
                   const BigInteger& amount, bool sound);

// The source is a pixel of the screen.
void AnimateCurrency(TapToBuildCurrencyType type, const BigInteger& amount, Vector3 source = {});
inline void AnimateSoftCurrency(const BigInteger& amount, Vector3 source = {}) {
    AnimateCurrency(TapToBuildCurrencyType::SoftCurrency, amount, source);
}
inline void AnimateHardCurrency(const BigInteger& amount, Vector3 source = {}) {
    AnimateCurrency(TapToBuildCurrencyType::HardCurrency, amount, source);
}
// What a popup has paid as it closes flies from its place once the counters are back.
void flyAfterPopup(TapToBuildCurrencyType type, const BigInteger& amount);
Vector3 screenCenter();

}  // namespace TapToBuild
