// How special levels end: with their coins, or with the offer to go on.
#pragma once

#include "features/modes/shared/mode_popups.h"
#include "features/modes/special_levels/special_level_kind.h"

// Pays for a special level and leads on from it. What differs between the kinds is looked up in
// the row that Kind names; the lookup throws for an unknown one, so Kind has to be filled in
// before anything here asks for the row.
class SpecialLevelCompletePopup : public PrizePopupView {
public:
    std::string Kind;
    FIELDS(PrizePopupView, Kind)

protected:
    const SpecialLevelKind& kind() const { return SpecialLevelKind::of(Kind); }
    std::int32_t GetReward() const override { return kind().earnedReward(); }
    bool allowsBar() const override { return kind().hasMultiplierBar(); }
    std::string barSubLocation() const override { return kind().coinSource; }
    void collect() override;
    void enter(TweenSequence& entrance) override;
    void Continue() override;
    // Called by enter() ahead of the entrance. A subclass whose end isn't final when shown
    // overrides it and reports later.
    virtual void whenShown() { kind().reportEnd("complete"); }

private:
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
    // Checked at each step, so the bar's row follows isSettled() both ways instead of being
    // switched once.
    void eachStep() override { BarRow->interactable(!isSettled()); }

private:
    void retry();
};

// Fits the offer to go on to a special level: the row's loss decides the exit and whether the
// price rises, and the limits that ran short decide the refill. Caught snakes take precedence in
// both texts, whatever the counters say.
class SpecialLevelFailPopup final : public GoOnPopupView {
public:
    std::string Kind;
    FIELDS(GoOnPopupView, Kind)

protected:
    std::string reasonOfLoss() const override;
    std::string offerOf(Refill refill) const override;
    Places places() const override;
    void goOn(Refill refill) override;
    bool raisesPrice() const override { return loss().raisesPrice; }
    void whenGivenUp() override;
    void leave() override;

private:
    const SpecialLevelKind& kind() const { return SpecialLevelKind::of(Kind); }
    const SpecialLevelLoss& loss() const { return kind().loss; }
};
