// What lights solid bodies, along its object's forward direction. Of several of a kind the latest shines.
#pragma once

#include "engine/scene/behaviour.h"

class SceneLight : public Behaviour {
public:
    Color color;
    float intensity = 1;
    Color shine() const { return color * Color(intensity, intensity, intensity); }

    FIELDS(Behaviour, color, intensity)
};

// Falls on the whole scene. Without one a default light comes from the upper left.
class SunLight : public SceneLight {
public:
    static constexpr Color UsualColor{0.5f, 0.5f, 0.48f};
    static constexpr float UsualShadows = 0.5f;

    SunLight() { color = UsualColor; }
    float shadowStrength = UsualShadows;  // 0: throws none

    FIELDS(SceneLight, shadowStrength)

protected:
    void whenEnabled() override;
    void whenDisabled() override;
};

// Adds its light to the sun's, where it reaches. It throws no shadows.
class LampLight final : public SceneLight {
public:
    float range = 10;
    float spotAngle = 360;  // degrees, from edge to edge of its cone

    static const LampLight* shown();  // none: it's off

    FIELDS(SceneLight, range, spotAngle)

protected:
    void whenEnabled() override;
    void whenDisabled() override;
};
