// The store's page of lasting upgrades, and the markers that tell when one can be bought.
#pragma once

#include "taptobuild/store/store_pages.h"
#include "taptobuild/ui/head_up.h"
#include "taptobuild/upgrades/upgrades_config.h"

namespace TapToBuild {

class StoreTierCellView final : public StorePageBaseCellView,
                                public IUpgradeLevelListener,
                                public IAffordableListener,
                                public IAffordableRemovedListener {
public:
    Ref<UiImage> Icon, CurrencyIcon;
    Ref<UiLabel> TitleLabel, DescriptionLabel, PriceLabel;
    Ref<UiButtonBase> BuyButton;
    Ref<SceneObject> MaxLevelNode;
    std::vector<Ref<UiImage>> Progress;  // one for each level that can be bought
    Color FillColor, EmptyColor;
    FIELDS(StorePageBaseCellView, Icon, CurrencyIcon, TitleLabel, DescriptionLabel, PriceLabel, BuyButton,
           MaxLevelNode, Progress, FillColor, EmptyColor)

    void Setup(const UpgradeData& data);
    void RefreshCell() override;
    void OnUpgradeLevel(TapToBuildEntity&, std::int32_t) override;
    void OnAffordable(TapToBuildEntity&) override { BuyButton->IsEnabled(true); }
    void OnAffordableRemoved(TapToBuildEntity&) override { BuyButton->IsEnabled(false); }

protected:
    void whenDestroyed() override;

private:
    TapToBuildEntity* upgrade() const;  // none once the mode has closed

    UpgradeData data_;
    Tween cheer_;
};

class StoreTiersPageView final : public StorePageBaseView {
public:
    TemplateOf<StoreTierCellView> CellTemplate;
    FIELDS(StorePageBaseView, CellTemplate)

    void Setup() override;
};

// Shows while an upgrade or a board's boost can be bought for soft currency.
class AnyUpgradeAvailableView : public ConditionalView {
public:
    FIELDS(ConditionalView)

protected:
    virtual bool counts(const TapToBuildEntity& goods) const;
    bool isShown() const final;
};

class TierUpgradeAvailableView : public AnyUpgradeAvailableView {
public:
    FIELDS(AnyUpgradeAvailableView)

protected:
    bool counts(const TapToBuildEntity& goods) const override;
};

// Asks the balance itself, so it is right in the very frame in which that changes.
class CityUpgradeAvailableView final : public TierUpgradeAvailableView {
public:
    FIELDS(TierUpgradeAvailableView)

protected:
    bool counts(const TapToBuildEntity& goods) const override;
};

}  // namespace TapToBuild
