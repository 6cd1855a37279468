// What the snake game runs from the moment in which it is switched in. Its board and all that is played on it
// come with the main scene, and so does the list of their features.
#pragma once

#include "ecs/systems.h"

class GameFeatures final : public Feature {
public:
    GameFeatures();
};

// Stands in the main scene and tells that it is there, after one more pass of the rules.
class GameBarrier final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void whenStarted() override;
};

class GameWrapperFeature final : public Feature {
public:
    GameWrapperFeature();
};
