// The invitation to the challenges, and how one of them ends: with its coins, or with the offer to go on.
#pragma once

#include "features/flow/popups/level_complete_popup.h"

class ChallengeOfferPopupView final : public ChoicePopupView {
public:
    Ref<UiButtonBase> PlayButton, SkipButton;
    FIELDS(ChoicePopupView, PlayButton, SkipButton)

    void AddListeners() override;

private:
    void answer(bool isAccepted);
};

// A reward that hops in.
class ChallengeRewardUiView final : public Behaviour {
public:
    static constexpr float Seconds = 0.7f;  // until it stands

    Ref<UiRect> Inside;
    Ref<TextBox> RewardLabel;
    FIELDS(Behaviour, Inside, RewardLabel)

    void Setup();  // hides it
    void SetReward(std::int32_t amount);
    void Show(std::function<void()> onComplete = {});

private:
    Tween motion_;
};

// The reward is revealed; then the multiplier bar pays it, or else the button.
class ChallengeCompletePopup final : public LevelRewardPopupView {
public:
    Ref<ChallengeRewardUiView> Badge;
    Ref<InteractiveCoinMultiplierView> Bar;
    Ref<UiGroup> Flare, BarRow, ButtonRow;
    FIELDS(LevelRewardPopupView, Badge, Bar, Flare, BarRow, ButtonRow)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override;

protected:
    std::int32_t GetReward() const override;
    void showReward() override;
    void enter(TweenSequence& entrance) override;
    void Continue() override;

private:
    void collect();
    void whenPaid();
};

// Names what has lost the challenge, and sells what was lacking: for a video or for coins.
class ChallengeFailPopup final : public ChoicePopupView {
public:
    Ref<UiLabel> Title;
    Ref<UiButtonBase> ContinueButton;  // gives up
    Ref<UiButton> RetryButton, RetryCoinsButton;
    Ref<TextBox> CoinsLabel;
    FIELDS(ChoicePopupView, Title, ContinueButton, RetryButton, RetryCoinsButton, CoinsLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override;

private:
    void RetryWithRv();
    void RetryWithCoins();
    void goOn(std::int32_t moves, std::int32_t seconds);
    void giveUp();
};
