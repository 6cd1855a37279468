// A flat picture: a PNG file, or a character of the colour emoji font.
//
// content/sprites/coin.png holds the picture "coin". A file coin.emoji instead holds nothing but the
// character that shows it, so an icon costs one line of text until somebody draws it.
#pragma once

#include "engine/asset.h"
#include "engine/gpu.h"

class Sprite : public Asset {
public:
    Sprite() = default;
    explicit Sprite(Pixels pixels);

    Vector2 size() const { return size_; }  // in pixels
    // Goes to the graphics card when it is first asked for.
    const GpuTexture& texture() const;

    FIELDS(Asset)

private:
    Vector2 size_;
    mutable Pixels pixels_;  // until they are there
    mutable GpuTexture texture_;
};
