// The tutorials that play on the board, in the order in which they come, each at its level and only once.
//
// How many the player has finished is kept; one that was left before its end counts as well.
#pragma once

#include "engine/core/event.h"
#include "engine/scene/behaviour.h"

class Tutorial : public Behaviour {
public:
    Event<> OnTutorialCompleted;

    virtual bool ShouldShowTutorial(std::int32_t level) const = 0;
    virtual void StartTutorial() = 0;
    virtual void NextTutorialStep() = 0;
    virtual void TryCloseTutorial() = 0;  // nothing unless it runs

    FIELDS(Behaviour)
};

class TutorialManager final : public Behaviour {
public:
    std::vector<Ref<Tutorial>> tutorials;
    FIELDS(Behaviour, tutorials)

    // Starts the next one if the level with this id is its own.
    void TryTutorial(std::int32_t level);
    void TryCloseTutorial();

protected:
    void whenCreated() override;
    void whenDestroyed() override;

private:
    void OnTutorialCompleted();
    void forget();

    Ref<Tutorial> current_;
};
