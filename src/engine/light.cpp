/*
 * Hands the light to Drawing while it is enabled.
 */
#include "engine/light.h"

#include "engine/drawing.h"

void SunLight::whenEnabled() { Drawing::add(*this); }
void SunLight::whenDisabled() { Drawing::remove(*this); }
