// The journal: a page for each chain, with what has been discovered in colour and the rest as silhouettes,
// along a winding line.
#pragma once

#include "engine/canvas/layouts.h"
#include "engine/canvas/picture_line.h"
#include "engine/scene/template.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/ui/head_up.h"
#include "taptobuild/ui/tabs.h"

namespace TapToBuild {

class DiscoveryButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override;
    void OnClick() override;
};

class DiscoveryMainCellView final : public Behaviour {
public:
    Ref<UiImage> Image;
    std::shared_ptr<Material> SilhouetteMaterial;
    FIELDS(Behaviour, Image, SilhouetteMaterial)

    void Setup(std::shared_ptr<Sprite> sprite, bool isDiscovered);
};

// Its cells are made when it first comes into sight, so that opening the journal costs one page.
class DiscoveryPageView final : public BaseSwipableScreen {
public:
    Ref<GridLayout> CellParent;  // two columns; its first two children are the lines
    TemplateOf<DiscoveryMainCellView> CellTemplate;
    Ref<UiLabel> TitleLabel, Label;
    Ref<UiImage> Progress;
    Ref<SceneObject> UnknownTitleObject;
    Ref<PictureLine> Line, ProgressLine;
    FIELDS(BaseSwipableScreen, CellParent, CellTemplate, TitleLabel, Label, Progress, UnknownTitleObject,
           Line, ProgressLine)

    void Setup(const DisplayedMergeChainConfig& chain, int progress);
    void OnVisible() override;

private:
    std::vector<SceneObject*> addCells();
    void drawLines(const std::vector<SceneObject*>& cells);

    std::vector<std::string> unplacedIds_;
    int progress_ = 0;
};

class DiscoveryPageToggleView final : public BaseSwipableScreenToggle {
public:
    std::vector<Ref<UiImage>> IconImages;
    std::shared_ptr<Material> SilhouetteMaterial;
    FIELDS(BaseSwipableScreenToggle, IconImages, SilhouetteMaterial)

    void show(const std::shared_ptr<Sprite>& sprite, bool isDiscovered);
};

// Opens on the chain whose type its entity's VisualAsset names.
class DiscoveryMainScreenView final : public ModalUiScreen {
public:
    TemplateOf<DiscoveryPageView> PageTemplate;
    TemplateOf<DiscoveryPageToggleView> ToggleTemplate;
    Ref<TabSwipe> Tabs;
    FIELDS(ModalUiScreen, PageTemplate, ToggleTemplate, Tabs)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

private:
    void addPage(const DisplayedMergeChainConfig& chain, int index, bool isInitial);
    void OnPagePicked(int index);
};

}  // namespace TapToBuild
