// The store: a page for each tab, and the button that leads there.
#pragma once

#include "ecs/systems.h"
#include "engine/scene/data_asset.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_pages.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

// Carries out what the offers page asks for, and remembers that the store was seen.
class StoreFeature final : public Feature {
public:
    StoreFeature();
};

class StorePageToggleView final : public BaseSwipableScreenToggle {
public:
    std::vector<Ref<UiImage>> IconImages;
    Ref<UiLabel> NameLabel;
    FIELDS(BaseSwipableScreenToggle, IconImages, NameLabel)
};

struct StoreTabData : Record {
    StoreUiTab Tab = StoreUiTab::Offers;
    std::string Name;  // a text's key
    std::string PageIconPath;
    TemplateOf<StorePageBaseView> Page;
    TemplateOf<StorePageToggleView> Toggle;
    TemplateOf<SceneObject> Separator;  // between its toggle and the next one; may be none
    FIELDS(Record, Tab, Name, PageIconPath, Page, Toggle, Separator)
};

struct StoreScreenData : DataAsset {
    std::vector<StoreTabData> Tabs;
    FIELDS(DataAsset, Tabs)
};

class StoreMainScreenView final : public ModalUiScreen, public IStoreTargetUiTabListener {
public:
    std::shared_ptr<StoreScreenData> ScreenData;
    Ref<SwipeableScreenManager> StoreSwipe;
    FIELDS(ModalUiScreen, ScreenData, StoreSwipe)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnStoreTargetUiTab(TapToBuildEntity&, StoreUiTab tab) override;

private:
    void addPage(const StoreTabData& tab, bool isLast);
    void showAtOnce(int page);
    void OnTabSelected(int page);

    std::map<StoreUiTab, int> pages_;
    bool isTurning_ = false;  // by itself, not by a tap
};

class StoreButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override;
    void OnClick() override { openStore(); }
};

}  // namespace TapToBuild
