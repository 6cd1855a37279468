/*
 * Fills the store page with a cell for each visible boost that isn't active yet, and takes a cell
 * away once its boost becomes active. A cell sets a purchase request on the boost's entity and
 * then waits: the entity's active event shrinks and destroys the cell, whose callback lets the
 * page count down to its empty notice.
 */
#include "taptobuild/boosts/boosts_page.h"

#include "framework/helpers/assets.h"
#include "taptobuild/boosts/level_boosts.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/overlay_effects.h"

namespace TapToBuild {

void StoreBoostCellView::Setup(const TemporaryUpgradeConfig& config, TapToBuildEntity& boost,
                               Delegate<> whenGone) {
    boost_ = boost;
    whenGone_ = std::move(whenGone);
    object().name(config.SaveKey);
    Icon->sprite(Assets::Load<Sprite>(config.GetIconPath()));
    CurrencyIcon->sprite(GetCurrencyConfig(config.Currency).Icon);
    PriceLabel->Text(ToAA(config.GetCost(), 1));
    DescriptionLabel->Text(describe(config));
    BuyButton->AddClickListener({this, &StoreBoostCellView::OnBuy});
    // These three listeners are undone in whenDestroyed; one added here must be removed there.
    boost.AddActiveListener(*this);
    boost.AddAffordableListener(*this);
    boost.AddAffordableRemovedListener(*this);
    RefreshCell();
}

void StoreBoostCellView::OnBuy(UiButtonBase&) {
    // The check precedes the effect as well as the request, so a late click doesn't celebrate a
    // purchase that can't happen.
    if (!boost_ || !boost_->isAffordable()) return;
    requestUiEffect(UiEffectType::BoostActive);
    boost_->isRequestStoreBoostPurchase(true);
}

void StoreBoostCellView::OnActive(TapToBuildEntity&) {
    Tween::scale(*this, 0, 0.2f).whenCompleted([this] {
        object().destroy();
        whenGone_();
    });
}

void StoreBoostCellView::whenDestroyed() {
    // If the entity is gone, there is nothing left to unsubscribe from.
    if (!boost_) return;
    boost_->RemoveActiveListener(*this);
    boost_->RemoveAffordableListener(*this);
    boost_->RemoveAffordableRemovedListener(*this);
}

bool StoreBoostsPageView::IsValid() const {
    // Only a loaded board without boosts makes the page invalid. With no board the page counts as
    // valid, and Setup leaves the empty notice on.
    return !mode().hasLoadedBoard() || !loadedBoard().Boosts.empty();
}

void StoreBoostsPageView::Setup() {
    NoCells->active(true);
    if (!mode().hasLoadedBoard()) return;
    for (const auto& config : loadedBoard().Boosts) {
        TapToBuildEntity* boost = config ? GetEntityWithTemporaryUpgrade(mode(), config->SaveKey) : nullptr;
        if (!boost || boost->isActive() || !config->IsVisible()) continue;
        addCell(CellTemplate).Setup(*config, *boost, {this, &StoreBoostsPageView::OnCellGone});
        ++cellCount_;
    }
    NoCells->active(cellCount_ == 0);
}

bool BoostUpgradeAvailableView::counts(const TapToBuildEntity& goods) const {
    // Narrows the base class's test to goods that are temporary upgrades.
    return goods.hasTemporaryUpgrade() && AnyUpgradeAvailableView::counts(goods);
}

}  // namespace TapToBuild
