// What obstacles let a player see and hear for a moment.
#pragma once

#include <string>
#include <vector>

#include "engine/sound/sound.h"

using SoundClips = std::vector<std::shared_ptr<SoundAsset>>;
std::shared_ptr<SoundAsset> anyOf(const SoundClips& clips);

void showBurst(std::string effect, Vector3 place);
// What is heard often is quiet, and has another pitch each time so that it doesn't tire.
void playObstacleSound(std::shared_ptr<SoundAsset> clip, Vector2 pitch = {0.7f, 1.3f});
// What happens once: a lock opens, a bomb goes off.
void playEventSound(std::shared_ptr<SoundAsset> clip, float volume, float pitch = 1);
