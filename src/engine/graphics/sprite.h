// A flat picture: a PNG file, a character of the colour emoji font, or a rounded shape.
//
// content/sprites/coin.svg is the drawing "coin", and headers/league.svg is "headers/league"; the build makes
// a PNG of each. A file Panel.shape describes a RoundedShape, which is drawn at whatever size it is wanted
// and needs no texture. A file hat.emoji holds nothing but the character that shows it.
//
// A file's pixels are read when they are first shown. Once nothing shows them they rest on the graphics card,
// until others that were shown more recently need the room. Drawings are made for a phone 1080 pixels wide;
// for a window of at most half that width the build has them at half the size.
#pragma once

#include "engine/core/asset.h"
#include "engine/graphics/gpu.h"

struct RoundedShape;

class Sprite : public Asset {
public:
    Sprite() = default;
    explicit Sprite(Pixels pixels);
    explicit Sprite(std::shared_ptr<const RoundedShape> shape);
    Sprite(std::string file, Vector2Int size);
    // A character of the emoji font, which may be a sequence; the same one whenever it is asked for. None
    // when there is no such picture.
    static std::shared_ptr<Sprite> emoji(const std::string& character);

    Vector2 size() const { return size_; }  // in pixels
    // Stays on the graphics card as long as the sprite lives.
    const GpuTexture& texture() const;
    // Stays there as long as it is held, and a while longer.
    std::shared_ptr<const GpuTexture> borrowTexture() const;
    // Another thread begins to read the file, for the window will show it soon.
    void expect() const;
    bool hasTexture() const { return !texture_.expired(); }
    static constexpr std::size_t RestingBytes = 24 << 20;  // the room for textures that nothing shows
    const RoundedShape* shape() const { return shape_.get(); }

    FIELDS(Asset)

private:
    GpuTexture readTexture() const;
    bool isTooSmall(const GpuTexture& texture) const;

    std::shared_ptr<const RoundedShape> shape_;
    Vector2 size_;
    std::string file_;
    mutable Pixels pixels_;  // of a sprite without a file, until they are on the graphics card
    mutable std::weak_ptr<const GpuTexture> texture_, borrowed_;
    mutable std::shared_ptr<const GpuTexture> kept_;
};
