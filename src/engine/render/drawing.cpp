/*
 * Draws each frame out of kept pictures: the background, the scene above it, the canvases, and the
 * whole that goes to the window. For each camera, drawFor() fills the global shot, collects items
 * from the registered drawables, draws the shadows, drops what is out of sight, sorts the rest and
 * lets them draw themselves. Their draw() comes back through Drawing::mesh() or
 * Drawing::picture(), which read the shot to choose program and state. So the shot must be filled
 * before anything is collected or drawn. Programs are built on first use and told of the shared
 * values once per shot.
 */
#include "engine/render/drawing.h"

#include <chrono>

#include "engine/canvas/ui_canvas.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/redrawing.h"
#include "engine/graphics/render_settings.h"
#include "engine/graphics/shaders.h"
#include "engine/platform/window.h"
#include "engine/render/backdrop.h"
#include "engine/render/camera.h"
#include "engine/render/kept_picture.h"
#include "engine/render/light.h"
#include "engine/render/scene_picture.h"
#include "engine/render/sprite_view.h"
#include "engine/render/world_canvas.h"

namespace {

// Each drawable's index_ is its position here, which lets remove() work without a search. The
// order is not kept: the last one moves into the gap.
std::vector<Drawable*> drawables;
std::vector<ViewCamera*> cameras;
std::vector<SunLight*> lights;
std::vector<ScenePicture*> scenePictures;

// A material's values and what they are when nobody says.
struct Default {
    MaterialKey key;
    Color value;
};
const std::vector<Default>& defaults() {
    static const std::vector<Default> all = [] {
        std::vector<Default> result;
        // A plain number travels in the red part, which is where alphaOf() and collect() read it.
        const Color one{1, 0, 0, 0}, none{0, 0, 0, 0}, white;
        for (const char* key : {"_BaseColor", "_ExtraColor", "_FresnelColor", "_ColorOverlay"}) {
            result.push_back({key, white});
        }
        for (const char* key : {"_Alpha", "_AlphaMultiplier", "_PatternScale", "_Gloss", "_Shadow"})
            result.push_back({key, one});
        for (const char* key :
             {"_Pattern", "_FresnelPower", "_FadeoutEnabled", "_FadeoutDistance", "_Grayscale",
              "_OverlayAmount", "_OffsetX", "_OffsetY", "_Shape", "_InkColor", "_Decal", "_Halo"}) {
            result.push_back({key, none});
        }
        return result;
    }();
    return all;
}

// A shader and where its values go. It is made for the first drawing that needs it, because a driver takes
// its time over each.
struct Program {
    // Only references to the sources are held until make() compiles them, so the strings must live
    // at least that long.
    const std::string &vertex, &fragment;
    GpuShader shader;
    struct Value {
        const Default* standard;
        int place;
    };
    std::vector<Value> values;
    int place = -1, toScreen = -1, tint = -1, picture = -1, shadows = -1;
    // Starts at 0 while drawFor() counts from 1, so the first use in a shot always finds a
    // difference and sets the shared values.
    int shot = 0;  // that it was told of last

    Program(const std::string& vertex, const std::string& fragment) : vertex(vertex), fragment(fragment) {}

    void make() {
        if (shader) return;
        shader = GpuShader(vertex, fragment);
        for (const Default& standard : defaults()) {
            const int place = shader.place(standard.key.name());
            // Only values that the shader has are listed, so draw() and isPlain() ask for nothing
            // that could not show.
            if (place >= 0) values.push_back({&standard, place});
        }
        place = shader.place("place");
        toScreen = shader.place("toScreen");
        tint = shader.place("tint");
        picture = shader.place("picture");
        shadows = shader.place("shadows");
    }
};

// What drawing needs from the first picture on.
struct Studio {
    Program solid{SurfaceVertexShader, SolidFragmentShader};
    Program flat{SurfaceVertexShader, FlatFragmentShader};
    Program shadow{SurfaceVertexShader, ShadowFragmentShader};
    Program particle{SurfaceVertexShader, ParticleFragmentShader};
    Program plain{PlainVertexShader, PlainFragmentShader};
    Program picture{PlainVertexShader, PictureFragmentShader};
    Program color{SurfaceVertexShader, ColorFragmentShader};
    Program inked{InkedVertexShader, InkedFragmentShader};
    Program rim{RimVertexShader, RimFragmentShader};
    Program round{RoundVertexShader, RoundFragmentShader};
    Program outline{OutlineVertexShader, OutlineFragmentShader};
    Program depth{DepthVertexShader, DepthFragmentShader};
    Program gradient{BackgroundVertexShader, BackgroundFragmentShader};
    GpuMesh everywhere{3}, square{MeshVertexLayout};
    // Of the same kind as pictures: a driver may compile a shader anew for each kind that it meets.
    GpuTexture white, clear{Pixels({4, 4})};
    // Depth alone is enough: the light's picture only tells how far the nearest surface is.
    GpuTarget shadows{{512, 512}, {.color = false, .depth = true}};
    KeptPicture background{false}, scene, canvases, whole;
    // At two, refresh() stops keeping the canvases apart and draws them straight into the whole.
    int restlessFrames = 0;  // in a row, in which most of the canvases has changed and the scene hasn't

    Studio() {
        // One triangle that covers the whole target: its long side runs from (-1, 3) to (3, -1)
        // and so just passes through the corner (1, 1).
        const Vector3 corners[] = {{-1, -1}, {-1, 3}, {3, -1}};
        const std::uint32_t triangle[] = {0, 1, 2};
        everywhere.vertices(corners, sizeof corners);
        everywhere.triangles(triangle);
        const Vector3 back{0, 0, -1};
        // A square of size 1 around the origin, so a matrix that scales by a width and height
        // gives exactly that size. The picture's upper edge is at 0, hence the 1 at the lower
        // corners.
        const MeshVertex frame[] = {{{-0.5f, -0.5f}, back, {0, 1}},
                                    {{-0.5f, 0.5f}, back, {0, 0}},
                                    {{0.5f, 0.5f}, back, {1, 0}},
                                    {{0.5f, -0.5f}, back, {1, 1}}};
        const std::uint32_t halves[] = {0, 1, 2, 0, 2, 3};
        square.vertices(frame, sizeof frame);
        square.triangles(halves);
        Pixels pixels({4, 4});
        std::ranges::fill(pixels.bytes, 255);
        white = GpuTexture(pixels);
    }

    Program& of(Shader shader) {
        // The shader's number picks the program, so this order must stay that of the Shader
        // enumerators.
        return *std::array{&solid, &flat, &shadow, &particle, &inked}[std::size_t(shader)];
    }
};

Studio& studio() {
    static Studio& instance = *new Studio;  // stays with the graphics context
    return instance;
}

// Stands in for a missing material, so that callers of materialOf() need no test for null.
const Material& plainMaterial() {
    static const Material material;
    return material;
}

const Material& materialOf(const Drawable& drawable) {
    return drawable.material() ? *drawable.material() : plainMaterial();
}

// The drawable's own value wins over its material's; null when neither says anything.
const Color* setValueOf(const Drawable& drawable, MaterialKey key) {
    const Color* const own = drawable.ownValues.find(key);
    return own ? own : materialOf(drawable).values.find(key);
}

// Asks the global values last. Null is still possible, and then the caller falls back on the
// standard.
const Color* valueOf(const Drawable& drawable, MaterialKey key) {
    const Color* const set = setValueOf(drawable, key);
    return set ? set : Material::global().find(key);
}

float alphaOf(const Drawable& drawable) {
    static const MaterialKey baseColor = "_BaseColor", alpha = "_Alpha", multiplier = "_AlphaMultiplier";
    const Color* const color = valueOf(drawable, baseColor);
    float result = color ? color->a : 1;
    for (const MaterialKey key : {alpha, multiplier}) {
        if (const Color* const value = valueOf(drawable, key)) result *= value->r;
    }
    return result;
}

// In the order of drawing. What is inked comes three times: its body, its shadow on others, and its rim.
// Flat pictures of a very low order are the ground that all bodies lie on.
constexpr int HighestGroundOrder = -10;
// The enumerators' order is what comesFirst() sorts by. No item ever has Shadows; it marks the
// shot while the light's picture is made, and turns draw() to drawShadow().
enum class Pass : std::uint8_t { Ground, Covering, Glassy, Contact, Rim, SeeThrough, Shadows };
bool isFlat(Pass pass) { return pass == Pass::Ground || pass == Pass::SeeThrough; }

struct Item {
    Drawable* drawable;
    Box bounds;
    Rect place;  // in pixels
    // Along the line of sight, or along the camera's sorting axis when it has one.
    float distance;
    float alpha;
    Pass pass;
};
std::vector<Item> items;

struct Sun {
    Vector3 direction;
    Color color = SunLight::UsualColor;
    float shadowStrength = SunLight::UsualShadows;
};

// What all surfaces of a camera's drawing share, and the pass that it has come to.
struct {
    const ViewCamera* camera = nullptr;
    Quaternion eyeRotation;
    // From the world right to the picture: unlike ViewCamera::view(), it includes the projection.
    Matrix4 view;
    Sun sun;
    std::optional<Matrix4> shadowView;
    int number = 0;
    Pass pass = Pass::Covering;
} shot;

bool comesFirst(const Item& a, const Item& b) {
    if (a.pass != b.pass) return a.pass < b.pass;
    // Whole bodies go from near to far, so that the depth test spares the pixels hidden behind
    // them. All others go by order and then from far to near, because blending needs what lies
    // behind to be there already.
    if (a.pass == Pass::Covering) return a.distance < b.distance;
    if (a.drawable->order() != b.drawable->order()) return a.drawable->order() < b.drawable->order();
    return a.distance > b.distance;
}

// The pixels that a thing may touch. A canvas tells by itself where its parts lie.
Rect placeOf(const Drawable& drawable, const Box& bounds, const ViewCamera& camera) {
    // What has a rect gets no bounds in pixels here; it counts as touching the whole window.
    if (drawable.object().rect()) return Redrawing::Everywhere;
    const float reach = dynamic_cast<const SpriteView*>(&drawable) ? 0 : 1;  // of rims, shadows and letters
    const Rect area = camera.pixelArea();
    const Vector3 extents = bounds.extents + One * reach;
    const float* m = shot.view.data;
    // Starts inside out, so that the first corner sets both ends.
    Vector2 low{1e6f, 1e6f}, high = -low;
    for (int corner = 0; corner < 8; ++corner) {
        const Vector3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        const Vector3 p = bounds.center + extents * side;
        const float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
        // A corner before the nearest plane has no usable place in the picture: dividing by a tiny
        // or negative w would throw it far off or mirror it. Without perspective w doesn't depend
        // on depth.
        if (w < camera.nearest && !camera.isOrthographic) return Redrawing::Everywhere;
        const Vector2 seen{(m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12]) / w,
                           (m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13]) / w};
        // From -1..1 to pixels: in an area that starts at 0 and is 800 wide, 0.5 becomes 1.5 / 2 *
        // 800 = 600.
        const Vector2 pixel = area.min() + (seen + Vector2{1, 1}) / 2 * area.size();
        low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
        high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Needs shot.view, which placeOf() reads. Things out of sight are taken too, because they may
// still throw a shadow into the picture; drawFor() drops them once the shadows are drawn.
void collect(const ViewCamera& camera) {
    static const MaterialKey fadeout = "_FadeoutEnabled";
    items.clear();
    const Vector3 eye = camera.object().position(), ahead = camera.object().forward();
    const bool bySortingAxis = camera.sortingAxis != Vector3{};
    for (Drawable* drawable : drawables) {
        if (!(camera.layers & maskOf(drawable->object().layer()))) continue;
        if (camera.seesOwnSceneOnly && drawable->object().scene() != camera.object().scene()) continue;
        if (drawable->object().rect() && !dynamic_cast<WorldCanvas*>(drawable))
            continue;  // its canvas draws it
        const Box bounds = drawable->bounds();
        const float alpha = alphaOf(*drawable);
        if (alpha <= 0) continue;
        const Color* const fades = valueOf(*drawable, fadeout);
        // What may fade out counts as see-through even at full alpha, since some of its pixels may
        // need blending.
        const bool isWhole = alpha >= 1 && !(fades && fades->r > 0);
        const Shader shader = materialOf(*drawable).shader;
        const float distance =
            bySortingAxis ? dot(bounds.center, camera.sortingAxis) : dot(bounds.center - eye, ahead);
        const Rect place = placeOf(*drawable, bounds, camera);
        const auto add = [&](Pass pass) {
            items.push_back({drawable, bounds, place, distance, alpha, pass});
        };
        if (shader == Shader::Inked) {
            for (const Pass pass : {isWhole ? Pass::Covering : Pass::Glassy, Pass::Contact, Pass::Rim})
                add(pass);
        } else if (shader == Shader::Solid && isWhole) {
            add(Pass::Covering);
        } else {
            // Flat things, and solid ones that are partly see-through, end here. An order of -12
            // puts a thing under all bodies, an order of -9 among what is drawn after them.
            add(drawable->order() <= HighestGroundOrder ? Pass::Ground : Pass::SeeThrough);
        }
    }
}

// The light of the scene, or one that comes from behind the viewer's left shoulder.
Sun sunFor(const ViewCamera& camera) {
    if (lights.empty()) return {camera.object().rotation() * normalized(Vector3{0.45f, -0.65f, 1})};
    // Of several lights the one added last counts; when it is removed, the one before it takes
    // over.
    const SunLight& light = *lights.back();
    return {light.object().forward(), light.shine(), light.shadowStrength};
}

// Only solid things do, and not once they have faded to half or less. The slack lets a thing up to
// 5 units outside the view still throw its shadow into it.
bool throwsShadow(const Item& item, const ViewCamera& camera) {
    constexpr float Reach = 5;  // of a shadow into the picture
    return materialOf(*item.drawable).shader == Shader::Solid && item.alpha > 0.5f &&
           camera.sees(item.bounds, Reach);
}

// What the light must see, in its own space: whatever throws shadows, as far as the camera sees that place.
Box litArea(const ViewCamera& camera, const Matrix4& toLight) {
    constexpr float Much = 1e9f;
    // Both boxes start inside out, so that the first point sets them. If nothing throws a shadow,
    // low stays above high, and the empty box returned below makes drawShadows() give up.
    Vector3 low = One * Much, high = -low, seenLow = low, seenHigh = high;
    float nearest = Much, farthest = 0;
    const Matrix4 toEye = camera.view();
    for (const Item& item : items) {
        if (!throwsShadow(item, camera)) continue;
        const Box box = toLight * item.bounds, seen = toEye * item.bounds;
        low = lowest(low, box.min());
        high = highest(high, box.max());
        nearest = std::min(nearest, seen.min().z);
        farthest = std::max(farthest, seen.max().z);
    }
    if (low.x > high.x) return {};
    // The eight corners of the visible space between the nearest and the farthest thrower, a tenth
    // wider than the picture on each side.
    for (const float depth : {std::max(nearest, camera.nearest), farthest}) {
        for (const Vector2 corner : {Vector2{-0.1f, -0.1f}, {-0.1f, 1.1f}, {1.1f, -0.1f}, {1.1f, 1.1f}}) {
            const Vector3 point = toLight.point(camera.viewportToWorld({corner.x, corner.y, depth}));
            seenLow = lowest(seenLow, point);
            seenHigh = highest(seenHigh, point);
        }
    }
    // Along the light the throwers' full depth is kept. Cut to the visible part, it would lose a
    // thing that stands between the light and what the camera sees.
    seenLow.z = low.z;
    seenHigh.z = high.z;
    // Only the overlap is worth lighting: the smaller it is, the finer the shadows that fit into
    // the 512 by 512 pixels.
    return Box::between(highest(low, seenLow), lowest(high, seenHigh));
}

// Draws what throws shadows as the light sees it, and answers how to get there from the world; nothing
// when there are none.
std::optional<Matrix4> drawShadows(const ViewCamera& camera, Vector3 direction) {
    Studio& s = studio();
    const Matrix4 toLight = inverse(Matrix4::placed({}, Quaternion::look(direction), One));
    const Box area = litArea(camera, toLight);
    const Vector3 low = area.min(), high = area.max();
    // No overlap, no shadows: prepare() then sets their strength to 0.
    if (low.x >= high.x || low.y >= high.y) return std::nullopt;
    Gpu::drawOn(s.shadows);
    Gpu::clear({});
    // The margin of 0.1 keeps the first and last thrower from being cut off, and leaves some depth
    // when all of them lie in one plane across the light.
    const Matrix4 view =
        Matrix4::orthographic(low.x, high.x, low.y, high.y, low.z - 0.1f, high.z + 0.1f) * toLight;
    // Made and told of the view here, because drawShadow() uses this program without ready().
    s.depth.make();
    s.depth.shader.set("view", view);
    shot.pass = Pass::Shadows;
    for (const Item& item : items) {
        if (throwsShadow(item, camera)) item.drawable->draw();
    }
    return view;
}

Vector3 withoutAlpha(Color color) { return {color.r, color.g, color.b}; }

void prepareLamp(GpuShader& shader) {
    const LampLight* lamp = LampLight::shown();
    // A range of 0 stands for no lamp; the other values are then left as they were.
    shader.set("lampRange", lamp ? lamp->range : 0);
    if (!lamp) return;
    shader.set("lampPlace", lamp->object().position());
    shader.set("lampDirection", lamp->object().forward());
    // The cosine of half the angle, which can be compared with a dot product of directions: 60
    // degrees give cos(30 degrees), about 0.87.
    shader.set("lampEdge", std::cos(lamp->spotAngle / 2 * DegreesToRadians));
    shader.set("lampColor", withoutAlpha(lamp->shine()));
}

// With what all surfaces of the shot share.
void prepare(GpuShader& shader) {
    const ViewCamera& camera = *shot.camera;
    const Sun& sun = shot.sun;
    const RenderSettings& settings = RenderSettings::current();
    // One slot serves both: the start for linear fog, the density for the other kinds.
    const float start = settings.fogKind == FogKind::Linear ? settings.fogStart : settings.fogDensity;
    shader.set("view", shot.view);
    shader.set("eye", camera.object().position());
    shader.set("fogColor", settings.fogColor.withAlpha(settings.fog));
    shader.set("fog", Vector3{float(settings.fogKind), start, settings.fogEnd});
    shader.set("sunDirection", sun.direction);
    shader.set("sunColor", withoutAlpha(sun.color));
    shader.set("ambientColor", withoutAlpha(settings.ambientColor));
    shader.set("reflection", settings.reflectionIntensity);
    shader.set("shadowView", shot.shadowView.value_or(Matrix4{}));
    shader.set("shadowStrength", shot.shadowView ? sun.shadowStrength : 0);
    shader.set("eyeRight", camera.object().right());
    shader.set("eyeUp", shot.eyeRotation * Up);
    // The size in the world of one pixel, at distance 1 if there is perspective. An orthographic
    // size of 5 makes data[5] 0.2, so an area 1000 pixels high gives 2 / (0.2 * 1000) = 0.01.
    shader.set("pixelAtOne", 2 / (camera.projection().data[5] * camera.pixelArea().height));
    prepareLamp(shader);
}

// Made, and told of the present shot.
Program& ready(Program& program) {
    program.make();
    // The exchange notes the present shot and yields the last one known, so a program that draws
    // fifty surfaces in one shot is prepared once.
    if (std::exchange(program.shot, shot.number) != shot.number) prepare(program.shader);
    return program;
}

void drawBackground(const ViewCamera& camera) {
    Studio& s = studio();
    // A tint of Color{} changes nothing, so a single opaque colour needs no gradient, just a
    // clear.
    if (camera.backgroundColor.a >= 1 && camera.lowerTint == Color{})
        return Gpu::clear(camera.backgroundColor);
    s.gradient.make();
    s.gradient.shader.set("upper", camera.backgroundColor);
    s.gradient.shader.set("lower", camera.backgroundColor * camera.lowerTint);
    // Blending is needed as soon as either end is see-through: an opaque colour with a tint of
    // alpha 0.5 gives 0.5 below.
    Gpu::draw(s.everywhere, s.gradient.shader, {.blend = camera.backgroundColor.a * camera.lowerTint.a < 1});
}

void draw(std::span<const Item> some) {
    for (const Item& item : some) {
        shot.pass = item.pass;
        if (Redrawing::within(item.place)) item.drawable->draw();
    }
}

// Flat, and without any value that would change its colours, but for a base colour where that may be. An
// overlay's colour counts for nothing without its amount.
bool isPlain(const Drawable& drawable, bool mayHaveColor = false) {
    static const MaterialKey baseColor = "_BaseColor", overlay = "_ColorOverlay", x = "_OffsetX",
                             y = "_OffsetY";
    const auto changesColors = [&](const Program::Value& value) {
        const MaterialKey key = value.standard->key;
        // These alone don't bar a fast program: an overlay without its amount changes nothing, and
        // offsets are no colours.
        if (key == overlay || key == x || key == y || (mayHaveColor && key == baseColor)) return false;
        const Color* const set = setValueOf(drawable, key);
        // A value that is set to its standard counts as not set.
        return set && *set != value.standard->value;
    };
    if (materialOf(drawable).shader != Shader::Flat || RenderSettings::current().fog) return false;
    // The list of values is filled by make(). Before that it is empty, and every flat thing would
    // pass for plain.
    studio().flat.make();
    return std::ranges::none_of(studio().flat.values, changesColors);
}

bool showsBackdrop(const ViewCamera& camera) { return camera.showsBackdrop && Backdrop::shown(); }

bool hidesAllBelow(const ViewCamera* camera) {
    // A camera that fills only part of the window leaves the lower ones visible around it, however
    // opaque its background.
    const bool isWhole =
        camera->pixelArea().size() == Vector2{float(Window::size().x), float(Window::size().y)};
    return showsBackdrop(*camera) || (isWhole && camera->backgroundColor.a * camera->lowerTint.a >= 1);
}

void drawFor(const ViewCamera& camera, const GpuTarget& target, bool hasBackground = false) {
    // The old shot is replaced as a whole, but its number is counted on, by which every program
    // notices that its shared values are out of date.
    shot = {.camera = &camera,
            .eyeRotation = camera.object().rotation(),
            .view = camera.projection() * camera.view(),
            .sun = sunFor(camera),
            .number = shot.number + 1};
    collect(camera);
    // Comes before the items out of sight are dropped, and before the target is chosen, since it
    // draws on a target of its own.
    shot.shadowView = drawShadows(camera, shot.sun.direction);
    // One unit of slack, as in placeOf(), for rims and the like that reach beyond the bounds.
    std::erase_if(items, [&](const Item& item) { return !camera.sees(item.bounds, 1); });
    std::stable_sort(items.begin(), items.end(), comesFirst);

    // The ground sorts first, so this is where it ends. If there is no body at all, the
    // see-through things follow the ground directly, all items are flat, and the second half with
    // its clearing of the depth is left out.
    const auto firstBody = std::ranges::find_if_not(items, isFlat, &Item::pass);
    Gpu::drawOn(target, true);
    Gpu::area(camera.pixelArea());
    if (!hasBackground) drawBackground(camera);
    draw({items.begin(), firstBody});
    if (firstBody != items.end()) {
        Gpu::drawOn(target);
        Gpu::area(camera.pixelArea());
        Gpu::clearDepth();
        draw({firstBody, items.end()});
    }
    // Lifts the limit that the last item's place has set, so that it doesn't hold for what is
    // drawn next.
    Redrawing::within(Redrawing::Everywhere);
}

void refreshScene(Rect seen) {
    Studio& s = studio();
    // Stable, so that of cameras with the same order the one added later stays on top.
    std::ranges::stable_sort(cameras, {}, &ViewCamera::order);
    // Searched from the top down. With cameras A, B and C, of which only B hides all below, A is
    // never drawn, B's background goes into the background picture, and C draws its own over the
    // rest.
    const auto hiding = std::find_if(cameras.rbegin(), cameras.rend(), hidesAllBelow);
    const ViewCamera* lowest = hiding == cameras.rend() ? nullptr : *hiding;
    s.background.resize(Window::size());
    s.background.draw([&](const GpuTarget& target) {
        Gpu::drawOn(target);
        Gpu::clear({0, 0, 0, 1});
        // If no camera hides all, the ground stays black and every camera brings its own
        // background.
        if (!lowest) return;
        if (showsBackdrop(*lowest))
            Backdrop::shown()->draw();
        else
            drawBackground(*lowest);
    });
    s.scene.resize(Window::size());
    s.scene.draw(
        [&](const GpuTarget& target) {
            s.background.target().copyTo(target);
            bool isSeen = !lowest;
            for (const ViewCamera* camera : cameras) {
                isSeen |= camera == lowest;
                // The lowest camera's background has just been copied in, so it must not draw it
                // again over itself.
                if (isSeen) drawFor(*camera, target, camera == lowest);
            }
        },
        s.background.changed(), seen);
}

// Triangles of a drawable, at a place in the world.
struct Surface {
    // It holds references only and must not outlive the call that it is made for.
    const Drawable& drawable;
    const GpuMesh& mesh;
    const Matrix4& place;
    std::size_t firstIndex = 0, indexCount = mesh.indexCount();
    Color tint = {};
    const GpuTexture* picture = nullptr;  // none: the material's
    bool isSquare = false;                // the picture fills it
    bool isRound = false, isFromAbove = false;
};

// What draws a surface, and what becomes of the pixels that are there.
struct Look {
    Program& program;
    const GpuTexture& picture;
    GpuState state;
    std::optional<int> copy = {};  // of the picture
};

constexpr std::uint8_t OnBody = 1;  // in the stencil

GpuState stateOfBody() {
    // Bodies write their depth and mark their pixels in the stencil; the contact shadows, drawn
    // after all bodies, look for that mark. Only whole bodies do without blending.
    return {shot.pass != Pass::Covering, GpuState::TestAndWrite, GpuState::Front, GpuState::Mark, OnBody};
}

Look lookOfInk(const Surface& surface, const GpuTexture& picture) {
    Studio& s = studio();
    const bool isContact = shot.pass == Pass::Contact, isBody = !isContact && shot.pass != Pass::Rim;
    picture.repeatSideways();
    if (surface.isRound && isBody) return {s.round, picture, stateOfBody()};
    // The far sides of a shape around the body: the depth that the body has written hides them,
    // except where they stick out at its edge.
    if (surface.isRound) return {s.outline, picture, {.depth = GpuState::Test, .sides = GpuState::Back}};
    if (isBody) {
        // Set before lookOf() returns, so the program must be made ready here; the later ready()
        // in draw() then finds nothing left to do.
        ready(s.inked).shader.set("leanAtEdge", surface.isFromAbove ? 1.0f : 0.95f);
        return {s.inked, picture, stateOfBody()};
    }
    GpuShader& rim = ready(s.rim).shader;
    rim.set("setBack", surface.isFromAbove ? 0.2f : 1.0f);
    rim.set("isContact", float(isContact));
    // A contact shadow falls only on pixels that a body has marked, never on the bare background;
    // a rim may be anywhere.
    return {s.rim,
            picture,
            {true, GpuState::Test, GpuState::Front, isContact ? GpuState::Inside : GpuState::Off, OnBody}};
}

// In pixels.
Vector2 sizeOfSquare(const Matrix4& toScreen) {
    // The first two columns are the square's sides as the picture shows them, and m[15] is the w
    // of its middle. With m[0] 0.5, w 1 and an area 800 wide, the width is 0.5 * 400 = 200 pixels.
    const float* const m = toScreen.data;
    const Vector2 unit = shot.camera->pixelArea().size() / 2 / m[15];
    return {length(Vector2{m[0], m[1]} * unit), length(Vector2{m[4], m[5]} * unit)};
}

// Colours and pictures that no value changes have fast programs of their own.
Look lookOf(const Surface& surface, const Matrix4& toScreen) {
    Studio& s = studio();
    const Material& material = materialOf(surface.drawable);
    Program& usual = s.of(material.shader);
    const GpuTexture* const picture = surface.picture   ? surface.picture
                                      : material.sprite ? &material.sprite->texture()
                                                        : nullptr;
    if (material.shader == Shader::Inked) return lookOfInk(surface, picture ? *picture : s.clear);
    if (material.shader == Shader::Solid) return {usual, picture ? *picture : s.white, stateOfBody()};

    // Depth is tested but not written, so see-through things never cut holes into each other;
    // their order alone decides. What is on top doesn't even test.
    GpuState state{.depth = surface.drawable.isOnTop ? GpuState::Ignore : GpuState::Test};
    if (!picture) return {isPlain(surface.drawable, true) ? s.color : usual, s.white, state};
    // The fast programs below are only for a picture handed in with the surface, on a drawable
    // that changes no colours.
    if (!surface.picture || !isPlain(surface.drawable)) return {usual, *picture, state};
    // An opaque picture with an opaque tint covers whatever it meets, so blending can be spared.
    state.blend = !picture->isOpaque() || surface.tint.a < 1;
    if (!surface.isSquare) return {s.plain, *picture, state};
    return {surface.tint == Color() ? s.picture : s.plain, *picture, state,
            Painter::copyFor(*picture, sizeOfSquare(toScreen))};
}

// The far sides: the lit side of a round body then lies well before them, and never shades itself.
void drawShadow(const Surface& surface) {
    Program& depth = studio().depth;
    depth.shader.set(depth.place, surface.place);
    Gpu::draw(surface.mesh, depth.shader,
              {.blend = false, .depth = GpuState::TestAndWrite, .sides = GpuState::Back}, surface.firstIndex,
              surface.indexCount);
}

void draw(const Surface& surface) {
    if (shot.pass == Pass::Shadows) return drawShadow(surface);
    const Matrix4 toScreen = Drawing::view(surface.place);
    const Look look = lookOf(surface, toScreen);
    Program& program = ready(look.program);
    program.shader.set(program.place, surface.place);
    program.shader.set(program.tint, surface.tint);
    program.shader.set(program.toScreen, toScreen);
    program.shader.set(program.picture, look.picture, look.copy);
    program.shader.set(program.shadows, studio().shadows.texture());
    // Every value is set for every surface, even to its standard, because a shader keeps what it
    // was last told and would show the colours of the drawable before.
    for (const auto& [standard, at] : program.values) {
        const Color* const value = valueOf(surface.drawable, standard->key);
        program.shader.set(at, value ? *value : standard->value);
    }
    Gpu::draw(surface.mesh, program.shader, look.state, surface.firstIndex, surface.indexCount);
}

bool isMostOfWindow(const std::vector<Rect>& areas) {
    float pixels = 0;
    for (const Rect& area : areas) pixels += area.width * area.height;
    // Exactly half is not enough: in a window of 800 by 600 the areas must add up to more than
    // 240000 pixels. Where they overlap, pixels count twice.
    return pixels > float(Window::size().x * Window::size().y) / 2;
}

void refreshCanvases(std::vector<Rect>& changed) {
    Studio& s = studio();
    s.canvases.resize(Window::size());
    s.canvases.draw([](const GpuTarget& target) {
        Gpu::drawOn(target);
        // Cleared to nothing rather than to black, so that the scene shows through wherever no
        // canvas has drawn.
        Gpu::clear({0, 0, 0, 0});
        UiCanvas::drawAll();
    });
    const std::vector<Rect>& areas = s.canvases.changed();
    s.restlessFrames = isMostOfWindow(areas) ? s.restlessFrames + 1 : 0;
    // Added to what the scene has changed, since the whole must be drawn anew in both.
    changed.insert(changed.end(), areas.begin(), areas.end());
}

// Blends a drawing over all of the target.
void layOver(const GpuTarget& drawn) {
    constexpr Matrix4 Everywhere{{2, 0, 0, 0, 0, -2, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};  // its lowest row first
    if (Redrawing::notesCopy()) return;
    Program& program = studio().picture;
    program.make();
    program.shader.set(program.toScreen, Everywhere);
    program.shader.set(program.picture, drawn.texture(), 0);
    // The same program also draws pictures in the scene, whose values may still be set.
    for (const auto& [standard, at] : program.values) program.shader.set(at, standard->value);
    Gpu::draw(studio().square, program.shader, {});
}

}  // namespace

bool Drawing::refresh() {
    Studio& s = studio();
    // These come first, so that whatever shows one of them later in the frame finds it finished.
    for (ScenePicture* picture : scenePictures) {
        const ViewCamera* camera = picture->prepare();
        if (!camera) continue;
        picture->picture_.draw([&](const GpuTarget& target) {
            Gpu::drawOn(target);
            Gpu::clear({0, 0, 0, 0});
            drawFor(*camera, target);
        });
    }
    const Rect seen = UiCanvas::prepareAll();
    // When the canvases leave nothing of the scene visible, it isn't drawn at all.
    const bool isSceneHidden = isEmpty(seen);
    if (!isSceneHidden) refreshScene(seen);
    std::vector<Rect> changed = isSceneHidden ? std::vector<Rect>{} : s.scene.changed();
    // Once canvases are drawn directly, refreshCanvases() no longer runs and the count stands
    // still. Only a scene that changes in most of the window brings it back to 0, and the canvases
    // to a picture of their own.
    if (isMostOfWindow(changed)) s.restlessFrames = 0;
    // Canvases are a picture of their own, so that they may rest while the scene moves; but not while they
    // are the ones that move.
    const bool laysCanvasesOver = !isSceneHidden && s.restlessFrames < 2;
    if (laysCanvasesOver) refreshCanvases(changed);
    s.whole.resize(Window::size());
    return s.whole.draw(
        [&](const GpuTarget& target) {
            if (!isSceneHidden) s.scene.target().copyTo(target);
            Gpu::drawOn(target, laysCanvasesOver);
            if (laysCanvasesOver) return layOver(s.canvases.target());
            Gpu::clearDepth();
            UiCanvas::drawAll();
        },
        changed);
}

// A window that was hidden for a moment may have lost what it showed, so a still picture is shown again now
// and then.
void Drawing::frame() {
    constexpr auto LongestRest = std::chrono::milliseconds(250);
    static std::chrono::steady_clock::time_point lastShown;
    if (Window::size().x < 1 || Window::size().y < 1) return;
    const auto now = std::chrono::steady_clock::now();
    // The refresh runs in any case. A frame that changed nothing is left out if the last one was
    // shown, say, 100 milliseconds ago, but not after 250.
    if (!refresh() && now - lastShown < LongestRest) return;
    lastShown = now;
    studio().whole.target().copyToWindow();
    Window::show();
}

Pixels Drawing::picture() {
    // Brings the whole up to date first, so the pixels are those of the present state, even if no
    // frame was shown.
    refresh();
    return studio().whole.target().read();
}

const Matrix4& Drawing::view() { return shot.view; }

// What rounding has added is taken away again, so that upright rectangles have exact corners: software draws
// these several times as fast.
Matrix4 Drawing::view(const Matrix4& place) {
    Matrix4 result = shot.view * place;
    float* const m = result.data;
    // The parts by which x and y act on the result's x, y and w. They are measured against the w
    // of the middle: if that is 10, anything below 0.0001 becomes 0.
    for (const int part : {0, 1, 3, 4, 5, 7}) {
        if (std::abs(m[part]) < 1e-5f * std::abs(m[15])) m[part] = 0;
    }
    return result;
}

const ViewCamera* Drawing::topmostCamera(Layer layer) {
    const ViewCamera* topmost = nullptr;
    for (const ViewCamera* camera : cameras) {
        // On equal orders the later camera wins, as it does in drawing. Null if no camera shows
        // the layer.
        if ((camera->layers & maskOf(layer)) && (!topmost || camera->order >= topmost->order))
            topmost = camera;
    }
    return topmost;
}

void Drawing::mesh(Drawable& drawable, const GpuMesh& mesh, const Matrix4& place, Color tint,
                   const GpuTexture* picture) {
    draw({.drawable = drawable, .mesh = mesh, .place = place, .tint = tint, .picture = picture});
}

void Drawing::mesh(Drawable& drawable, Mesh& mesh, const Matrix4& place, const GpuTexture* picture) {
    const Shader shader = materialOf(drawable).shader;
    const bool isRound = mesh.isRound && shader == Shader::Inked;
    if (isRound && shot.pass == Pass::Contact) return;  // in space nothing lies on anything
    // True when the eye looks down along the mesh's own up axis, to within about 11 degrees, as
    // the cosine of 0.98 allows.
    const bool isFromAbove = !isRound && shader != Shader::Solid && !mesh.trianglesFromAbove.empty() &&
                             dot(normalized(place.direction(Up)), shot.eyeRotation * Forward) < -0.98f;
    const std::size_t all = mesh.triangles.size();
    // The triangles for the view from above lie behind the usual ones in the same buffer: with 300
    // usual indices and 60 others, drawing starts at 300 and takes 60.
    draw({.drawable = drawable,
          .mesh = mesh.onGpu(),
          .place = place,
          .firstIndex = isFromAbove ? all : 0,
          .indexCount = isFromAbove ? mesh.trianglesFromAbove.size() : all,
          .picture = picture,
          .isRound = isRound,
          .isFromAbove = isFromAbove});
}

void Drawing::picture(Drawable& drawable, const Matrix4& place, Color tint, const GpuTexture& picture) {
    draw({.drawable = drawable,
          .mesh = studio().square,
          .place = place,
          .tint = tint,
          .picture = &picture,
          .isSquare = true});
}

Quaternion Drawing::eyeRotation() { return shot.eyeRotation; }

void Drawing::add(Drawable& drawable) {
    drawable.index_ = int(drawables.size());
    drawables.push_back(&drawable);
}

void Drawing::remove(Drawable& drawable) {
    // The last one fills the gap: of A, B, C and D, removing B leaves A, D, C. The drawable must
    // have been added, since its index is used unchecked; if it is the last itself, it is just
    // replaced by itself and dropped.
    drawables.back()->index_ = drawable.index_;
    drawables[std::size_t(drawable.index_)] = drawables.back();
    drawables.pop_back();
}

void Drawing::add(ViewCamera& camera) { cameras.push_back(&camera); }
// Erasing keeps the others in order, which matters here: it decides between cameras of equal
// order, and which light is the last.
void Drawing::remove(ViewCamera& camera) { std::erase(cameras, &camera); }
void Drawing::add(SunLight& light) { lights.push_back(&light); }
void Drawing::remove(SunLight& light) { std::erase(lights, &light); }
void Drawing::add(ScenePicture& picture) { scenePictures.push_back(&picture); }
void Drawing::remove(ScenePicture& picture) { std::erase(scenePictures, &picture); }
