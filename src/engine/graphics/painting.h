// What a graphic looks like: rounded boxes, pictures and glyphs as quads, in the order in which they cover
// each other.
//
// All three are drawn from what stands in the vertices, so a whole canvas goes to the graphics card at
// once. Boxes and glyphs are distance fields: crisp at any size, with soft edges for free.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/math.h"

class GpuTexture;

struct PaintColor {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    PaintColor() = default;
    PaintColor(Color color);
};

struct PaintVertex {
    enum Kind : std::uint8_t { Box, Picture, Glyph };

    Vector2 position;
    Vector2 inside;  // from the centre of a box; or in the texture
    Vector2
        half;  // half a box's size; a picture's centre; for a glyph, where its edge lies and how soft it is
    Vector2 cut;  // a box is seen only where itself, moved by this much, would be
    float radius = 0, blur = 0, ring = 0, turn = 1;
    float depth = 0, kind = Box;
    PaintColor color, edge;
};

struct BoxPaint {
    Color top, bottom;
    float radius = 0;
    float blur = 0;   // how far the edge fades, half inwards and half outwards
    float ring = 0;   // when set, only a line of this width along the inside of the edge
    float turn = 1;   // the part of a full turn that is seen, clockwise from above
    Vector2 cut;      // seen only where the same box, moved by this much, would be
    float depth = 0;  // how thick it stands on the canvas, seen below it in the colour of its edge
    Color edge;
};

class Painting {
public:
    // A run of quads that needs these textures; none: any will do.
    struct Part {
        const GpuTexture* picture = nullptr;
        const GpuTexture* glyphs = nullptr;
        std::size_t quads = 0;

        // Takes the other run in when one set of textures serves both.
        bool join(const Part& next);
    };

    void clear();
    void box(Rect rect, const BoxPaint& paint);
    // Of a texture's part, whose rows count from the top.
    void picture(Rect rect, const GpuTexture& texture, Rect part, Color top, Color bottom, float turn = 1);
    // Its outline alone, softened, in one colour.
    void silhouette(Rect rect, const GpuTexture& texture, Rect part, Color color);
    // The same for glyphs. `edge` is the distance that counts as the outline, 0.5 being the letter's own.
    void glyph(Rect rect, const GpuTexture& texture, Rect part, Color color, float edge = 0.5f,
               float blur = 0);

    // Four corners a quad: bottom left, top left, top right, bottom right.
    std::vector<PaintVertex>& vertices() { return vertices_; }
    const std::vector<PaintVertex>& vertices() const { return vertices_; }
    const std::vector<Part>& parts() const { return parts_; }

private:
    void quad(Rect rect, Rect inside, const PaintVertex& common);
    void add(const Part& part);

    std::vector<PaintVertex> vertices_;
    std::vector<Part> parts_;
};
