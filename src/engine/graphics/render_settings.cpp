/*
 * Keeps one shared set of settings, and names the fog kinds in their enum's order.
 */
#include "engine/graphics/render_settings.h"

const char* enumNames(FogKind) { return "Linear, Exponential, ExponentialSquared"; }

RenderSettings& RenderSettings::current() {
    static RenderSettings settings;
    return settings;
}
