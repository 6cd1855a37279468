// What the player sees of timed events: their entry, their rewards, and the points on their board.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "engine/canvas/ui_group.h"
#include "engine/scene/template.h"
#include "taptobuild/player/level_view.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

bool areEventsUnlocked();

class TimedEventButtonView final : public HeadUpButton {
public:
    Ref<UiLabel> TextLabel, TimerLabel;
    FIELDS(HeadUpButton, TextLabel, TimerLabel)

protected:
    bool isShown() const override;
    void refresh() override;
    void OnClick() override;

private:
    std::int64_t shownSecond_ = 0;
};

class TimedEventsProgressCellView final : public IndependentView {
public:
    Ref<UiLabel> Points, Reward;
    Ref<UiImage> CurrencyIcon;
    Ref<SceneObject> Checkmark, RewardNode;
    Ref<UiGroup> EverythingButTheCheckmark;
    FIELDS(IndependentView, Points, Reward, CurrencyIcon, Checkmark, RewardNode, EverythingButTheCheckmark)

    void Setup(const TimedEventRewardConfig& reward, bool isCollected);
};

// Of the event whose board's key its entity has as VisualAsset.
class TimedEventsProgressView final : public ModalUiPopup {
public:
    Ref<UiLabel> Title, Description, Timer, TimerDescription;
    Ref<UiImage> Icon;
    Ref<UiButtonBase> EnterButton;
    TemplateOf<TimedEventsProgressCellView> TemplateCell;
    Ref<ScrollArea> ScrollList;
    FIELDS(ModalUiPopup, Title, Description, Timer, TimerDescription, Icon, EnterButton, TemplateCell,
           ScrollList)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    void eachStep() override;

private:
    void changeBoard();
};

// Tells of the reward whose index its entity has as VisualAsset. It has been paid already.
class TimedEventsRewardView final : public ModalUiPopup {
public:
    Ref<UiImage> Image;
    Ref<UiLabel> Amount, Points;
    Ref<UiButtonBase> Button;
    FIELDS(ModalUiPopup, Image, Amount, Points, Button)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    using ModalUiPopup::OnDestroyed;
    void OnDestroyed(GameEntity& entity) override;

private:
    TimedEventRewardConfig reward_;
};

// Its entity's VisualAsset is the share of the rewards that were reached, in percent.
class TimedEventsRecapView final : public ModalUiPopup {
public:
    Ref<UiButtonBase> Button;
    Ref<UiImage> Progress;
    Ref<UiLabel> Percent;
    FIELDS(ModalUiPopup, Button, Progress, Percent)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

// The figure follows when the flying points have arrived.
class PlayerEventPointsView final : public IndependentGameListenerView,
                                    public IAnyLoadedBoardListener,
                                    public IAnyPlayerEventPointsAnimationListener {
public:
    Ref<UiLabel> Points;
    Ref<UiImage> Progress;  // towards the next reward
    Ref<FlyingXpView> FlyingPts, FlyingPtsBoosted;
    FIELDS(IndependentGameListenerView, Points, Progress, FlyingPts, FlyingPtsBoosted)

    void OnAnyLoadedBoard(TapToBuildEntity&, const std::shared_ptr<BoardMapData>&, BoardType) override {
        showPoints();
    }
    void OnAnyPlayerEventPointsAnimation(TapToBuildEntity&, std::int32_t amount, const Vector3& source,
                                         PointsAnimationType type) override;

protected:
    void whenCreated() override;
    void whenEnabled() override { showPoints(); }

private:
    void showPoints();

    Tween punch_;
};

class BackToWorldButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override { return isOnEventBoard(); }
    void OnClick() override;
};

class UiBoardTypeSwitchView final : public ConditionalView {
public:
    BoardType VisibleOn = BoardType::World;
    FIELDS(ConditionalView, VisibleOn)

protected:
    bool isShown() const override;
};

}  // namespace TapToBuild
