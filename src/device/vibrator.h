// Short vibrations. A desktop can't vibrate, so what the player would feel is told to whoever wants to know.
#pragma once

#include "engine/core/event.h"

enum class VibrationPreset { Light, Soft, Medium, Heavy, Success };

struct Vibration {
    double seconds = 0;
    float amplitude = 1;  // 0 to 1
    float frequency = 1;  // 0: dull, 1: sharp
};

class Vibrator {
public:
    static void play(VibrationPreset preset);
    static void play(Vibration vibration);
    static void vibrate(int milliseconds) { play(Vibration{milliseconds / 1000.0}); }

    static void enabled(bool enabled);  // off: nothing is felt
    static Event<const Vibration&>& felt();
};
