// What a game wants of the whole scene: its light, its fog, and how things fall.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "engine/graphics/render_settings.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"

struct PrefabLightingConfig : Config {
    bool UseDirectionalLight = false;  // or else light comes from behind whoever looks
    Color AmbientColor = RenderSettings().ambientColor;
    bool Fog = false;
    Color FogColor = RenderSettings().fogColor;
    FogKind FogMode = RenderSettings().fogKind;
    float Density = RenderSettings().fogDensity;
    float FogStart = RenderSettings().fogStart, FogEnd = RenderSettings().fogEnd;
    float ReflectionIntensity = RenderSettings().reflectionIntensity;
    FIELDS(Config, UseDirectionalLight, AmbientColor, Fog, FogColor, FogMode, Density, FogStart, FogEnd,
           ReflectionIntensity)
};

struct PrefabPhysicsConfig : Config {
    Vector3 Gravity3D{0, -9.81f, 0};
    Vector2 Gravity2D{0, -9.81f};
    FIELDS(Config, Gravity3D, Gravity2D)
};

namespace Configs {
inline constexpr ConfigOf<PrefabLightingConfig> Lighting{};
inline constexpr ConfigOf<PrefabPhysicsConfig> Physics{};
}  // namespace Configs

class LightingFeature final : public Feature {
public:
    explicit LightingFeature(Contexts& contexts);
};

class PhysicsFeature final : public Feature {
public:
    PhysicsFeature();
};
