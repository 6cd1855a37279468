// Little behaviours that the mode's templates put on their objects.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "engine/canvas/ui_group.h"
#include "taptobuild/ui/mode_views.h"
#include "ui/views/effects.h"

namespace TapToBuild {

// Fades in when it is made.
class UiSimpleAppearAnimation final : public Behaviour {
public:
    Ref<UiGroup> Group;
    FIELDS(Behaviour, Group)

protected:
    void whenCreated() override;
};

// An effect that grows out of nothing and shrinks back to it.
class ScaleUpDownEffectView final : public EffectView {
public:
    FIELDS(EffectView)
    void Link(Contexts& contexts, GameEntity& entity) override;

private:
    Tween motion_;
};

// Turns steadily with the clock.
class FlareView final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void eachStep() override;

private:
    float angle_ = 0;
};

class AnimatorFloatRandomizer final : public Behaviour {
public:
    std::string FieldDefinition = "Offset";  // the number of the animator beside it
    Vector2 Randomise{0, 1};                 // from, to
    FIELDS(Behaviour, FieldDefinition, Randomise)

protected:
    void whenCreated() override;
};

// A picture where a screen would be empty, which needs no room of its own: in this object's rectangle, or
// below a list that is shorter than its window.
class FillerView final : public Behaviour {
public:
    Ref<SceneObject> Picture;
    RefOrNone<ScrollArea> List;
    FIELDS(Behaviour, Picture, List)

protected:
    void eachLateStep() override;
};

// Stands on the screen a little below the upper edge of so many rows of the board.
class UiPositionToGridLineSetter final : public IndependentView {
public:
    float GridLines = 0;
    FIELDS(IndependentView, GridLines)

protected:
    void whenStarted() override;
};

}  // namespace TapToBuild
