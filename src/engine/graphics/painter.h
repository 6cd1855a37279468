// Sends the quads of a canvas to the graphics card.
#pragma once

#include <optional>
#include <vector>

#include "engine/graphics/gpu.h"
#include "engine/graphics/painting.h"

class Material;

class Painter {
public:
    // Quads that share their textures and their state.
    struct Run {
        Painting::Part part;
        GpuState state;
        std::optional<Rect> clip;  // in pixels
        const Material* material = nullptr;
    };

    // Quads in pixels, kept on the card until the next fill.
    void fill(const std::vector<PaintVertex>& vertices);
    void draw(const std::vector<Run>& runs);
    // The same for something in the scene, seen through a camera.
    void draw(const std::vector<Run>& runs, const Matrix4& toScreen);

    // Which of its copies a picture is read from that fills so many pixels.
    static int copyFor(const GpuTexture& picture, Vector2 pixels);

private:
    void draw(const std::vector<Run>& runs, const Matrix4& toScreen, bool isInPixels);
    // The simplest shader that can draw a quad.
    enum class Brush : std::uint8_t { Fill, Box, Picture, Glyph, BoxMark, Any };
    static Brush brushFor(const PaintVertex* quad);

    struct Quad {
        Brush brush;
        std::uint64_t print;  // the same for all that look the same
        Rect place;
        Vector2 wholePicture;  // how large all of it would be
    };
    std::vector<Quad> quads_;
    GpuMesh mesh_{2, 2, 4, 4, 2, GpuMesh::Bytes, GpuMesh::Bytes};
    std::size_t room_ = 0;  // on the card, in quads
};
