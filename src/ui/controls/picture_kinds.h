// Pictures with a twist.
#pragma once

#include "engine/canvas/picture.h"

// Leans like a ribbon: its upper edge moves sideways against the lower one, or its right edge upwards.
class SkewedImageUiComponent final : public Picture {
public:
    float SkewFactor = 0;
    bool Horizontal = false;
    bool Sliced = false;           // its sprite has borders; it leans sideways then
    float SliceAdjustment = 1.5f;  // how much further the outer edges of those borders move
    FIELDS(Picture, SkewFactor, Horizontal, Sliced, SliceAdjustment)

protected:
    void bend(std::vector<PaintVertex>& corners) override;
};

// Seen only where the masks above it show nothing: a veil with a hole.
class MaskInverter final : public Picture {
public:
    FIELDS(Picture)

protected:
    void whenCreated() override;
};
