// The month's wins as a bar, with a chest at each milestone.
#pragma once

#include "engine/canvas/picture.h"
#include "engine/canvas/text_box.h"
#include "engine/scene/routine.h"
#include "ui/controls/ui_button.h"
#include "ui/tweens/tween_animation.h"

class MonthlyCalendarMilestone final : public Behaviour {
public:
    Ref<TextBox> WinsCountLabel;
    Ref<TweenAnimation> CompleteAnimation;
    FIELDS(Behaviour, WinsCountLabel, CompleteAnimation)

    void Init(std::int32_t wins);
    void SetCompleted(bool isCompleted, bool isAnimated);
};

class MonthlyCalendarProgressView final : public Behaviour {
public:
    Ref<SceneObject> ParticleTarget;
    Ref<TextBox> TotalWinsLabel;
    Ref<Picture> CalendarProgress;
    std::vector<Ref<MonthlyCalendarMilestone>> Milestones;  // the last one marks the end of the bar
    FIELDS(Behaviour, ParticleTarget, TotalWinsLabel, CalendarProgress, Milestones)

    // The first wins take more than their share, or there would be nothing to see of them.
    static float RecalculateFill(std::int32_t wins, std::int32_t days);

    void Initialize(std::int32_t wins);
    Routine PlayProgressAnimation();  // on to the wins that there are

private:
    MonthlyCalendarMilestone& markerOf(std::int32_t milestone) const;

    std::int32_t shownWins_ = 0;
};

// A chest with a button of its own, for a bar whose chests are opened by hand.
class MonthlyCalendarChestView final : public Behaviour {
public:
    Ref<Picture> ChestIcon;
    std::shared_ptr<Sprite> ClosedSprite, OpenedSprite;
    Ref<UiButtonBase> OpenButton;
    Ref<TweenAnimation> ButtonAppearAnimation, IdleAnimation, InfoBubbleAnimation;
    FIELDS(Behaviour, ChestIcon, ClosedSprite, OpenedSprite, OpenButton, ButtonAppearAnimation, IdleAnimation,
           InfoBubbleAnimation)

    Event<> OnOpenClicked;

    void SetOpened(bool isOpened);
    void SetAvailable(bool isAvailable);

protected:
    void whenEnabled() override;
    void whenDisabled() override { OpenButton->RemoveAllClickListeners(); }
    void eachStep() override;
};
