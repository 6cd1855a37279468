/*
 * Decides when the ways to remove advertisements are on the screen and what a click on them does.
 * The base class refreshes its root when it is enabled and when the advertising state changes,
 * asking the derived class whether it is unlocked. The button adds a changing icon and picks
 * between a popup and a direct purchase; the banner adds a price and a delayed fade.
 */
#include "features/economy/no_ads/no_ads_buttons.h"

#include "components/game.h"
#include "features/economy/no_ads/no_ads_temp.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/services/oskeln_service.h"
#include "monetization/no_ads_period.h"
#include "ui/controls/price_text.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ads.h"

void NoAdsEntry::whenEnabled() {
    // The service may be absent; the entry then still refreshes once, below.
    if (const auto ads = OskelnService::Instance().AdService)
        ads->AdsDisabledChanged += {this, &NoAdsEntry::OnAdsDisabledChanged};
    refresh();
}

void NoAdsEntry::whenDisabled() {
    if (const auto ads = OskelnService::Instance().AdService)
        ads->AdsDisabledChanged -= {this, &NoAdsEntry::OnAdsDisabledChanged};
}

void NoAdsEntry::refresh() { Root->active(NoAdsService::hasAds() && isUnlocked()); }

void NoAdsButton::whenCreated() {
    NoAdsEntry::whenCreated();
    // Kept before the first refresh, which may replace it with a product's icon.
    defaultIcon_ = ButtonIcon->sprite();
    if (Configs::CoilvaneAds->NoAdsDirectlyToNative) Button->Stakes = Stake::Much;
}

void NoAdsButton::refresh() {
    // Null while no period runs, which brings the default icon back.
    const auto product = NoAdsPeriod::isRunning() ? NoAdsService::GetTemporaryNoAdsProduct() : nullptr;
    ButtonIcon->sprite(product ? product->IconSprite : defaultIcon_);
    NoAdsEntry::refresh();
}

void NoAdsButton::OnClick(UiButtonBase&) {
    if (!GameUIButton) return;
    if (Configs::CoilvaneAds->NoAdsDirectlyToNative) return buyNoAds("main_menu");
    CreateGamePopup(game(),
                    NoAdsService::GetTemporaryNoAdsProduct() ? "NoAdsTempPopup" : "NoAdsInformativePopup");
}

// Nobody buys by touching what he can't see yet.
void NoAdsBanner::whenEnabled() {
    NoAdsEntry::whenEnabled();
    // The base has already hidden the root of a locked banner, so it needs neither price nor fade.
    if (!isUnlocked()) return;
    showPrice(*Price, Configs::Coilvane->NoAdsProduct);
    CanvasGroup->alpha(0);
    CanvasGroup->catchesTouches(false);
    // Touches return when the fade starts after its delay, not when it ends.
    showing_ = Tween::fade(CanvasGroup, 1, 0.3f).delay(ShowDelay).whenStarted([this] {
        CanvasGroup->catchesTouches(true);
    });
}

void NoAdsBanner::whenDisabled() {
    NoAdsEntry::whenDisabled();
    // Otherwise a fade still waiting could make a disabled banner touchable.
    showing_.kill();
}

bool NoAdsBanner::isUnlocked() const {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    // The level counted is the one being played: an unlock level of 5 is met once 4 are completed.
    return config.NoAdsBannerEnabled && LevelService::CompletedLevels() + 1 >= config.NoAdsBannerUnlockLevel;
}

void NoAdsBanner::OnClick(UiButtonBase&) {
    game().CreateEntity().AddRequestStorePurchase(Configs::Coilvane->NoAdsProduct);
}
