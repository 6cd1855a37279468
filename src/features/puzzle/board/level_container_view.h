// Where the board stands in the main scene. What belongs to the level lies below Elements.
#pragma once

#include "engine/render/backdrop.h"

// A backdrop with a framed board on it, which has its usual size in the middle of the window unless the level
// needs more.
class FramedBoard final : public Backdrop {
public:
    std::shared_ptr<Sprite> Frame;
    Vector2 Inside;  // the size of the field, in pixels of that picture and around its middle
    Vector3 levelSize;
    FIELDS(Backdrop, Frame, Inside)

protected:
    void whenEnabled() override;
    void paint(Painting& painting, Vector2 window) override;

private:
    Vector2 pixelsOfLevel() const;
};

class LevelContainerView : public Behaviour {
public:
    Ref<SceneObject> Elements;
    Ref<FramedBoard> Floor;
    FIELDS(Behaviour, Elements, Floor)

    // What has no size has no floor: an empty board, a level in space.
    void layFloor(Vector3 levelSize);

protected:
    void whenCreated() override;
    void whenDestroyed() override;
};
