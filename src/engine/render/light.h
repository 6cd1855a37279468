// The light that falls on the whole scene, along its object's forward direction. Without one in the scene a
// default light comes from the upper left; of several the latest shines.
#pragma once

#include "engine/scene/behaviour.h"

class SunLight : public Behaviour {
public:
    static constexpr Color UsualColor{0.5f, 0.5f, 0.48f};
    static constexpr float UsualShadows = 0.5f;

    Color color = UsualColor;
    float intensity = 1;
    float shadowStrength = UsualShadows;  // 0: throws none

    FIELDS(Behaviour, color, intensity, shadowStrength)

protected:
    void whenEnabled() override;
    void whenDisabled() override;
};
