// Where the board stands in the main scene. What belongs to the level lies below Elements.
#pragma once

#include "engine/render/mesh_view.h"

class LevelContainerView : public Behaviour {
public:
    Ref<SceneObject> Elements;
    Ref<MeshView> Plate, Ground;  // a lighter field below the snakes, and where their shadows fall
    FIELDS(Behaviour, Elements, Plate, Ground)

    // A plate as large as the level. What has no size has no floor: an empty board, a level in space.
    void LayFloor(Vector3 levelSize);

protected:
    void whenCreated() override;
    void whenDestroyed() override;
};
