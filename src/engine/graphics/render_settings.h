// What the whole scene has in common when it is drawn.
#pragma once

#include "engine/base/math.h"

enum class FogKind : std::uint8_t { Linear, Exponential, ExponentialSquared };
const char* enumNames(FogKind);

struct RenderSettings {
    Color ambientColor{0.62f, 0.63f, 0.66f};
    float reflectionIntensity = 1;  // how bright the sky stands in what is glossy
    bool fog = false;
    Color fogColor = Color::hex(0x7fd8d0);
    FogKind fogKind = FogKind::ExponentialSquared;
    float fogDensity = 0.01f;
    float fogStart = 0, fogEnd = 300;  // of linear fog

    static RenderSettings& current();
};
