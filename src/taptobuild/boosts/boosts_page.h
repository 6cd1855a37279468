// The store's page of the loaded board's boosts. One that is bought leaves it.
#pragma once

#include "taptobuild/shell/links.h"
#include "taptobuild/store/store_pages.h"
#include "taptobuild/upgrades/upgrade_views.h"

namespace TapToBuild {

// Follows one boost from offer to purchase. Its button mirrors the affordable flag through the
// listeners, and the active event ends the cell.
class StoreBoostCellView final : public StorePageBaseCellView,
                                 public IActiveListener,
                                 public IAffordableListener,
                                 public IAffordableRemovedListener {
public:
    Ref<UiImage> Icon, CurrencyIcon;
    Ref<UiButtonBase> BuyButton;
    Ref<UiLabel> PriceLabel, DescriptionLabel;
    FIELDS(StorePageBaseCellView, Icon, CurrencyIcon, BuyButton, PriceLabel, DescriptionLabel)

    void Setup(const TemporaryUpgradeConfig& config, TapToBuildEntity& boost, Delegate<> whenGone);
    // An empty handle disables the button, so this can be called at any time, even before Setup.
    void RefreshCell() override { BuyButton->IsEnabled(boost_ && boost_->isAffordable()); }
    void OnActive(TapToBuildEntity&) override;
    void OnAffordable(TapToBuildEntity&) override { RefreshCell(); }
    void OnAffordableRemoved(TapToBuildEntity&) override { RefreshCell(); }

protected:
    void whenDestroyed() override;

private:
    void OnBuy(UiButtonBase&);

    // A handle and not a plain reference, so the cell can test whether the entity still exists
    // before using it.
    EntityHandle boost_;
    Delegate<> whenGone_;
};

class StoreBoostsPageView final : public StorePageBaseView {
public:
    TemplateOf<StoreBoostCellView> CellTemplate;
    Ref<SceneObject> NoCells;
    FIELDS(StorePageBaseView, CellTemplate, NoCells)

    bool IsValid() const override;
    void Setup() override;

private:
    // Decrements first and compares afterwards: going from 3 cells to 2 keeps the notice hidden,
    // going from 1 to 0 shows it.
    void OnCellGone() { NoCells->active(--cellCount_ == 0); }

    // Counts the cells that Setup really added, not the board's boosts, since some of those are
    // skipped.
    int cellCount_ = 0;
};

// Shows while the player has the coins for a boost.
class BoostUpgradeAvailableView final : public AnyUpgradeAvailableView {
public:
    FIELDS(AnyUpgradeAvailableView)

protected:
    bool counts(const TapToBuildEntity& goods) const override;
};

}  // namespace TapToBuild
