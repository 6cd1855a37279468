// Hands a gradient to a material as numbered values, for looks that blend more than two colours.
#pragma once

#include "engine/core/gradient.h"
#include "engine/graphics/material.h"

struct SpriteGradient {
    // The first eight keys count. A slot without a key has the time -1 and a colour that nobody overlooks.
    static void SetGradient(const Gradient& gradient, Material& material);
};
