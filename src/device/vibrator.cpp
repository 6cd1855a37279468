/*
 * Moves nothing itself: it hands each vibration that can be felt to the listeners of felt(),
 * unless switched off.
 */
#include "device/vibrator.h"

static bool isEnabled = true;

void Vibrator::play(VibrationPreset preset) {
    // The rows must follow the order of VibrationPreset.
    static constexpr Vibration presets[] = {
        {0.04, 0.47f, 0.5f}, {0.04, 0.25f, 0.2f}, {0.06, 0.7f, 0.5f}, {0.08, 1, 0.5f}, {0.2, 0.8f, 0.7f}};
    play(presets[int(preset)]);
}

void Vibrator::play(Vibration vibration) {
    if (isEnabled && vibration.seconds > 0 && vibration.amplitude > 0) felt()(vibration);
}

void Vibrator::enabled(bool enabled) { isEnabled = enabled; }

Event<const Vibration&>& Vibrator::felt() {
    static Event<const Vibration&>& event = *new Event<const Vibration&>;
    return event;
}
