// The map of a world: an island for each board, joined by bridges from the bottom up.
//
// Opened with DiscoveredBoardIndex it has no way back, and every tap leads to that board.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "engine/scene/template.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/ui/head_up.h"
#include "ui/controls/ui_label.h"

namespace TapToBuild {

// The bridge to the next island: from the first, which lies in the middle, or from one at either side.
class WorldLinkView final : public Behaviour {
public:
    Ref<SceneObject> First, Left, Right;
    FIELDS(Behaviour, First, Left, Right)

    void SetIndex(int index, int last);
};

class WorldUiView final : public IndependentView {
public:
    Ref<UiButtonBase> Button;
    Ref<UiImage> Island, IconImage, ProgressImage;
    Ref<UiLabel> ProgressLabel;
    Ref<SceneObject> InactiveParent, ActiveParent, CompletedParent, CollectedParent, JustUnlockedParent;
    Ref<SceneObject> FlareImage, NewLabel;
    Color InactiveTint;
    FIELDS(IndependentView, Button, Island, IconImage, ProgressImage, ProgressLabel, InactiveParent,
           ActiveParent, CompletedParent, CollectedParent, JustUnlockedParent, FlareImage, NewLabel,
           InactiveTint)

    void Setup(const BoardMapData& board, bool isJustDiscovered, std::function<void()> whenUnlocked);
    bool canBeEntered() const { return canBeEntered_; }

private:
    void playUnlock(std::function<void()> whenDone);

    bool canBeEntered_ = false;
};

class CurrentBoardPointerView final : public Behaviour {
public:
    Ref<SceneObject> LabelRectTransform;
    FIELDS(Behaviour, LabelRectTransform)

protected:
    void eachStep() override;
};

class WorldMainScreenView final : public ModalUiScreen {
public:
    TemplateOf<WorldUiView> WorldTemplate;
    TemplateOf<WorldLinkView> LinkTemplate;
    Ref<UiImage> BackgroundGradient, Sea;
    Ref<ScrollArea> ScrollRect;
    Ref<UiLabel> WorldLabel;
    Ref<UiRect> ContentParent;
    Ref<CurrentBoardPointerView> BoardPointerView;
    Ref<UiButtonBase> TapToPlayButton;
    Vector2 Step{210, 420};  // from the middle to an island at the side, and up to the next
    float Margin = 520;      // below the first island and above the last
    FIELDS(ModalUiScreen, WorldTemplate, LinkTemplate, BackgroundGradient, Sea, ScrollRect, WorldLabel,
           ContentParent, BoardPointerView, TapToPlayButton, Step, Margin)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    Delegate<> withoutWayBack() override {
        return [] {};
    }

private:
    Vector2 placeOf(int index) const;
    void addIslands(int current);
    void pointAt(int index) { BoardPointerView->rect().anchoredPosition(placeOf(index)); }
    void OnClick(int index);

    std::optional<int> discovered_;
    Tween offer_;
};

class WorldCompletedPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> PrestigeButton;
    FIELDS(ModalUiPopup, PrestigeButton)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

// Shows the board's wonder, and hands what its entity says on to the world's map.
class BoardCompletedPopupView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> OpenButton;
    Ref<UiImage> WonderImage;
    FIELDS(ModalUiPopup, OpenButton, WonderImage)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

class WorldMapButtonView final : public HeadUpButton {
public:
    Ref<SceneObject> Marker;
    FIELDS(HeadUpButton, Marker)

protected:
    bool isShown() const override;
    void refresh() override;
    void OnClick() override;
};

}  // namespace TapToBuild
