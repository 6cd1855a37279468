// A lost level, and three steps to leave it: the first offers to go on for coins, the second asks whether the
// player really means to give up, the last one begins anew.
//
// Going on costs more each time that it was for the same reason, up to three times as much.
#pragma once

#include "features/flow/popups/choice_popup.h"
#include "features/shared/levels/level_kind.h"
#include "ui/tweens/tween_animation.h"

enum class LevelFailReason : std::int32_t { OutOfMoves, SnakeTrapped, Timeout };
inline const char* enumNames(LevelFailReason) { return "OutOfMoves, SnakeTrapped, Timeout"; }

struct FailStep : Record {
    std::vector<Ref<SceneObject>> Enabled, Disabled;
    RefOrNone<TweenAnimation> Animation;
    FIELDS(Record, Enabled, Disabled, Animation)
};

class CoilvaneLevelFailPopupViewV2 : public ChoicePopupView {
public:
    Ref<UiLabel> Title, Loss;
    Ref<TextBox> SnakesLeft, Description, MovesLabel, TimeLabel, PriceLabel;
    Ref<SceneObject> OutOfMoves, Caught, OutOfTime;  // the picture for each reason
    Ref<UiButtonBase> CloseButton, ReviveButton, TryAgainButton;
    std::vector<FailStep> Steps;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

    FIELDS(ChoicePopupView, Title, Loss, SnakesLeft, Description, MovesLabel, TimeLabel, PriceLabel,
           OutOfMoves, Caught, OutOfTime, CloseButton, ReviveButton, TryAgainButton, Steps)

protected:
    virtual std::string CurrentLevelType() const { return LevelKind::Normal; }
    virtual std::int32_t GetContinuePrice() const;
    virtual void Revive();
    virtual void GrantRetryReward();
    virtual std::string GetCurrentLevel() const;  // the title of the last step
    virtual void Leave();                         // past the last step
    virtual void RestartLevel();

private:
    void describe();
    void showStep();
    void Next();

    LevelFailReason reason_ = LevelFailReason::OutOfMoves;
    std::int32_t price_ = 0, moves_ = 0, seconds_ = 0;  // the offer as it was shown
    std::size_t step_ = 0;
};
