/*
 * Hands suns on to the drawing, but lists lamps here, so that disabling the latest brings back the
 * one enabled before.
 */
#include "engine/render/light.h"

#include "engine/render/drawing.h"

static std::vector<const LampLight*> lamps;

void SunLight::whenEnabled() { Drawing::add(*this); }
void SunLight::whenDisabled() { Drawing::remove(*this); }

void LampLight::whenEnabled() { lamps.push_back(this); }
void LampLight::whenDisabled() { std::erase(lamps, this); }
const LampLight* LampLight::shown() { return lamps.empty() ? nullptr : lamps.back(); }
