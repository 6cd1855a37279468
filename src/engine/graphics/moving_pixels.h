// The pictures of an animation file, GIF or WebP, each whole and with its time.
#pragma once

#include "engine/graphics/pixels.h"

struct MovingPixels {
    Pixels pixels;
    float seconds;  // above 0

    // Empty when it is no animation.
    static std::vector<MovingPixels> readFile(const std::string& path);
};
