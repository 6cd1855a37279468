#include "engine/light.h"

#include "engine/drawing.h"

void SunLight::whenEnabled() { Drawing::light(this); }
void SunLight::whenDisabled() { Drawing::light(nullptr); }
