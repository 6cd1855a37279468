// Draws a template, or a level, as a player would see it, without a display.
#include <filesystem>
#include <iostream>
#include <string_view>

#include "../level_stage/level_stage.h"
#include "device/device.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/core/asset_library.h"
#include "engine/engine.h"
#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_kind.h"
#include "features/shared/levels/level_reader.h"
#include "features/shared/skins/snake_skin.h"
#include "framework/text/localization.h"

// The defaults are set elsewhere, such as the second and the view in draw() and the type in
// LevelOptions, so a change there needs one here.
static constexpr const char* Usage = R"(picture TEMPLATE FILE.png [options]
picture level:NAME FILE.png [options]
  --size WIDTHxHEIGHT   1080x1920 unless told otherwise
  --after SECONDS       of the game's time, when things have arrived (1)
  --from above|front    where a body is seen from (above)
  --type TYPE           of a level: Normal, Bonus, Plexen3D …
  --skin SKIN           that its snakes wear: Skin1A, Skin2 …
  --turn RIGHT,UP       turns a level in space by so many degrees
  --tap ID              taps that snake of a level first; any number of them
)";

// Stands where everything that was placed fits into the picture.
static void addCamera(bool fromFront) {
    // The corners start inside out, so the first box replaces both. If no drawable counted, low.x
    // is still above high.x and a box of size one at the origin stands in.
    Vector3 low{1e9f, 1e9f, 1e9f}, high = -low;
    for (Drawable* drawable : World::findAll<Drawable>()) {
        if (drawable->material() && drawable->material()->shader == Shader::Shadow)
            continue;  // a mere ground
        const Box box = drawable->bounds();
        low = lowest(low, box.min());
        high = highest(high, box.max());
    }
    const Box all = low.x <= high.x ? Box::between(low, high) : Box{{}, One};
    auto& camera = SceneObject::create("Camera").add<ViewCamera>();
    camera.fieldOfView = 30;
    const float width = all.extents.x / camera.aspect();
    const float height = fromFront ? all.extents.y : all.extents.z,
                depth = fromFront ? all.extents.z : all.extents.y;
    // Half of the 30 degrees sees the extents, taken as half sizes, and the width is first turned
    // into the height it needs. With an aspect of 0.5625, 0.9 across needs 1.6, and 1.15 * 1.6 /
    // tan 15° gives about 6.9. The depth is added so that the near side fits too, and the 0.01
    // keeps the distance above zero for things without size.
    const float distance = 1.15f * std::max({width, height, 0.01f}) / std::tan(15 * DegreesToRadians) + depth;
    camera.nearest = distance / 100;
    camera.farthest = distance * 10;
    // Tipped down before it is placed, because the position is reckoned from the camera's forward
    // direction.
    if (!fromFront) camera.object().localAngles({90, 0, 0});
    camera.object().position(all.center - camera.object().forward() * distance);
}

static bool placeTemplate(const char* name, bool fromFront) {
    const auto asset = AssetLibrary::load<Template>(name);
    if (!asset) return false;
    SceneObject* canvas = nullptr;
    // Something with a rect but no canvas of its own gets one as its parent; anything else is
    // placed with no parent.
    if (asset->root().rect() && !asset->get<UiCanvas>()) {
        canvas = &SceneObject::create("Canvas");
        canvas->add<UiCanvas>();
    }
    asset->instantiate(canvas);
    Engine::frame(1.0 / 60);  // bodies take their shape
    // The camera is added after that frame, since it measures the bodies. A template that brings
    // its own camera keeps it, and then fromFront has no effect.
    if (!World::find<ViewCamera>()) addCamera(fromFront);
    return true;
}

struct LevelOptions {
    std::string_view type = LevelKind::Normal;
    std::optional<std::int64_t> skin;
    std::vector<int> taps;  // half a second apart
    Vector2 turn;
};

static bool placeLevel(std::optional<LevelStage>& stage, std::string_view name, const LevelOptions& options) {
    const std::shared_ptr<LevelConfig> level = loadLevel(name);
    if (!level) return false;
    // The type has to be set before show(), which reads it.
    stage.emplace().type = options.type;
    stage->show(level);
    if (options.type == LevelKind::Plexen3D) AssetLibrary::load<Template>("Plexen3DSky")->instantiate();
    if (options.skin) {
        // The snakes exist only once the level is shown, and before the taps none has been sent
        // off by them.
        for (SnakeController* snake : stage->remaining()) snake->SetSkin(SkinEnum(*options.skin), true);
    }
    // Each tap, the first one too, waits half a second, or 30 frames. An ID that isn't found is
    // passed over, though its wait has gone by.
    for (const int id : options.taps) {
        stage->play(0.5);
        if (const SnakeController* snake = stage->snake(id)) stage->tap(*snake);
    }
    if (options.turn != Vector2{}) stage->turn(options.turn);
    return true;
}

static int showUsage() {
    std::cerr << Usage;
    return 2;
}

static int draw(int count, char** arguments) {
    if (count < 3) return showUsage();
    EngineOptions options;
    options.hasWindow = false;
    options.contentFolder = CONTENT_FOLDER;
    options.dataFolder = std::string(arguments[2]) + ".data";  // not the player's own
    double seconds = 1;
    bool fromFront = false;
    LevelOptions level;
    // Options come in pairs, and a last one without a value is passed over. A size, time, turn or
    // skin that can't be read falls through the checks to the usage, as an unknown name does.
    for (int i = 3; i + 1 < count; i += 2) {
        const std::string_view name = arguments[i], value = arguments[i + 1];
        if (name == "--size" && std::sscanf(value.data(), "%dx%d", &options.width, &options.height) == 2)
            continue;
        if (name == "--after" && std::sscanf(value.data(), "%lf", &seconds) == 1) continue;
        if (name == "--turn" && std::sscanf(value.data(), "%f,%f", &level.turn.x, &level.turn.y) == 2)
            continue;
        if (name == "--type") {
            level.type = value;
            continue;
        }
        if (name == "--skin" && (level.skin = enumValue(enumNames(SkinEnum{}), value))) continue;
        if (name == "--tap") {
            level.taps.push_back(std::atoi(value.data()));
            continue;
        }
        if (name != "--from") return showUsage();
        // Any value but "front" means from above.
        fromFront = value == "front";
    }
    if (options.width < 1 || options.height < 1) return showUsage();

    Engine::start(options, Device::phone());
    LocalizationService::Instance().Init(Contexts::sharedInstance());
    const std::string_view what = arguments[1], levelWord = "level:";
    std::optional<LevelStage> stage;
    const bool isPlaced = what.starts_with(levelWord)
                              ? placeLevel(stage, what.substr(levelWord.size()), level)
                              : placeTemplate(arguments[1], fromFront);
    if (!isPlaced) return 1;
    // With 0 seconds no further frame is run before the picture is taken.
    for (double time = 0; time < seconds; time += 1.0 / 60) Engine::frame(1.0 / 60);
    const bool written = Engine::picture(arguments[2]);
    // The stage destroys its objects in the scene, so it has to go while the engine still runs.
    stage.reset();
    Engine::stop();
    // Comes before the result is looked at, so the folder also goes when the picture couldn't be
    // written.
    std::filesystem::remove_all(options.dataFolder);
    if (!written) std::cerr << "The picture can't be written to " << arguments[2] << "\n";
    return written ? 0 : 1;
}

int main(int count, char** arguments) {
    try {
        return draw(count, arguments);
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
