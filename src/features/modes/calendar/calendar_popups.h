// What stands around a day of the calendar: the display above its board, the popups at its end, and a
// milestone's chest.
#pragma once

#include "features/economy/rewards/reward_view.h"
#include "features/modes/shared/mode_popups.h"
#include "features/modes/special_levels/special_level_huds.h"

class MonthlyCalendarGameView final : public BossGameUiView {
public:
    Ref<SceneObject> Advice;  // for the first day that anybody plays
    FIELDS(BossGameUiView, Advice)

protected:
    void setUp() override;
    std::string title() const override;
    void giveUp(UiButtonBase& button) override;
};

// Pays by itself as soon as it has come in.
class MonthlyCalendarCompletePopup final : public PraisePopupView {
public:
    Ref<UiLabel> Subtitle;
    Ref<UiButtonBase> ContinueButton;
    Ref<ChallengeRewardUiView> Badge;
    FIELDS(PraisePopupView, Subtitle, ContinueButton, Badge)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    void enter(TweenSequence& entrance) override;

private:
    void pay();

    bool isPaid_ = false;
};

// What it counts as moves are lives here, and its seconds are the calendar's own.
class MonthlyCalendarFailPopup final : public GoOnPopupView {
public:
    FIELDS(GoOnPopupView)

protected:
    std::string reasonOfLoss() const override;
    std::string offerOf(Refill refill) const override;
    Places places() const override;
    void goOn(Refill refill) override;
    void leave() override;
};

// Its entity names the milestone. The chest pays once: as it is, or doubled after a video.
class MonthlyCalendarChestOpenScreen final : public ChoicePopupView {
public:
    Ref<UiButtonBase> OpenButton, CollectButton, CollectButtonRv, CloseButton;
    Ref<SceneObject> Chest;
    Ref<UiImage> Closed, Opened;
    std::vector<std::shared_ptr<Sprite>> ClosedChests, OpenedChests;
    Ref<TweenAnimation> ChestClosedIdleAnimation;
    std::vector<Ref<RewardView>> RewardViews;
    std::shared_ptr<SoundAsset> OpenSound;
    FIELDS(ChoicePopupView, OpenButton, CollectButton, CollectButtonRv, CloseButton, Chest, Closed, Opened,
           ClosedChests, OpenedChests, ChestClosedIdleAnimation, RewardViews, OpenSound)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

private:
    void showOpen(bool isOpen);
    void OpenChest();
    void collect(std::int32_t factor);

    std::vector<Reward> rewards_;
};
