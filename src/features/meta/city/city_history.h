// All towns in a row: the finished ones to visit, the current one with its progress, and those to come.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "engine/scene/template.h"
#include "ui/modal/modal_ui_screen.h"

class CityBuildingHistoryUiView;

class CityBuildingThumbnailUiView final : public Behaviour {
public:
    Ref<SceneObject> UnlockedContainer, LockedContainer, CompletedContainer, ProgressBarContainer;
    Ref<UiLabel> CityName;
    Ref<UiImageButton> InteractButton;  // the whole card
    Ref<UiButton> EnterButton, ViewButton;
    Ref<UiImage> Thumbnail, Title, ProgressFill;
    Ref<TextBox> ProgressText;
    std::shared_ptr<Sprite> NormalTitle, CompletedTitle;
    std::shared_ptr<TextStyle> CompletedName, LockedName;
    Ease EnterInCurve = Ease::OutBack;
    FIELDS(Behaviour, UnlockedContainer, LockedContainer, CompletedContainer, ProgressBarContainer, CityName,
           InteractButton, EnterButton, ViewButton, Thumbnail, Title, ProgressFill, ProgressText, NormalTitle,
           CompletedTitle, CompletedName, LockedName, EnterInCurve)

    // A future town has a name but no key yet.
    void Initialize(CityBuildingHistoryUiView& screen, std::int32_t index, bool futureCity);
    void Interactable(bool interactable);

private:
    void showLocked();
    void showCompleted(CityBuildingHistoryUiView& screen, std::int32_t index);
    void showCurrent(CityBuildingHistoryUiView& screen);
};

// It takes the place of the town's screen, and brings that back when it closes.
class CityBuildingHistoryUiView final : public ModalUiScreen, public IModalDelegate {
public:
    Ref<UiRect> BackgroundRect;
    float ParalaxDelta = 200;  // how far the background moves while the whole list passes
    Ref<UiImageButton> CloseButton;
    Ref<ScrollArea> ScrollRect;
    TemplateOf<CityBuildingThumbnailUiView> ThumbnailTemplate;
    FIELDS(ModalUiScreen, BackgroundRect, ParalaxDelta, CloseButton, ScrollRect, ThumbnailTemplate)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override;
    void HideAndDestroy();

protected:
    Delegate<> withoutWayBack() override { return {this, &CityBuildingHistoryUiView::GoBack}; }

private:
    void GoBack();
    void OnValueChanged(ScrollArea& area);

    std::vector<Ref<CityBuildingThumbnailUiView>> thumbnails_;
};
