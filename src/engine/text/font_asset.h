// A typeface whose letters are kept as distance fields: crisp at any size, with outlines and shadows for
// free.
//
// Measures are in ems, the size of the type, from the pen's place on the base line. Whatever the font lacks
// is taken from the fonts for other scripts, and pictures from the emoji font. The files come
// with the system, and the build links them into content/fonts/ beside the program.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/sprite.h"

// One step of the pen.
struct ShapedGlyph {
    const class FontAsset* font = nullptr;  // none for a picture
    const Sprite* picture = nullptr;
    std::uint32_t glyph = 0;
    std::uint32_t start = 0;  // the first byte of the text that it shows
    float advance = 0;
    Vector2 offset;
    bool isRightToLeft = false;
};

class FontAsset final : public Asset {
public:
    explicit FontAsset(const std::string& file);
    ~FontAsset() override;

    float lineHeight() const { return lineHeight_; }
    // From the base line up to where a line's box ends, so that capitals stand in the middle of the box.
    float ascent() const { return (capitals_ + lineHeight_) / 2; }
    bool has(char32_t character) const;

    // Letters in the order in which they are read.
    void shape(std::string_view text, std::vector<ShapedGlyph>& glyphs) const;

    // Where a letter's quad lies, and its distance field: 0.5 at the outline, 0 or 1 as far as Reach from it.
    static constexpr float Reach = 10.0f / 64;
    struct Face {
        Rect box;
        const GpuTexture* page = nullptr;  // none for a space
        Rect part;
    };
    const Face& face(std::uint32_t glyph) const;

    FIELDS(Asset)

private:
    struct Engine;
    void shapeRun(std::string_view text, std::uint32_t start, std::vector<ShapedGlyph>& glyphs) const;

    std::unique_ptr<Engine> engine_;
    float lineHeight_ = 1.2f, capitals_ = 0.7f;
};
