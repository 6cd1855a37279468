// Teaches the tap: a hand points at one snake after another, and no other one answers.
#pragma once

#include "components/coilvane.h"
#include "components/coilvane_listeners.h"
#include "ecs/listener_entity.h"
#include "features/puzzle/tutorial/tutorial_manager.h"

// One step. Its marker stays on the head of its snake, whatever size the window has.
class TutorialObject final : public Behaviour {
public:
    Ref<SceneObject> Marker;
    std::int32_t snakeID = -1;
    FIELDS(Behaviour, Marker, snakeID)

    SnakeController* snake() const;  // none when it isn't on the board
    void Activate() { object().active(true); }
    void Deactivate() { object().active(false); }

protected:
    void eachLateStep() override;
    void whenDisabled() override;

private:
    Ref<SnakeController> lit_;
};

class ClickTutorial final : public Tutorial, public IAnySnakeTappedListener {
public:
    std::vector<Ref<TutorialObject>> tutorialObjects;
    float tutorialTime = 0.7f, tutorialPause = 0.2f;  // seconds of a pulse, and after it
    std::int32_t levelToShow = 1;
    FIELDS(Tutorial, tutorialObjects, tutorialTime, tutorialPause, levelToShow)

    bool ShouldShowTutorial(std::int32_t level) const override { return level == levelToShow; }
    void StartTutorial() override;
    void NextTutorialStep() override;
    void TryCloseTutorial() override;
    void OnAnySnakeTapped(CoilvaneEntity& entity, const Ref<SnakeController>& snake) override;

protected:
    void eachStep() override;
    void whenDestroyed() override { endStep(); }

private:
    void beginStep();
    void endStep();
    void point();

    std::size_t currentStep_ = 0;
    Ref<TutorialObject> step_;  // while it runs
    Vector3 markerSize_;
    Tween pulse_;
    ListenerEntity<CoilvaneEntity> listener_;
};
