// The store's page of experts: a free chest a day, and chests for hard currency.
#pragma once

#include "taptobuild/store/store_config.h"
#include "taptobuild/store/store_pages.h"
#include "taptobuild/ui/head_up.h"
#include "ui/controls/ui_label.h"

namespace TapToBuild {

class StoreExpertCellView final : public StorePageBaseCellView {
public:
    Ref<UiLabel> Price, Description, InfoPanelDescription;
    // Each is shown if the chest can drop that rarity by chance; describe hides them all first.
    Ref<UiLabel> CommonChanceDescription, RareChanceDescription, EpicChanceDescription;
    Ref<UiButtonBase> Button, InfoButton, CloseButton;
    // Opens and closes together with CloseButton, while InfoButton takes the opposite state.
    Ref<SceneObject> InfoPanel;
    FIELDS(StorePageBaseCellView, Price, Description, InfoPanelDescription, CommonChanceDescription,
           RareChanceDescription, EpicChanceDescription, Button, InfoButton, CloseButton, InfoPanel)

    void Setup(const std::shared_ptr<ShopExpertOptionData>& chest);

private:
    void describe(const std::string& lootId);
    void showInfo(bool isShown);
};

// Has two faces: Button while the chest can be claimed, and Deactive with a countdown once it is
// taken.
class StoreExpertRewardedCellView final : public StorePageBaseCellView {
public:
    Ref<UiButtonBase> Button;
    Ref<SceneObject> Deactive;
    Ref<UiLabel> DeactiveText;
    FIELDS(StorePageBaseCellView, Button, Deactive, DeactiveText)

    void Setup();

protected:
    // Polls the claim flag, so the cell turns over by itself after a claim and again when a new
    // day clears the flag.
    void eachStep() override;
};

class StoreExpertsPageView final : public StorePageBaseView {
public:
    TemplateOf<StoreExpertRewardedCellView> RewardedVideoCellTemplate;
    std::vector<TemplateOf<StoreExpertCellView>> IapCellTemplates;  // one for each chest after the free one
    FIELDS(StorePageBaseView, RewardedVideoCellTemplate, IapCellTemplates)

    void Setup() override;
    // With experts switched off the page isn't valid, whatever chests are configured.
    bool IsValid() const override;
};

// A chest can be afforded.
class ExpertsUpgradeAvailableView final : public ConditionalView {
public:
    FIELDS(ConditionalView)

protected:
    // The free chest doesn't count here, and without chests for sale the result is false.
    bool isShown() const override;
};

}  // namespace TapToBuild
