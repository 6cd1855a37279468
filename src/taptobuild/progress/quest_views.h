// The bubble over a beacon that shows its order, and the one who gives the quest.
#pragma once

#include "engine/render/sprite_view.h"
#include "engine/scene/template.h"
#include "taptobuild/ui/context_ui.h"
#include "ui/controls/ui_button.h"

namespace TapToBuild {

class BeaconUiCell final : public Behaviour {
public:
    Ref<SceneObject> CheckMark, Matched;
    Ref<UiImage> Image;
    FIELDS(Behaviour, CheckMark, Matched, Image)
};

// Its animator plays the state that bears the name of the order's status.
class BeaconUiView final : public ExpandablePanelView,
                           public IAnyBeaconOrderListener,
                           public IActivatedBoardObjectListener {
public:
    Ref<SceneObject> Layout, Progress, Ready;
    TemplateOf<BeaconUiCell> Template;
    Ref<UiLabel> ProgressLabel;
    Ref<UiImage> ProgressImage;
    Ref<UiButtonBase> CollectButton;
    FIELDS(ExpandablePanelView, Layout, Progress, Ready, Template, ProgressLabel, ProgressImage,
           CollectButton)

    void Link(Contexts& contexts, TapToBuildEntity& beacon) override;
    void OnAnyBeaconOrder(TapToBuildEntity&, const std::string&, OrderStatus,
                          const std::shared_ptr<std::vector<std::string>>&) override {
        refresh();
    }
    void OnActivatedBoardObject(TapToBuildEntity&) override;

protected:
    void RemoveListeners() override;

private:
    void refresh();
    void collect();

    std::vector<Ref<BeaconUiCell>> cells_;
};

// Stands beside the beacon and now and then shows what he is there for.
class QuestGiverView final : public DependentZunderView,
                             public IObscuredRemovedListener,
                             public IActivatedBoardObjectListener {
public:
    Ref<UiImage> Beacon;
    Ref<SpriteView> Character;
    Ref<TapOutsidePanelView> TapOutside;
    Ref<ClampToScreenView> ClampToScreen;
    Ref<ExpandableView> Expandable;
    FIELDS(DependentZunderView, Beacon, Character, TapOutside, ClampToScreen, Expandable)

    void Link(Contexts& contexts, TapToBuildEntity& beacon) override;
    void OnObscuredRemoved(TapToBuildEntity&) override { speak(); }
    void OnActivatedBoardObject(TapToBuildEntity&) override;

protected:
    void eachStep() override;

private:
    void speak();

    std::int64_t spokeInFrame_ = 0;
};

}  // namespace TapToBuild
