/*
 * Opens the skin screen on a click and keeps a marker and the button's own visibility up to date.
 * Wallet and game listeners feed two separate refreshes: updateNotification for the marker,
 * updateVisibility for the object.
 */
#include "features/meta/wardrobe/skin_button.h"

#include "ecs/contexts.h"
#include "features/economy/coins/currency.h"
#include "features/meta/wardrobe/skin_screen.h"
#include "features/shared/levels/unlock_service.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_reports.h"
#include "features/shared/skins/skin_service.h"
#include "framework/saving/wallet.h"

void SkinButton::AddListeners(Contexts&, GameEntity& listener) {
    listener.AddAnyUnseenThemesListener(*this);
    listener.AddAnyUnseenThemesRemovedListener(*this);
    listener.AddAnyCurrentLevelListener(*this);
    listener.AddAnySagaCurrentLevelListener(*this);
    Wallet::Instance().OnBalanceChanged += {this, &SkinButton::OnBalanceChanged};
    Button->AddClickListener([](UiButtonBase&) {
        TrackSkinSelectorButton();
        SkinScreenView::open();
    });
}

// The wallet is a shared instance, so the subscription from AddListeners has to be taken back
// before this object goes.
void SkinButton::whenDestroyed() {
    Wallet::Instance().OnBalanceChanged -= {this, &SkinButton::OnBalanceChanged};
    ZunderListenerView::whenDestroyed();
}

void SkinButton::OnBalanceChanged(const std::string& id, std::int32_t balance) {
    if (id != CurrencyService::GoldCurrencyId) return;
    const auto isAffordable = [balance](const GameEntity& skin) {
        return skin.skinUnlockOrder().Value <= balance;
    };
    // Other currencies were passed over above; a skin that costs exactly the balance counts as
    // affordable.
    isAnySkinReadyToBuy_ = !SkinService::GetLockedSkins(SkinUnlockType::Buy, isAffordable).empty();
    updateNotification();
}

void SkinButton::updateVisibility() {
    // With a SkinUnlockLevel of 10 the button shows from an UnlockLevel of 9.
    object().active(game().hasCompletedLevels() &&
                    UnlockService::UnlockLevel() >= Configs::Skin->SkinUnlockLevel - 1);
}

void SkinButton::updateNotification() {
    Toggle(Animations, isAnySkinReadyToBuy_ || game().GetGroup(GameMatcher::UnseenThemes()).count() > 0);
}
