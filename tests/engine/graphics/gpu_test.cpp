/*
 * Draws into a small offscreen target, reads the pixels back and checks their colours, then loads
 * a sprite for one emoji. This covers the way from vertices through shader, clipping area and
 * target to pixels in memory.
 */
#include "engine/graphics/gpu.h"

#include "engine/graphics/sprite.h"

// Draws one triangle over the lower left half of a small target, cut off at its lowest row.
TEST(Gpu, DrawsWithoutADisplay) {
    GpuShader shader(
        "layout(location = 0) in vec2 at; layout(location = 1) in vec4 color; out vec4 tint;"
        "void main() { gl_Position = vec4(at, 0.0, 1.0); tint = color; }",
        "in vec4 tint; uniform vec4 light; out vec4 result; void main() { result = tint * light; }");
    // Two floats followed by four bytes, the same layout that the mesh below is told; both have to
    // change together.
    struct Vertex {
        Vector2 at;
        std::uint8_t color[4];
    };
    // The long edge runs along x + y = 2 and touches the corner (1, 1), so the triangle covers the
    // whole target and only the area limits the drawing.
    const Vertex corners[] = {
        {{-1, -1}, {255, 255, 255, 255}}, {{-1, 3}, {255, 255, 255, 255}}, {{3, -1}, {255, 255, 255, 255}}};
    const std::uint32_t triangle[] = {0, 1, 2};
    GpuMesh mesh{2, GpuMesh::Bytes};
    mesh.vertices(corners, sizeof corners);
    mesh.triangles(triangle);
    const GpuTarget target({4, 4}, {});
    Gpu::drawOn(target);
    Gpu::clear({0, 0, 1, 1});
    Gpu::area({0, 1, 4, 3});
    shader.set("light", Color{1, 0, 0, 1});
    Gpu::draw(mesh, shader, {.sides = GpuState::Front});

    Pixels drawn = target.read();
    // White corners times the light (1, 0, 0, 1) give red. Row 3 lies outside the area and keeps
    // the blue of the clear.
    EXPECT_EQ(drawn.at(0, 0)[0], 255);
    EXPECT_EQ(drawn.at(0, 3)[0], 0) << "the lowest row is the last one";
    EXPECT_EQ(drawn.at(0, 3)[2], 255);
}

TEST(Sprite, ShowsACharacterOfTheEmojiFont) {
    const auto coin = Sprite::emoji("🪙");
    ASSERT_TRUE(coin);
    EXPECT_GT(coin->size().x, 100);
    EXPECT_TRUE(coin->texture());
}
