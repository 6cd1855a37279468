/*
 * Plays a sound through a pooled source at the given volume.
 */
#include "taptobuild/ui/effects_config.h"

#include "framework/audio/audio.h"

void TapToBuild::playSound(const Sound& sound, float volume) {
    if (sound) CreatePooledAudio(audio(), sound).AddVolume(volume);
}
