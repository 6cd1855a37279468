/*
 * Draws boxes, pictures and letters as quads, each with the simplest of six shader variants that
 * can show it. fill() comes first: it sends the vertices and notes each quad's brush, print, place
 * and picture scale. draw() then walks the runs, which take these quads one after another in the
 * same order, and joins neighbours that are drawn alike into one call. Groups for which
 * Redrawing::within() says no are left out; the prints of the others are reported to it.
 */
#include "engine/graphics/painter.h"

#include "engine/graphics/material.h"
#include "engine/graphics/redrawing.h"
#include "engine/platform/window.h"

// Values that are the same all over a quad. Those of letters are blended all the same: software draws exact
// rectangles faster, but only without flat values, and letters stand on large pictures in the scene.
static constexpr std::string_view FlatText = R"(
#if BRUSH == 3
#define FLAT
#else
#define FLAT flat
#endif
)";

// Each out must be declared alike in FragmentText, FLAT included. Both texts get the same BRUSH,
// so FLAT means the same in both.
static constexpr std::string_view VertexText = R"(
layout(location = 0) in vec2 a_position;
layout(location = 1) in vec2 a_inside;
layout(location = 2) in vec4 a_half;
layout(location = 3) in vec4 a_form;
layout(location = 4) in vec2 a_kind;
layout(location = 5) in vec4 a_color;
layout(location = 6) in vec4 a_edge;
uniform mat4 u_toScreen;
out vec2 v_inside;
out vec4 v_color;
FLAT out vec4 v_half;
FLAT out vec4 v_form;
FLAT out vec2 v_kind;
FLAT out vec4 v_edge;

void main() {
    gl_Position = u_toScreen * vec4(a_position, 0.0, 1.0);
    v_inside = a_inside;
    v_half = a_half;
    v_form = a_form;
    v_kind = a_kind;
    v_color = a_color;
    v_edge = a_edge;
}
)";

// A box covers what lies inside its distance field; its edge is the same box drawn longer downwards and seen
// only where the face isn't.
//
// A driver that draws in software runs every branch for every pixel. So the text is compiled once for each
// brush, with BRUSH set to its number, and only the last one can do everything.
static constexpr std::string_view FragmentText = R"(
precision highp float;
in vec2 v_inside;
in vec4 v_color;
FLAT in vec4 v_half;
FLAT in vec4 v_form;
FLAT in vec2 v_kind;
FLAT in vec4 v_edge;
uniform sampler2D u_picture;
uniform sampler2D u_glyphs;
uniform float u_cut;
uniform float u_gray;
uniform vec4 u_overlay;
uniform vec2 u_offset;
uniform float u_shine;
out vec4 color;

float boxDistance(vec2 point, vec2 halfSize, float radius) {
    vec2 corner = abs(point) - halfSize + radius;
    return min(max(corner.x, corner.y), 0.0) + length(max(corner, 0.0)) - radius;
}

// What is seen of a full turn, clockwise from above.
float turned(vec2 from, float pixel) {
    if (v_form.w >= 1.0) return 1.0;
    float beyond = (fract(atan(from.x, from.y) / 6.2831853) - v_form.w) * 6.2831853 * length(from);
    return clamp(0.5 - beyond / pixel, 0.0, 1.0);
}

vec4 box() {
    float radius = v_form.x, blur = v_form.y, ring = v_form.z, depth = v_kind.x;
    float pixel = max(fwidth(v_inside.y) + fwidth(v_inside.x), 0.0001) * 0.5;
    vec2 halfSize = v_half.xy, cut = v_half.zw;
    float distance = boxDistance(v_inside, halfSize, radius);
    if (cut != vec2(0.0)) distance = max(distance, boxDistance(v_inside - cut, halfSize, radius));
    if (ring > 0.0) distance = abs(distance + ring * 0.5) - ring * 0.5;
    float face = blur > 0.0 ? smoothstep(blur, -blur, distance) : clamp(0.5 - distance / pixel, 0.0, 1.0);
#if BRUSH == 5
    face *= turned(v_inside, pixel);
#endif
    vec4 result = vec4(v_color.rgb, 1.0) * v_color.a * face;
    if (depth > 0.0) {
        float under = boxDistance(v_inside + vec2(0.0, depth * 0.5), halfSize + vec2(0.0, depth * 0.5), radius);
        float seen = clamp(0.5 - under / pixel, 0.0, 1.0) * (1.0 - face);
        result += vec4(v_edge.rgb, 1.0) * v_edge.a * seen;
    }
    return result;
}

// A coarse copy of the picture is blurred already. It fades out before its quad would cut it off.
vec4 silhouette() {
    vec2 room = smoothstep(0.0, 0.14, min(v_inside, 1.0 - v_inside));
    return vec4(v_color.rgb, 1.0) * v_color.a * texture(u_picture, v_inside, 2.5).a * room.x * room.y;
}

vec4 picture() {
    if (v_form.y > 0.0) return silhouette();
    vec2 from = (v_inside - v_half.xy) * vec2(1.0, -1.0);
    return texture(u_picture, v_inside + u_offset, -0.25) * vec4(v_color.rgb, 1.0) * v_color.a * turned(from, max(fwidth(from.x), 0.0001));
}

vec4 glyph() {
    float distance = texture(u_glyphs, v_inside).r;
    float soft = max(fwidth(distance) * 0.7, 0.0001) + v_half.y;
    return vec4(v_color.rgb, 1.0) * v_color.a * smoothstep(v_half.x - soft, v_half.x + soft, distance);
}

// What a material asks for beyond the vertices.
vec4 dressed(vec4 color) {
    color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), u_gray);
    color.rgb = mix(color.rgb, u_overlay.rgb * color.a, u_overlay.a);
    vec2 place = v_kind.y < 0.5 ? v_inside / v_half.xy * vec2(0.5, 0.12) + 0.5 : vec2(v_inside.x, 0.5);
    float glint = v_form.y > 0.0 ? 0.0 : smoothstep(0.09, 0.0, abs(place.x + place.y - 0.5 - u_shine));
    color.rgb += vec3(0.55) * glint * color.a;
    return color;
}

void main() {
#if BRUSH == 0
    color = vec4(v_color.rgb, 1.0) * v_color.a;
#elif BRUSH == 1
    color = box();
#elif BRUSH == 2
    color = texture(u_picture, v_inside, -0.25) * vec4(v_color.rgb, 1.0) * v_color.a;
#elif BRUSH == 3
    color = glyph();
#elif BRUSH == 4
    color = box();
    if (color.a < 0.5) discard;
#else
    if (v_kind.y < 0.5) color = box();
    else if (v_kind.y < 1.5) color = picture();
    else color = glyph();
    color = dressed(color);
    if (color.a < u_cut) discard;
#endif
}
)";

// A sharp rectangle as large as the window, such as the veil behind a popup, has no edge worth smoothing.
Painter::Brush Painter::brushFor(const PaintVertex* quad) {
    // The first corner speaks for the whole quad, so all four must agree in kind, turn, radius,
    // blur, ring and cut.
    const PaintVertex& first = quad[0];
    // Comes before the test of turn, because glyph() pays no heed to a turn.
    if (first.kind == float(PaintVertex::Glyph)) return Brush::Glyph;
    // Only the last brush can show part of a turn, of a box as of a picture. It is also the only
    // one with silhouette(), which blurred pictures need.
    if (first.turn < 1) return Brush::Any;
    if (first.kind == float(PaintVertex::Picture)) return first.blur > 0 ? Brush::Any : Brush::Picture;
    const bool isSharp = first.radius == 0 && first.blur == 0 && first.ring == 0 && first.cut == Vector2{};
    // Corner 2 lies opposite corner 0. Both must lie strictly outside the window, so that no
    // smoothed edge is seen: with 800 by 600 pixels, a quad from (-1, -1) to (801, 601) is a Fill,
    // but one from (0, 0) to (800, 600) is a Box.
    const Vector2 far = quad[2].position - Vector2{float(Window::size().x), float(Window::size().y)};
    return isSharp && first.position.x < 0 && first.position.y < 0 && far.x > 0 && far.y > 0 ? Brush::Fill
                                                                                             : Brush::Box;
}

// Looks at all four corners, since in a turned or mirrored quad the first needn't be the lowest.
static Rect placeOf(const PaintVertex* quad) {
    Vector2 min = quad[0].position, max = min;
    for (int i = 1; i < 4; ++i) {
        const Vector2 corner = quad[i].position;
        min = {std::min(min.x, corner.x), std::min(min.y, corner.y)};
        max = {std::max(max.x, corner.x), std::max(max.y, corner.y)};
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// How large the whole picture would be at the scale of this quad, which may show only a part of
// it. A quad of 100 by 50 that shows half the width and a quarter of the height gives 200 by 200.
// The lower bound keeps a quad that shows no width or height of the picture from dividing by zero.
static Vector2 wholePictureOf(const PaintVertex* quad) {
    const PaintVertex &corner = quad[0], &above = quad[1], &beside = quad[3];
    const Vector2 size{length(beside.position - corner.position), length(above.position - corner.position)};
    const Vector2 part{std::abs(beside.inside.x - corner.inside.x),
                       std::abs(above.inside.y - corner.inside.y)};
    return size / Vector2{std::max(part.x, 1e-6f), std::max(part.y, 1e-6f)};
}

int Painter::copyFor(const GpuTexture& picture, Vector2 pixels) {
    constexpr float Least = 0.866f;  // pixels of the copy for each that is filled, and at most twice as many
    const Vector2 size{float(picture.size().x), float(picture.size().y)};
    const float shrinking = std::max(size.x / std::max(pixels.x, 1.0f), size.y / std::max(pixels.y, 1.0f));
    return std::max(0, std::ilogb(shrinking / Least));
}

void Painter::fill(const std::vector<PaintVertex>& vertices) {
    quads_.clear();
    // Four vertices make a quad, so their number must be a multiple of four.
    for (std::size_t i = 0; i < vertices.size(); i += 4) {
        // The print is a hash of the raw bytes of all four vertices, so any change in position,
        // colour or form is likely to change it.
        const std::string_view bytes(reinterpret_cast<const char*>(&vertices[i]), 4 * sizeof(PaintVertex));
        quads_.push_back({brushFor(&vertices[i]), std::hash<std::string_view>()(bytes), placeOf(&vertices[i]),
                          wholePictureOf(&vertices[i])});
    }
    mesh_.vertices(vertices.data(), vertices.size() * sizeof(PaintVertex));
    // The indices depend only on the number of quads, not on what these show, so they are sent
    // again only when the room runs out. Half as much is added in reserve: 100 quads make room for
    // 150.
    if (quads_.size() <= room_) return;
    room_ = quads_.size() + quads_.size() / 2;
    std::vector<std::uint32_t> indices;
    for (std::uint32_t i = 0; i < room_ * 4; i += 4)
        indices.insert(indices.end(), {i, i + 1, i + 2, i, i + 2, i + 3});
    mesh_.triangles(indices);
}

// Here one unit is one pixel. The last overload is told so, because only then can it choose copies
// of pictures by size and pass places on without the matrix.
void Painter::draw(const std::vector<Run>& runs) {
    const Vector2Int size = Window::size();
    draw(runs, Matrix4::orthographic(0, float(size.x), 0, float(size.y), -1, 1), true);
}

void Painter::draw(const std::vector<Run>& runs, const Matrix4& toScreen) { draw(runs, toScreen, false); }

namespace {

// One shader variant together with the places of its uniforms.
struct Program {
    explicit Program(int brush) : shader(textFor(brush, VertexText), textFor(brush, FragmentText)) {}

    static std::string textFor(int brush, std::string_view text) {
        // FlatText starts with a line break, which ends the #define; without it the #if would land
        // on the same line.
        return "#define BRUSH " + std::to_string(brush) + std::string(FlatText) + std::string(text);
    }

    // Must stay declared before the places below: members are initialised in order of declaration,
    // and the places ask the shader.
    GpuShader shader;
    // Of the same kinds as the real ones: a driver may compile the shader anew for each kind that it meets.
    GpuTexture noPicture{Pixels({3, 3})}, noGlyphs{{1, 1}, GpuTexture::Gray};
    const int screen = shader.place("u_toScreen"), picture = shader.place("u_picture"),
              glyphs = shader.place("u_glyphs"), cut = shader.place("u_cut"), gray = shader.place("u_gray"),
              overlay = shader.place("u_overlay"), offset = shader.place("u_offset"),
              shine = shader.place("u_shine");

    // Sets what only dressed() reads, so it is of use for the last brush alone. The keys are
    // static so that their names are looked up just once.
    void dress(const Material* material) {
        static const MaterialKey grayKey = "_Grayscale", overlayKey = "_ColorOverlay",
                                 amountKey = "_OverlayAmount", xKey = "_OffsetX", yKey = "_OffsetY",
                                 shineKey = "_ShineLocation";
        // A material without values answers 0 for each number, so gray, overlay and offset change
        // nothing when the run has no material.
        static const Material& plain = *new Material;
        const Material& worn = material ? *material : plain;
        shader.set(gray, worn.number(grayKey));
        shader.set(overlay, worn.color(overlayKey).withAlpha(worn.number(amountKey)));
        shader.set(offset, Vector2{worn.number(xKey), worn.number(yKey)});
        // 0 is a valid location, so a value that isn't set must be told apart from it. At -1 the
        // band of light lies outside: across a picture, place.x + place.y - 0.5 + 1 runs from 1 to
        // 2, far above the 0.09 where the glint ends.
        shader.set(shine, worn.has(shineKey) ? worn.number(shineKey) : -1);
    }
};

}  // namespace

void Painter::draw(const std::vector<Run>& runs, const Matrix4& toScreen, bool isInPixels) {
    // Indexed by Brush, so the order must follow its numbers, which are also those of BRUSH in the
    // shader text. Made at the first draw and kept until the program ends.
    static auto& programs =
        *new std::array{Program(0), Program(1), Program(2), Program(3), Program(4), Program(5)};
    // Runs on through all runs, since each begins at the quad where the one before ended. Together
    // they mustn't ask for more quads than fill() was given.
    std::size_t first = 0;
    for (const Run& run : runs) {
        const bool marks = run.state.stencil == GpuState::Raise || run.state.stencil == GpuState::Lower;
        // How a quad is drawn. Neighbours that agree in it go together.
        struct Way {
            Brush brush;
            std::optional<int> copy;
            bool operator==(const Way&) const = default;
        };
        const auto wayOf = [&](const Quad& quad) -> Way {
            const bool isBox = quad.brush == Brush::Box || quad.brush == Brush::Fill;
            // A material needs dressed(), and a mark that isn't a box needs the cut; only the last
            // brush has either.
            if (run.material || (marks && !isBox)) return {Brush::Any, {}};
            // This brush discards pixels that are less than half covered, so a mark in the stencil
            // follows the rounded shape and not the whole quad.
            if (marks) return {Brush::BoxMark, {}};
            // Under any other matrix the size on the screen isn't known here, so no copy is
            // chosen.
            if (!isInPixels || quad.brush != Brush::Picture) return {quad.brush, {}};
            return {Brush::Picture, copyFor(*run.part.picture, quad.wholePicture)};
        };
        if (run.clip) Gpu::area(*run.clip);
        // The step uses the count found in the body, so a group that is skipped by continue is
        // passed over too. Quads are never sorted, as later ones may cover earlier ones: Box, Box,
        // Glyph, Box takes three calls, of 2, 1 and 1 quads.
        for (std::size_t count, end = first + run.part.quads; first < end; first += count) {
            const Way way = wayOf(quads_[first]);
            count = 0;
            std::uint64_t print = 1;
            Rect place;
            for (; first + count < end && wayOf(quads_[first + count]) == way; ++count) {
                const Quad& quad = quads_[first + count];
                // Multiplying before each addition makes the order count, so the same quads in
                // another order give another print.
                print = print * 0x9e3779b97f4a7c15 + quad.print;
                place = joined(place, quad.place);
            }
            if (!(isInPixels ? Redrawing::within(place) : Redrawing::within(place, toScreen))) continue;
            Redrawing::expect(print);
            Program& program = programs[std::size_t(way.brush)];
            GpuShader& shader = program.shader;
            shader.set(program.screen, toScreen);
            // Both samplers get a texture in every case, a tiny one of the right kind where the
            // run has none.
            shader.set(program.picture, run.part.picture ? *run.part.picture : program.noPicture, way.copy);
            shader.set(program.glyphs, run.part.glyphs ? *run.part.glyphs : program.noGlyphs);
            if (way.brush == Brush::Any) {
                program.dress(run.material);
                // With 0 nothing is discarded, as no alpha is below it. A mark keeps only pixels
                // that are at least half covered, just as BoxMark does.
                shader.set(program.cut, marks ? 0.5f : 0.0f);
            }
            // Six indices to a quad, as laid out in fill(): three quads from the tenth on, where
            // first is 10, are 18 indices from 60.
            Gpu::draw(mesh_, shader, run.state, first * 6, count * 6);
        }
        // The next run may have no clip and then sets no area itself, so the whole area must be
        // restored here.
        if (run.clip) Gpu::wholeArea();
    }
    Redrawing::within(Redrawing::Everywhere);
}
