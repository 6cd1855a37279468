// A snake in the little scenes that explain what is new on a board. It looks like a real one, but knows no
// rules: it lies at the beginning of its path and does what its part says, when that says so.
#pragma once

#include "engine/splines/spline_mesh.h"
#include "features/puzzle/snakes/snake_head.h"
#include "features/shared/skins/snake_skin.h"

struct ActingMove final : Record {
    float At = 0;  // seconds after the scene began
    float By = 0;  // along the path; below 0 back again
    bool IsTapped = true, Bumps = false, Dies = false;
    FIELDS(Record, At, By, IsTapped, Bumps, Dies)
};

class ActingSnake final : public Behaviour {
public:
    Ref<SplineMesh> Body;
    Ref<SceneObject> Finger;
    std::shared_ptr<SnakeSkin> Skin;
    ColorEnum Color = ColorEnum::Green;
    float Length = 12, Speed = 20;
    std::vector<ActingMove> Moves;
    std::vector<Ref<SplinePositioner>> Riders;
    FIELDS(Behaviour, Body, Finger, Skin, Color, Length, Speed, Moves, Riders)

protected:
    void whenCreated() override;
    void whenStarted() override;

private:
    void lieAt(float tail);
    void tap();
    void react(const ActingMove& move);

    Ref<SnakeHead> head_;
};
