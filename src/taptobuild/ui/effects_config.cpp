#include "taptobuild/ui/effects_config.h"

#include "framework/audio/audio.h"

void TapToBuild::playSound(const Sound& sound) {
    if (sound) CreatePooledAudio(audio(), sound);
}
