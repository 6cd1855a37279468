/*
 * Turns boxes, pictures and glyphs into quads of four vertices each. A shape first enters its
 * textures through add(), which lengthens the last part or starts a new one, and then appends its
 * corners through quad(). The quads of all parts thus add up to a quarter of the vertices, in the
 * same order, and a new kind of shape must keep to that.
 */
#include "engine/graphics/painting.h"

static std::uint8_t byteOf(float part) { return std::uint8_t(clamp01(part) * 255 + 0.5f); }

PaintColor::PaintColor(Color color)
    : r(byteOf(color.r)), g(byteOf(color.g)), b(byteOf(color.b)), a(byteOf(color.a)) {}

void Painting::clear() {
    vertices_.clear();
    parts_.clear();
}

// Both textures are checked before anything changes, so a refused run leaves this one as it was.
// Picture A and glyphs G share a run; picture B then needs another.
bool Painting::Part::join(const Part& next) {
    const auto agree = [](const GpuTexture* a, const GpuTexture* b) { return !a || !b || a == b; };
    if (!agree(picture, next.picture) || !agree(glyphs, next.glyphs)) return false;
    if (next.picture) picture = next.picture;
    if (next.glyphs) glyphs = next.glyphs;
    quads += next.quads;
    return true;
}

// Only the last part is tried: joining an earlier one would change what covers what.
void Painting::add(const Part& part) {
    if (parts_.empty() || !parts_.back().join(part)) parts_.push_back(part);
}

void Painting::quad(Rect rect, Rect inside, const PaintVertex& common) {
    constexpr Vector2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (const Vector2 corner : corners) {
        PaintVertex& vertex = vertices_.emplace_back(common);
        vertex.position = rect.min() + rect.size() * corner;
        vertex.inside = inside.min() + inside.size() * corner;
    }
}

// The quad reaches beyond the box by what fades, and by a little for smooth edges.
void Painting::box(Rect rect, const BoxPaint& paint) {
    const bool hasEdge = paint.depth > 0 && paint.edge.a > 0;
    if (paint.top.a <= 0 && paint.bottom.a <= 0 && !hasEdge) return;
    add({nullptr, nullptr, 1});
    PaintVertex common;
    common.half = rect.size() / 2;
    // A box of 100 by 20 with a radius of 30 gets 10, half its shorter side.
    common.radius = std::min({paint.radius, common.half.x, common.half.y});
    common.blur = paint.blur;
    common.ring = paint.ring;
    common.turn = paint.turn;
    common.cut = paint.cut;
    common.depth = paint.depth;
    common.edge = paint.edge;
    const float room = paint.blur + 2;
    const Rect outer{rect.x - room, rect.y - room - paint.depth, rect.width + 2 * room,
                     rect.height + 2 * room + paint.depth};
    const Vector2 center = rect.center();
    // Measured from the box's own centre, not the quad's, which depth moves down. A height of 20,
    // a blur of 4 and a depth of 3 give -19 to 16.
    quad(outer, {outer.x - center.x, outer.y - center.y, outer.width, outer.height}, common);
    // The gradient runs over the box itself, so it is carried on to the quad's corners.
    const auto colorAt = [&](float y) {
        return lerp(paint.bottom, paint.top, rect.height > 0 ? (y - rect.y) / rect.height : 0);
    };
    // Taken only after quad(), since growing the vector may move its vertices.
    PaintVertex* corners = &vertices_[vertices_.size() - 4];
    for (int i = 0; i < 4; ++i) corners[i].color = colorAt(corners[i].position.y);
}

// Textures begin with their uppermost row.
static Rect upright(Rect part) { return {part.x, part.y + part.height, part.width, -part.height}; }

void Painting::picture(Rect rect, const GpuTexture& texture, Rect part, Color top, Color bottom, float turn) {
    add({&texture, nullptr, 1});
    PaintVertex common;
    common.kind = PaintVertex::Picture;
    common.half = part.center();
    common.turn = turn;
    quad(rect, upright(part), common);
    PaintVertex* corners = &vertices_[vertices_.size() - 4];
    for (int i = 0; i < 4; ++i) corners[i].color = i == 1 || i == 2 ? top : bottom;
}

void Painting::silhouette(Rect rect, const GpuTexture& texture, Rect part, Color color) {
    picture(rect, texture, part, color, color);
    // picture() leaves the blur at 0, so 1 marks a silhouette.
    for (std::size_t i = vertices_.size() - 4; i < vertices_.size(); ++i) vertices_[i].blur = 1;
}

void Painting::glyph(Rect rect, const GpuTexture& texture, Rect part, Color color, float edge, float blur) {
    add({nullptr, &texture, 1});
    PaintVertex common;
    common.kind = PaintVertex::Glyph;
    common.half = {edge, blur};
    common.color = color;
    quad(rect, upright(part), common);
}
