// What obstacles let a player see and hear for a moment.
#pragma once

#include <string_view>

#include "engine/math.h"

// A template of particles, played once in the scene.
void showBurst(std::string_view effect, Vector3 place);
// With a pitch drawn from these two, so that a sound that comes often doesn't tire.
void playObstacleSound(std::string_view sound, float volume, Vector2 pitch = {1, 1});
constexpr Vector2 LivelyPitch{0.7f, 1.3f};
