#include "engine/render/light.h"

#include "engine/render/drawing.h"

void SunLight::whenEnabled() { Drawing::add(*this); }
void SunLight::whenDisabled() { Drawing::remove(*this); }
