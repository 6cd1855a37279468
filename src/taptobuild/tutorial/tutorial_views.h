// What the tutorial shows. The view of each state watches the board and asks for the next state itself.
#pragma once

#include "components/tap_to_build_tutorial_listeners.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

// Dims the screen from a row of the board upwards, or all of it.
class TutorialBackgroundView final : public ZunderView,
                                     public IAnyBackgroundListener,
                                     public IAnyBackgroundRemovedListener {
public:
    Ref<UiImage> Background;  // stands on its lower edge
    FIELDS(ZunderView, Background)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void Unlink() override;
    void OnAnyBackground(TapToBuildTutorialEntity&, float, bool isUsed) override;
    void OnAnyBackgroundRemoved(TapToBuildTutorialEntity&) override;

protected:
    void whenResized() override { adjust(); }

private:
    void adjust();

    ListenerEntity<TapToBuildTutorialEntity> listener_;
};

class TutorialStateView : public ZunderView {
public:
    float BackgroundOffset = 0;  // so many rows stay bright
    RefOrNone<SceneObject> Hand;
    FIELDS(ZunderView, BackgroundOffset, Hand)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    void finish();
    // What the hand points at.
    virtual const TapToBuildEntity* target() const { return nullptr; }
    void eachLateStep() override;
};

// Until the crate row is full.
class TutorialButtonView final : public TutorialStateView, public IAnyBoardPositionListener {
public:
    FIELDS(TutorialStateView)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnyBoardPosition(TapToBuildEntity&, const Vector2Int&) override;

protected:
    const TapToBuildEntity* target() const override;
};

// Until the two lowest rows are full.
class TutorialCratesView final : public TutorialStateView, public IAnyBoardPositionListener {
public:
    int Counter = 3;  // after so many things the hand goes
    FIELDS(TutorialStateView, Counter)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnyBoardPosition(TapToBuildEntity&, const Vector2Int&) override;

protected:
    const TapToBuildEntity* target() const override;
};

// Until a stack is full.
class TutorialStacksView final : public TutorialStateView, public IAnyStackSizeListener {
public:
    FIELDS(TutorialStateView)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnyStackSize(TapToBuildEntity& stack, std::int32_t size) override;

protected:
    const TapToBuildEntity* target() const override;
};

// A look at what is to come, until it is tapped away.
class TutorialFutureView final : public TutorialStateView {
public:
    Ref<UiButtonBase> Button;
    Ref<UiRect> ScaleDownTransform;
    float DelayBeforeTapIsReady = 1;
    FIELDS(TutorialStateView, Button, ScaleDownTransform, DelayBeforeTapIsReady)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    void Cleanup(bool isPooled) override;
};

// A hand that finds the store's button and points at it until it is pressed.
class TutorialShopView final : public IndependentView {
public:
    FIELDS(IndependentView)

protected:
    void whenStarted() override;
    void whenDestroyed() override;

private:
    void OnStoreOpened(UiButtonBase&) { object().destroy(); }

    Ref<UiButtonBase> storeButton_;
};

// In an object's visual: a hint that shows from a player level on, unless the object is under clouds.
class BoardObjectTapLevelHint final : public IndependentView,
                                      public IAnyPlayerLevelListener,
                                      public IObscuredRemovedListener {
public:
    int MinLevel = 0;
    Ref<SceneObject> Container;
    FIELDS(IndependentView, MinLevel, Container)

    void SetActiveHint(bool isActive) { Container->active(isActive); }
    void OnAnyPlayerLevel(TapToBuildEntity&, std::int32_t) override { refresh(); }
    void OnObscuredRemoved(TapToBuildEntity&) override { refresh(); }

protected:
    void whenCreated() override { SetActiveHint(false); }
    void whenEnabled() override;
    void whenDisabled() override;

private:
    TapToBuildEntity* owner() const { return view_ ? view_->LinkedEntity() : nullptr; }
    void refresh();

    Ref<ZunderView> view_;
};

// A picture, a few words and a button that closes it.
class ExplanationPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> CloseButton;
    FIELDS(ModalUiPopup, CloseButton)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

}  // namespace TapToBuild
