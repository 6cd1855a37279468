// The invitation to the challenges, and how one of them ends: with its coins, or with the offer to go on.
#pragma once

#include "features/modes/shared/mode_popups.h"

// Both buttons end in answer(), which differs only in whether the challenge screen is opened.
class ChallengeOfferPopupView final : public ChoicePopupView {
public:
    Ref<UiButtonBase> PlayButton, SkipButton;
    FIELDS(ChoicePopupView, PlayButton, SkipButton)

    void AddListeners() override;

private:
    void answer(bool isAccepted);
};

// Its steps ask ChallengesService for the challenge, so that has to be current until the reward is
// claimed. Without one the reward is 0.
class ChallengeCompletePopup final : public PrizePopupView {
public:
    FIELDS(PrizePopupView)

protected:
    std::int32_t GetReward() const override;
    bool allowsBar() const override;
    std::string barSubLocation() const override;
    void collect() override;
    void whenPaid(bool isMultiplied) override;
    void Continue() override;
};

// Serves two kinds of loss, a dead snake and a spent limit, which differ in texts and in what goOn
// gives.
class ChallengeFailPopup final : public GoOnPopupView {
public:
    FIELDS(GoOnPopupView)

    void OnDestroyed(GameEntity& entity) override;

protected:
    std::string reasonOfLoss() const override;
    std::string offerOf(Refill refill) const override;
    Places places() const override;
    // After a dead snake goOn works out the moves from those left, not from the refill.
    bool bringsEnoughMoves() const override { return game().hasSnakeDeadLost(); }
    void goOn(Refill refill) override;
    void whenGivenUp() override;
    void leave() override;
};
