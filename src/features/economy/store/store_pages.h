// The pages of the store and what stands on them. There is one so far: no ads and the coin packs.
#pragma once

#include "engine/scene/template.h"
#include "features/economy/store/coin_pack.h"
#include "ui/controls/swipeable_screens.h"
#include "ui/controls/ui_button.h"

// One product: its price, on the button that buys it.
class StorePageBaseCellView : public Behaviour {
public:
    Ref<UiLabel> Price;
    Ref<UiButtonBase> Button;

    virtual void Setup(std::shared_ptr<ScriptableIapItem> product);
    virtual void RefreshCell() {}

    FIELDS(Behaviour, Price, Button)
};

class StoreScOfferCellView final : public StorePageBaseCellView {
public:
    Ref<UiLabel> Amount;
    void Setup(std::shared_ptr<ScriptableIapItem> pack) override;
    FIELDS(StorePageBaseCellView, Amount)
};

// Goes when it has been bought.
class StoreNoAdsOfferCellView final : public StorePageBaseCellView {
public:
    void Setup(std::shared_ptr<ScriptableIapItem> product) override;
    FIELDS(StorePageBaseCellView)

protected:
    void whenDestroyed() override;

private:
    void OnAdsDisabledChanged(bool) { object().destroy(); }
};

class StorePageBaseView : public BaseSwipableScreen {
public:
    Ref<SceneObject> CellParent;

    // Without tabs it takes their room.
    virtual void Setup(bool hasTabs);
    virtual bool IsValid() const { return true; }
    void OnForeground() override;

    FIELDS(BaseSwipableScreen, CellParent)
};

class StoreOfferPageView final : public StorePageBaseView {
public:
    TemplateOf<StoreNoAdsOfferCellView> NoAdsCell;
    std::vector<TemplateOf<StoreScOfferCellView>> IapCellTemplates;  // one for each pack, the smallest first
    Ref<SceneObject> Packs;

    void Setup(bool hasTabs) override;

    FIELDS(StorePageBaseView, NoAdsCell, IapCellTemplates, Packs)
};

class StorePageToggleView final : public BaseSwipableScreenToggle {
public:
    std::vector<Ref<UiImage>> IconImages;
    Ref<UiLabel> NameLabel;

    void show(const std::string& name, const std::shared_ptr<Sprite>& icon);

    FIELDS(BaseSwipableScreenToggle, IconImages, NameLabel)
};
