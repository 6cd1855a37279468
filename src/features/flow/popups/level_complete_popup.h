// "Well done!": what a won level pays, and the way to the next one.
//
// The coins fly to the purse when the player goes on, so nobody misses them.
#pragma once

#include "features/economy/coin_multiplier/multiplier_bar.h"
#include "features/economy/coins/currency_ui_view.h"
#include "features/flow/popups/choice_popup.h"

// What lies between a won level and what comes after it.
struct LevelCompleteHelper {
    // First, when the reward is paid: what the win was worth to a contest, and what is on offer.
    static void afterReward(std::function<void()> then);
    // Then the wish for a few stars now and then, or else an advertisement.
    static void Continue(UiButtonBase& button, std::function<void()> onContinue);

    // For the contest, which calls `then` when it has shown the rank.
    static inline std::function<void(std::function<void()> then)> ShowRank = [](const auto& then) { then(); };
};

// Praise, and the purse where there is something to pay.
class PraisePopupView : public ChoicePopupView {
public:
    Ref<UiLabel> Title;
    RefOrNone<CurrencyUiView> Coins;
    FIELDS(ChoicePopupView, Title, Coins)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Resume(Completed whenDone = {}) override;

protected:
    static constexpr float FlightTime = 2;  // seconds that paid coins are given to arrive

    void enter(TweenSequence& entrance) override;
    // For those with a multiplier bar.
    void letIn(InteractiveCoinMultiplierView& bar, TweenSequence& entrance);
    // The last thing it does: what opens above it now takes its place for good.
    void handOver(Action then);

private:
    bool hasHandedOver_ = false;
};

// Pays nothing.
class LevelCompletePopupView : public PraisePopupView {
public:
    Ref<UiLabel> Subtitle;
    Ref<UiButtonBase> ContinueButton;
    FIELDS(PraisePopupView, Subtitle, ContinueButton)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    virtual void Continue();
};

// Pays coins; as many more as the multiplier makes, even when that is bought while it is open.
class LevelRewardPopupView : public LevelCompletePopupView, public IAnyCoinMultiplierEnabledListener {
public:
    Ref<TextBox> CurrencyReward;
    FIELDS(LevelCompletePopupView, CurrencyReward)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyCoinMultiplierEnabled(GameEntity& entity) override;

protected:
    virtual std::int32_t GetReward() const;
    virtual void showReward() = 0;
    std::int32_t reward() const { return reward_; }
    void payAndContinue(UiButtonBase& from, std::int32_t coins);
    void continueAfterFlight();

private:
    std::int32_t reward_ = 0;
    bool isPaid_ = false;
};

// After the first levels a video doubles the coins; going on without it is then the smaller of two buttons,
// but stands where it always stood.
class CoilvaneLevelCompletePopupView : public LevelRewardPopupView {
public:
    Ref<UiButtonBase> X2Button, PlainContinueButton;
    Ref<TextBox> CurrencyX2Reward;
    std::vector<Ref<SceneObject>> RoomOfVideo;  // around the coins, as long as there is no video
    FIELDS(LevelRewardPopupView, X2Button, PlainContinueButton, CurrencyX2Reward, RoomOfVideo)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    virtual std::string GetTrackingSubLocation() const { return "main"; }
    void showReward() override;

private:
    void collect(UiButtonBase& from, std::int32_t coins);
};

// After the first levels the multiplier bar takes the place of its button, and does the paying.
class LevelCompleteCurrencyPopupView : public LevelRewardPopupView {
public:
    Ref<InteractiveCoinMultiplierView> Bar;
    Ref<SceneObject> BarRow, ButtonRow;
    FIELDS(LevelRewardPopupView, Bar, BarRow, ButtonRow)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override;

protected:
    void enter(TweenSequence& entrance) override;
    void showReward() override;
};
