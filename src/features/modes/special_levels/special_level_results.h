// How special levels end: with their coins, or with the offer to go on.
#pragma once

#include "features/flow/popups/level_complete_popup.h"
#include "features/modes/special_levels/special_level_kind.h"

// The prize is revealed; then the multiplier bar pays it, or else the button.
class SpecialLevelCompletePopup : public LevelRewardPopupView {
public:
    std::string Kind, SubtitleKey;
    float RevealAt = 0.4f;  // seconds
    Ref<InteractiveCoinMultiplierView> Bar;
    Ref<UiGroup> Prize, Flare, BarRow, ButtonRow;
    FIELDS(LevelRewardPopupView, Kind, SubtitleKey, RevealAt, Bar, Prize, Flare, BarRow, ButtonRow)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override;

protected:
    const SpecialLevelKind& kind() const { return SpecialLevelKind::of(Kind); }
    std::int32_t GetReward() const override { return kind().earnedReward(); }
    void showReward() override;
    void enter(TweenSequence& entrance) override;
    void Continue() override;

    virtual void whenShown() { kind().reportEnd("complete"); }
    virtual void whenPaid(bool /*isMultiplied*/) {}

private:
    void collect();
    void advertiseAndLeave();
};

// A bonus level pays however it ends. Where the time ran out, a video buys some more instead.
class BonusLevelCompletePopup final : public SpecialLevelCompletePopup {
public:
    Ref<UiButton> RetryButton;
    Ref<SceneObject> RetryRow, KeepEarningLabel;
    FIELDS(SpecialLevelCompletePopup, RetryButton, RetryRow, KeepEarningLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyCoinMultiplierEnabled(GameEntity& entity) override;
    void AddListeners() override;

protected:
    void whenShown() override {}
    void whenPaid(bool isMultiplied) override;
    void Continue() override;
    void eachStep() override { BarRow->interactable(!isSettled()); }

private:
    void retry();
};

// Names what has lost the level, and sells what was lacking: for a video, and where it has that button, for
// coins.
class SpecialLevelFailPopup final : public ChoicePopupView {
public:
    std::string Kind;
    Ref<UiLabel> Title;
    Ref<UiButtonBase> ContinueButton;  // gives up
    Ref<UiButton> RetryButton;
    RefOrNone<UiButton> RetryCoinsButton;
    RefOrNone<TextBox> CoinsLabel;
    FIELDS(ChoicePopupView, Kind, Title, ContinueButton, RetryButton, RetryCoinsButton, CoinsLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

private:
    const SpecialLevelKind& kind() const { return SpecialLevelKind::of(Kind); }
    void describe();
    void grant(std::int32_t moves, std::int32_t seconds);
    void giveUp();
    void leave();
};
