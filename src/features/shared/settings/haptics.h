// The game's vibrations by name. None is felt while the player has switched them off.
#pragma once

#include "device/vibrator.h"
#include "features/shared/settings/coilvane_config.h"

struct Haptics {
    static void PlaySoft() { Vibrator::play(VibrationPreset::Soft); }
    static void PlayTapToGoFaster() { PlaySoft(); }
    static void PlayButtonTap() { PlaySoft(); }
    static void PlayMedium() { Vibrator::play(VibrationPreset::Medium); }
    static void PlayHeavy() { Vibrator::play(VibrationPreset::Heavy); }
    static void PlayLevelComplete() { Vibrator::play(VibrationPreset::Success); }
    static void PlayCoins() {
        Vibrator::play({.seconds = 0.5,
                        .amplitude = Configs::Coilvane->HapticCoinAmplitude,
                        .frequency = Configs::Coilvane->HapticCoinFrequency});
    }
};
