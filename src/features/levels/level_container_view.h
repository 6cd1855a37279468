// Where the board stands in the main scene. What belongs to the level lies below Elements.
#pragma once

#include "engine/behaviour.h"

class LevelContainerView : public Behaviour {
public:
    Ref<SceneObject> Elements;
    FIELDS(Behaviour, Elements)

protected:
    void whenCreated() override;
    void whenDestroyed() override;
};
