// What stands around a day of the calendar: the display above its board, the popups at its end, and a
// milestone's chest.
#pragma once

#include "engine/base/clock.h"
#include "features/economy/rewards/reward_view.h"
#include "features/flow/popups/level_complete_popup.h"
#include "features/modes/special_levels/special_level_huds.h"

class MonthlyCalendarGameView final : public BossGameUiView {
public:
    FIELDS(BossGameUiView)

protected:
    std::string title() const override;
    void giveUp(UiButtonBase& button) override;
};

// Pays by itself as soon as it has come in.
class MonthlyCalendarCompletePopup final : public PraisePopupView {
public:
    Ref<UiLabel> Subtitle;
    Ref<UiButtonBase> ContinueButton;
    Ref<TextBox> CurrencyReward;
    FIELDS(PraisePopupView, Subtitle, ContinueButton, CurrencyReward)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    void enter(TweenSequence& entrance) override;

private:
    void pay();

    bool isPaid_ = false;
};

// Names what has lost the level, and sells a way on for a video or for coins.
class MonthlyCalendarFailPopup final : public ChoicePopupView {
public:
    Ref<UiLabel> Title;
    Ref<UiButtonBase> ContinueButton;  // gives up
    Ref<UiButton> RetryButton, RetryCoinsButton;
    Ref<TextBox> CoinsLabel;
    FIELDS(ChoicePopupView, Title, ContinueButton, RetryButton, RetryCoinsButton, CoinsLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

private:
    void grant(std::int32_t lives);
};

// Its entity names the milestone. The chest pays once: as it is, or doubled after a video.
class MonthlyCalendarChestOpenScreen final : public ChoicePopupView {
public:
    Ref<UiButtonBase> OpenButton, CollectButton, CollectButtonRv, CloseButton;
    Ref<SceneObject> Chest, Closed, Opened;
    Ref<TweenAnimation> ChestClosedIdleAnimation;
    std::vector<Ref<RewardView>> RewardViews;
    std::shared_ptr<SoundAsset> OpenSound;
    FIELDS(ChoicePopupView, OpenButton, CollectButton, CollectButtonRv, CloseButton, Chest, Closed, Opened,
           ChestClosedIdleAnimation, RewardViews, OpenSound)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

private:
    void showOpen(bool isOpen);
    void OpenChest();
    void collect(std::int32_t factor);

    std::vector<Reward> rewards_;
    DateTime month_;  // a day of the month that it belongs to
};
