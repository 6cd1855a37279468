// What is seen of a board object, of the counter on a stack, and of the spawn button.
#pragma once

#include "engine/render/sprite_view.h"
#include "taptobuild/ui/context_ui.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

// The same for all objects: it follows its object, bounces, rises above the others in flight, and carries the
// visual that the object's settings name.
class BoardObjectView final : public ZunderView,
                              public ITapToBuildPosition3Listener,
                              public IAnimatedActivationListener,
                              public IDraggedBoardObjectListener,
                              public IDraggedBoardObjectRemovedListener,
                              public IFlyingListener,
                              public IFlyingRemovedListener,
                              public IObscuredListener,
                              public IObscuredRemovedListener,
                              public IContextUiListener {
public:
    FIELDS(ZunderView)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnTapToBuildPosition3(TapToBuildEntity&, const Vector3& position) override;
    void OnAnimatedActivation(TapToBuildEntity& entity) override;
    void OnDraggedBoardObject(TapToBuildEntity&) override { scaleTo(1.15f); }
    void OnDraggedBoardObjectRemoved(TapToBuildEntity&) override { scaleTo(1); }
    void OnFlying(TapToBuildEntity& entity) override;
    void OnFlyingRemoved(TapToBuildEntity& entity) override;
    void OnObscured(TapToBuildEntity&) override { object().active(false); }
    void OnObscuredRemoved(TapToBuildEntity& entity) override;
    void OnContextUi(TapToBuildEntity&, const Ref<IContextUiView>& panel) override;

private:
    void addVisual(TapToBuildEntity& entity);
    void popUp();
    void scaleTo(float scale);
    Vector3 center() const;

    Vector2Int size_;
    Sound activationSound_;
    std::vector<std::pair<Ref<SpriteView>, int>> lifted_;  // with the order that each had before
    Ref<SceneObject> visual_;
    Tween scaling_, bounce_;
};

// In an object's visual: the sprite beside it shows the object's own drawing.
class ObjectPicture final : public Behaviour {
public:
    FIELDS(Behaviour)
};

// Glows on the cell that a dragged object would take.
class DropMark final : public ConditionalView {
public:
    FIELDS(ConditionalView)

protected:
    bool isShown() const override;
    void refresh() override;
};

// "2 / 3" on a stack of two or more. It swells for a moment whenever the stack is touched.
class StackUiView final : public BaseContextUiView,
                          public IStackSizeListener,
                          public IDraggedBoardObjectListener,
                          public IDraggedBoardObjectRemovedListener,
                          public IFlyingListener,
                          public IFlyingRemovedListener,
                          public IActivatedBoardObjectListener {
public:
    Ref<UiImage> ProgressBar;
    Ref<UiLabel> Label;
    float RemovalDelay = 1;  // seconds
    FIELDS(BaseContextUiView, ProgressBar, Label, RemovalDelay)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnStackSize(TapToBuildEntity&, std::int32_t size) override;
    void OnDraggedBoardObject(TapToBuildEntity&) override { expand(); }
    void OnDraggedBoardObjectRemoved(TapToBuildEntity&) override { collapseSoon(); }
    void OnFlying(TapToBuildEntity&) override { standInFront(true); }
    void OnFlyingRemoved(TapToBuildEntity&) override { standInFront(false); }
    void OnActivatedBoardObject(TapToBuildEntity&) override;

protected:
    void RemoveListeners() override;

private:
    void expand();
    void collapseSoon();

    int maximum_ = 1;
    TimerHandle collapse_;
};

// Shows what a crate costs, and becomes a bin while something that may be thrown away is dragged. Its
// animator plays "Tapped", "DeleteTriggered" and "DeleteReturnTriggered".
class SpawnButtonView final : public ZunderView,
                              public IAnimatedActivationListener,
                              public IActivationCostListener,
                              public IAnyDeleteObjectListener,
                              public IAnyDeleteObjectRemovedListener {
public:
    Ref<UiImage> Face, CostIcon;
    std::shared_ptr<Sprite> UsualFace, StaminaFace;
    Ref<UiGroup> CostGroup;
    Ref<UiLabel> CostLabel;
    Ref<SceneObject> FreeLabel, Bin;
    FIELDS(ZunderView, Face, CostIcon, UsualFace, StaminaFace, CostGroup, CostLabel, FreeLabel, Bin)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnimatedActivation(TapToBuildEntity&) override { announce(*this, "Tapped"); }
    void OnActivationCost(TapToBuildEntity&, TapToBuildCurrencyType currency, std::int32_t cost) override;
    void OnAnyDeleteObject(TapToBuildEntity&) override { showBin(true); }
    void OnAnyDeleteObjectRemoved(TapToBuildEntity&) override { showBin(false); }

protected:
    void eachLateStep() override;

private:
    void showBin(bool isShown);

    TimerHandle fade_;
};

}  // namespace TapToBuild
