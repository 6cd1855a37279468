#include "engine/render/drawing.h"

#include "engine/canvas/ui_canvas.h"
#include "engine/graphics/mesh.h"
#include "engine/graphics/render_settings.h"
#include "engine/graphics/shaders.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/scene_picture.h"
#include "engine/render/world_canvas.h"

namespace {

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
        const Color one{1, 0, 0, 0}, none{0, 0, 0, 0}, white;
        for (const char* key : {"_BaseColor", "_ExtraColor", "_FresnelColor", "_ColorOverlay"}) {
            result.push_back({key, white});
        }
        for (const char* key : {"_Alpha", "_AlphaMultiplier", "_PatternScale", "_Gloss"})
            result.push_back({key, one});
        for (const char* key : {"_Pattern", "_FresnelPower", "_FadeoutEnabled", "_FadeoutDistance",
                                "_Grayscale", "_OverlayAmount", "_OffsetX", "_OffsetY", "_Shape"}) {
            result.push_back({key, none});
        }
        return result;
    }();
    return all;
}

// A shader and where its values go.
struct Program {
    GpuShader shader;
    struct Value {
        const Default* standard;
        int place;
    };
    std::vector<Value> values;
    int place, tint, picture;

    Program(const std::string& vertex, const std::string& fragment) : shader(vertex, fragment) {
        for (const Default& standard : defaults()) {
            const int place = shader.place(standard.key.name());
            if (place >= 0) values.push_back({&standard, place});
        }
        place = shader.place("place");
        tint = shader.place("tint");
        picture = shader.place("picture");
    }
};

// What drawing needs from the first picture on.
struct Studio {
    Program solid{SurfaceVertexShader, SolidFragmentShader};
    Program flat{SurfaceVertexShader, FlatFragmentShader};
    Program shadow{SurfaceVertexShader, ShadowFragmentShader};
    Program particle{SurfaceVertexShader, ParticleFragmentShader};
    Program depth{DepthVertexShader, DepthFragmentShader};
    Program background{BackgroundVertexShader, BackgroundFragmentShader};
    GpuMesh everywhere{3};
    GpuTexture white;
    GpuTarget shadows{{512, 512}, {.color = false, .depth = true}};
    GpuTarget scene, whole;  // with smooth edges, and then plain for the rest

    Studio() {
        const Vector3 corners[] = {{-1, -1}, {-1, 3}, {3, -1}};
        const std::uint32_t triangle[] = {0, 1, 2};
        everywhere.vertices(corners, sizeof corners);
        everywhere.triangles(triangle);
        const std::uint8_t pixel[] = {255, 255, 255, 255};
        white = GpuTexture({1, 1}, GpuTexture::Color, pixel);
    }

    Program& of(Shader shader) { return *std::array{&solid, &flat, &shadow, &particle}[std::size_t(shader)]; }
};

Studio& studio() {
    static Studio& instance = *new Studio;  // stays with the graphics context
    return instance;
}

const Material& plainMaterial() {
    static const Material material;
    return material;
}

const Material& materialOf(const Drawable& drawable) {
    return drawable.material() ? *drawable.material() : plainMaterial();
}

const Color* valueOf(const Drawable& drawable, MaterialKey key) {
    if (const Color* const own = drawable.ownValues.find(key)) return own;
    if (const Color* const shared = materialOf(drawable).values.find(key)) return shared;
    return Material::global().find(key);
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

struct Item {
    Drawable* drawable;
    Box bounds;
    float distance;
    float alpha;
    bool covers;  // wholly, so that its place in the order is free
};
std::vector<Item> items;
bool drawsShadows = false;  // rather than colours
Quaternion eyeRotation;
Matrix4 currentView;

bool comesFirst(const Item& a, const Item& b) {
    if (a.covers != b.covers) return a.covers;
    if (a.covers) return a.distance < b.distance;
    if (a.drawable->order() != b.drawable->order()) return a.drawable->order() < b.drawable->order();
    return a.distance > b.distance;
}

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
        const bool covers =
            materialOf(*drawable).shader == Shader::Solid && alpha >= 1 && !(fades && fades->r > 0);
        const float distance =
            bySortingAxis ? dot(bounds.center, camera.sortingAxis) : dot(bounds.center - eye, ahead);
        items.push_back({drawable, bounds, distance, alpha, covers});
    }
}

struct Sun {
    Vector3 direction;
    Color color = SunLight::UsualColor;
    float shadowStrength = SunLight::UsualShadows;
};

// The light of the scene, or one that comes from behind the viewer's left shoulder.
Sun sunFor(const ViewCamera& camera) {
    if (lights.empty()) return {camera.object().rotation() * normalized(Vector3{0.45f, -0.65f, 1})};
    const SunLight& light = *lights.back();
    return {light.object().forward(),
            light.color * Color(light.intensity, light.intensity, light.intensity, 1), light.shadowStrength};
}

bool throwsShadow(const Item& item, const ViewCamera& camera) {
    constexpr float Reach = 5;  // of a shadow into the picture
    return materialOf(*item.drawable).shader == Shader::Solid && item.alpha > 0.5f &&
           camera.sees(item.bounds, Reach);
}

// What the light must see, in its own space: whatever throws shadows, as far as the camera sees that place.
Box litArea(const ViewCamera& camera, const Matrix4& toLight) {
    constexpr float Much = 1e9f;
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
    for (const float depth : {std::max(nearest, camera.nearest), farthest}) {
        for (const Vector2 corner : {Vector2{-0.1f, -0.1f}, {-0.1f, 1.1f}, {1.1f, -0.1f}, {1.1f, 1.1f}}) {
            const Vector3 point = toLight.point(camera.viewportToWorld({corner.x, corner.y, depth}));
            seenLow = lowest(seenLow, point);
            seenHigh = highest(seenHigh, point);
        }
    }
    seenLow.z = low.z;
    seenHigh.z = high.z;
    return Box::between(highest(low, seenLow), lowest(high, seenHigh));
}

// Draws what throws shadows as the light sees it, and answers how to get there from the world.
Matrix4 drawShadows(const ViewCamera& camera, Vector3 direction) {
    Studio& s = studio();
    const Matrix4 toLight = inverse(Matrix4::placed({}, Quaternion::look(direction), One));
    const Box area = litArea(camera, toLight);
    const Vector3 low = area.min(), high = area.max();
    Gpu::drawOn(s.shadows);
    Gpu::clear({});
    if (low.x >= high.x || low.y >= high.y) return {};
    const Matrix4 view =
        Matrix4::orthographic(low.x, high.x, low.y, high.y, low.z - 0.1f, high.z + 0.1f) * toLight;
    s.depth.shader.set("view", view);
    drawsShadows = true;
    for (const Item& item : items) {
        if (throwsShadow(item, camera)) item.drawable->draw();
    }
    drawsShadows = false;
    return view;
}

void prepare(GpuShader& shader, const ViewCamera& camera, const Sun& sun, const Matrix4& shadowView) {
    const auto withoutAlpha = [](Color color) { return Vector3{color.r, color.g, color.b}; };
    const RenderSettings& settings = RenderSettings::current();
    const float start = settings.fogKind == FogKind::Linear ? settings.fogStart : settings.fogDensity;
    shader.set("view", currentView);
    shader.set("eye", camera.object().position());
    shader.set("fogColor", settings.fogColor.withAlpha(settings.fog));
    shader.set("fog", Vector3{float(settings.fogKind), start, settings.fogEnd});
    shader.set("sunDirection", sun.direction);
    shader.set("sunColor", withoutAlpha(sun.color));
    shader.set("ambientColor", withoutAlpha(settings.ambientColor));
    shader.set("reflection", settings.reflectionIntensity);
    shader.set("shadowView", shadowView);
    shader.set("shadowStrength", sun.shadowStrength);
    shader.set("shadows", studio().shadows.texture());
}

void drawFor(const ViewCamera& camera, const GpuTarget& target) {
    Studio& s = studio();
    eyeRotation = camera.object().rotation();
    currentView = camera.projection() * camera.view();
    collect(camera);
    const Sun sun = sunFor(camera);
    const Matrix4 shadowView = drawShadows(camera, sun.direction);
    std::erase_if(items, [&](const Item& item) { return !camera.sees(item.bounds); });
    std::sort(items.begin(), items.end(), comesFirst);

    Gpu::drawOn(target);
    Gpu::area(camera.pixelArea());
    Gpu::clearDepth();
    s.background.shader.set("upper", camera.backgroundColor);
    s.background.shader.set("lower", camera.backgroundColor * camera.lowerTint);
    Gpu::draw(s.everywhere, s.background.shader, {});
    for (Program* program : {&s.solid, &s.flat, &s.shadow, &s.particle}) {
        prepare(program->shader, camera, sun, shadowView);
    }
    for (const Item& item : items) item.drawable->draw();
}

}  // namespace

// Everything, from the cameras to the canvases.
const GpuTarget& Drawing::drawAll() {
    Studio& s = studio();
    if (s.whole.size() != Window::size()) {
        s.scene = GpuTarget(Window::size(), {.depth = true, .smooth = true});
        s.whole = GpuTarget(Window::size(), {.depth = true});
    }
    for (ScenePicture* picture : scenePictures) {
        const ViewCamera* camera = picture->prepare();
        if (!camera) continue;
        drawFor(*camera, picture->smooth_);
        picture->smooth_.copyTo(picture->plain_);
    }
    Gpu::drawOn(s.scene);
    Gpu::clear({0, 0, 0, 1});
    std::ranges::sort(cameras, {}, &ViewCamera::order);
    for (const ViewCamera* camera : cameras) drawFor(*camera, s.scene);
    s.scene.copyTo(s.whole);
    Gpu::drawOn(s.whole);
    UiCanvas::drawAll();
    return s.whole;
}

void Drawing::frame() {
    if (Window::size().x < 1 || Window::size().y < 1) return;
    drawAll().copyToWindow();
    Window::show();
}

Pixels Drawing::picture() { return drawAll().read(); }

const Matrix4& Drawing::view() { return currentView; }

const ViewCamera* Drawing::topmostCamera(Layer layer) {
    const ViewCamera* topmost = nullptr;
    for (const ViewCamera* camera : cameras) {
        if ((camera->layers & maskOf(layer)) && (!topmost || camera->order >= topmost->order))
            topmost = camera;
    }
    return topmost;
}

void Drawing::mesh(Drawable& drawable, const GpuMesh& mesh, const Matrix4& place, Color tint,
                   const GpuTexture* picture) {
    Studio& s = studio();
    if (drawsShadows) {
        s.depth.shader.set(s.depth.place, place);
        // The far sides: the lit side of a round body then lies well before them, and never shades itself.
        const GpuState state{.blend = false, .depth = GpuState::TestAndWrite, .sides = GpuState::Back};
        return Gpu::draw(mesh, s.depth.shader, state);
    }
    const Material& material = materialOf(drawable);
    Program& program = s.of(material.shader);
    program.shader.set(program.place, place);
    program.shader.set(program.tint, tint);
    if (!picture) picture = material.sprite ? &material.sprite->texture() : &s.white;
    program.shader.set(program.picture, *picture);
    for (const auto& [standard, at] : program.values) {
        const Color* const value = valueOf(drawable, standard->key);
        program.shader.set(at, value ? *value : standard->value);
    }
    const bool isSolid = material.shader == Shader::Solid;
    Gpu::draw(mesh, program.shader,
              {.depth = isSolid ? GpuState::TestAndWrite : GpuState::Test,
               .sides = isSolid ? GpuState::Front : GpuState::Both});
}

Quaternion Drawing::eyeRotation() { return ::eyeRotation; }

void Drawing::add(Drawable& drawable) {
    drawable.index_ = int(drawables.size());
    drawables.push_back(&drawable);
}

void Drawing::remove(Drawable& drawable) {
    drawables.back()->index_ = drawable.index_;
    drawables[std::size_t(drawable.index_)] = drawables.back();
    drawables.pop_back();
}

void Drawing::add(ViewCamera& camera) { cameras.push_back(&camera); }
void Drawing::remove(ViewCamera& camera) { std::erase(cameras, &camera); }
void Drawing::add(SunLight& light) { lights.push_back(&light); }
void Drawing::remove(SunLight& light) { std::erase(lights, &light); }
void Drawing::add(ScenePicture& picture) { scenePictures.push_back(&picture); }
void Drawing::remove(ScenePicture& picture) { std::erase(scenePictures, &picture); }

const char* enumNames(FogKind) { return "Linear, Exponential, ExponentialSquared"; }

RenderSettings& RenderSettings::current() {
    static RenderSettings settings;
    return settings;
}
