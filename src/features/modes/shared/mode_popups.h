// How levels beside the normal ones end: with a prize, or with the offer to go on.
#pragma once

#include "features/flow/popups/level_complete_popup.h"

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

// The prize is revealed; then the multiplier bar pays it, or else the button.
class PrizePopupView : public LevelRewardPopupView {
public:
    std::string SubtitleKey;
    float RevealAt = 0.4f;  // seconds
    Ref<ChallengeRewardUiView> Badge;
    Ref<InteractiveCoinMultiplierView> Bar;
    Ref<UiGroup> Flare, BarRow, ButtonRow;
    FIELDS(LevelRewardPopupView, SubtitleKey, RevealAt, Badge, Bar, Flare, BarRow, ButtonRow)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override;

protected:
    virtual bool allowsBar() const = 0;
    virtual std::string barSubLocation() const = 0;
    virtual void collect() = 0;  // what the button pays
    virtual void whenPaid(bool /*isMultiplied*/) {}

    void showReward() override;
    void enter(TweenSequence& entrance) override;

private:
    void goOnPaid(bool isMultiplied);
};

// Names what has lost the level, and sells what was lacking: for a video, and where it has that button, for
// coins.
class GoOnPopupView : public ChoicePopupView {
public:
    Ref<UiLabel> Title, Subtitle;
    Ref<UiButtonBase> ContinueButton;  // gives up
    Ref<UiButton> RetryButton;
    RefOrNone<UiButton> RetryCoinsButton;
    RefOrNone<TextBox> CoinsLabel;
    FIELDS(ChoicePopupView, Title, Subtitle, ContinueButton, RetryButton, RetryCoinsButton, CoinsLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    // Of which the player gets what is lacking.
    struct Refill {
        std::int32_t moves, seconds;
    };
    // Under these names it asks for advertisements and reports coins.
    struct Places {
        AdCallParameters retry, giveUp;
        const char* spending;
    };

    virtual std::string reasonOfLoss() const = 0;
    virtual std::string offerOf(Refill refill) const = 0;
    virtual Places places() const = 0;
    virtual bool bringsEnoughMoves() const { return false; }  // also to a player who has some left
    virtual void goOn(Refill refill) = 0;
    virtual bool raisesPrice() const { return true; }  // of the next way on in this try
    virtual void whenGivenUp() {}                      // before the advertisement
    virtual void leave() = 0;                          // after it

private:
    static Refill forVideo();
    static Refill forCoins();
    void grant(Refill refill);
    void giveUp();
};
