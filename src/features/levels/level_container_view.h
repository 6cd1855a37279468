// Where the board stands in the main scene. What belongs to the level lies below Elements.
#pragma once

#include "engine/mesh_view.h"

class LevelContainerView : public Behaviour {
public:
    Ref<SceneObject> Elements;
    RefOrNone<MeshView> Plate;  // a lighter ground below the snakes
    FIELDS(Behaviour, Elements, Plate)

    // As large as the level; none for levels that are built in space.
    void FitPlate(Vector3 levelSize);

protected:
    void whenCreated() override;
    void whenDestroyed() override;
};
