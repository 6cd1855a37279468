// A flat picture: a PNG file, a character of the colour emoji font, or a rounded shape.
//
// content/sprites/coin.png holds the picture "coin". A file coin.emoji instead holds nothing but the
// character that shows it, so an icon costs one line of text until somebody draws it. A file Panel.shape
// describes a RoundedShape, which is drawn at whatever size it is wanted and needs no texture.
#pragma once

#include "engine/core/asset.h"
#include "engine/graphics/gpu.h"

struct RoundedShape;

class Sprite : public Asset {
public:
    Sprite() = default;
    explicit Sprite(Pixels pixels);
    explicit Sprite(std::shared_ptr<const RoundedShape> shape);
    // A character of the emoji font, which may be a sequence; the same one whenever it is asked for. None
    // when there is no such picture.
    static std::shared_ptr<Sprite> emoji(const std::string& character);

    Vector2 size() const { return size_; }  // in pixels
    // Goes to the graphics card when it is first asked for.
    const GpuTexture& texture() const;
    const RoundedShape* shape() const { return shape_.get(); }

    FIELDS(Asset)

private:
    std::shared_ptr<const RoundedShape> shape_;
    Vector2 size_;
    mutable Pixels pixels_;  // until they are there
    mutable GpuTexture texture_;
};
