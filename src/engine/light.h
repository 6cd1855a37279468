// The light that falls on the whole scene, along its object's forward direction. Without one in the scene a
// default light comes from the upper left.
#pragma once

#include "engine/behaviour.h"

class SunLight : public Behaviour {
public:
    Color color{0.5f, 0.5f, 0.48f};
    float shadowStrength = 0.5f;  // 0: throws none

    FIELDS(Behaviour, color, shadowStrength)

protected:
    void whenEnabled() override;
    void whenDisabled() override;
};
