// The skin that is offered for a video every so many levels, and the popup for a purse that is too light.
#pragma once

#include "ecs/systems.h"
#include "engine/scene/delayed_call.h"
#include "features/meta/wardrobe/skin_presentation.h"

struct TriggerRewardedPopupSkinSystem final : IInitializeSystem, IExecuteSystem {
    void Initialize() override;
    void Execute() override;

    // The skin of the n-th offer, counted from 0; none when the player has what it would be.
    static GameEntity* skinOfOffer(std::int32_t index);
    static void offer(GameEntity& skin);

private:
    void offerIfDue();

    bool hasContinued_ = false;  // from a normal level that isn't left yet
    std::int32_t previousLevelOffer_ = -1;
    TimerHandle opening_;
};

// Offers it for a video.
class BaseRewardedPopupSkinUiView final : public SkinPresentationPopup {
public:
    Ref<UiGroup> ButtonCanvasGroup, BackButtonGroup;
    Ref<SceneObject> ItemUnlockText;
    FIELDS(SkinPresentationPopup, ButtonCanvasGroup, BackButtonGroup, ItemUnlockText)

protected:
    void enter(TweenSequence& entrance) override;
    void claim(const std::string& skinId) override;

private:
    void celebrate();

    Tween pulse_;
};

// Sends the player back to his levels, where coins are won, or lets him go on looking.
class SkinBuyNoMoneyPopup final : public ChoicePopupView {
public:
    Ref<UiButtonBase> ContinueButton, CancelButton;
    FIELDS(ChoicePopupView, ContinueButton, CancelButton)

    static void open();
    void AddListeners() override;

protected:
    Delegate<> withoutWayBack() override { return {static_cast<ZunderView*>(this), &ZunderView::Close}; }
};
