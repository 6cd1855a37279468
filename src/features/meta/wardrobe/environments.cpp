/*
 * Puts the selected environment behind the board and loads the theme named in its catalogue
 * record. LoadEnvironment, which Execute calls, does it with an entity that carries an asset
 * reference; LoadEnvironmentAsync does it with a whole scene and keeps its progress on the board
 * context. The view follows the camera and hides itself by game state, while the backdrop paints
 * its picture in three bands.
 */
#include "features/meta/wardrobe/environments.h"

#include "components/coilvane.h"
#include "engine/core/asset_library.h"
#include "engine/render/camera.h"
#include "engine/scene/world.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/skins/skin_game_service.h"
#include "ui/controls/theme.h"

static std::string nameOf(EnvironmentEnum environment) {
    return std::string(enumName(enumNames(environment), std::int64_t(environment)));
}

// Null, with a warning in the log, when the catalogue is absent or has no such entry, so callers
// must check. Otherwise the pointer leads into the catalogue itself.
static const Environment* recordOf(EnvironmentEnum environment) {
    if (const auto& catalog = Configs::Coilvane->EnvironmentsCatalog) {
        const auto found = std::ranges::find(catalog->Environments, environment, &Environment::EnumValue);
        if (found != catalog->Environments.end()) return &*found;
    }
    logWarning("Skins", "The catalogue has no " + nameOf(environment));
    return nullptr;
}

static void wearTheme(const std::string& name) {
    if (auto theme = AssetLibrary::load<PrefabThemeConfig>(name))
        ConfigCatalog::OverrideConfig(std::move(theme));
}

static Vector3 underCamera() {
    const Vector3 eye =
        game().hasCamera() && game().camera().Value ? game().camera().Value->object().position() : Vector3{};
    return {eye.x, -1, eye.z};
}

EnvironmentSelectedSystem::EnvironmentSelectedSystem() : SkinChoiceSystem(SkinType::Environment) {}

void EnvironmentSelectedSystem::LoadEnvironment() {
    const EnvironmentEnum environment = SkinGameService::GetSelectedEnvironment();
    if (game().hasEnvironment() && game().environment().Value == environment) return;
    // Looked up before the old backdrop is touched, so an environment without a record leaves the
    // present one standing.
    const Environment* record = recordOf(environment);
    if (!record) return;

    // There is only ever one, and the old entity lives until the end of the frame.
    if (GameEntity* old = game().environmentEntity()) {
        old->RemoveEnvironment();
        old->isDestroyed(true);
    }
    GameEntity& backdrop = game().CreateEntity();
    backdrop.AddEnvironment(environment);
    backdrop.AddAssetReference(AssetReference(record->EnvironmentReference), false);
    backdrop.AddPosition3(underCamera());
    // The theme is captured by value, so the delayed call doesn't lean on the record.
    restyling_ = callLater(nullptr, 0.1f, [theme = record->Theme] { wearTheme(theme); }).realTime();
}

static Scene* sceneNamed(std::string_view name) {
    for (const auto& scene : World::scenes()) {
        if (scene->name() == name) return scene.get();
    }
    return nullptr;
}

void EnvironmentSelectedSystem::TryToLoadEnvironment() {
    if (!board().isLoadingEnvironment()) LoadEnvironmentAsync();
}

Task<> EnvironmentSelectedSystem::LoadEnvironmentAsync() {
    // While this is set TryToLoadEnvironment does nothing, which keeps two loads from overlapping.
    board().isLoadingEnvironment(true);
    if (board().hasLoadedEnvironment()) {
        World::removeScene(*board().loadedEnvironment().Value);
        board().RemoveLoadedEnvironment();
        co_await Wait::frame();
    }
    const EnvironmentEnum environment = SkinGameService::GetSelectedEnvironment();
    loadScene(nameOf(environment));
    co_await Wait::frame();
    if (Scene* scene = sceneNamed(nameOf(environment))) {
        World::activeScene(*scene);
        board().ReplaceLoadedEnvironment(scene);
        if (const Environment* record = recordOf(environment)) wearTheme(record->Theme);
    }
    board().isLoadingEnvironment(false);
    // A choice made during the load was turned away by the flag, so it is picked up here; the flag
    // must be cleared first, or this call would be refused too.
    if (SkinGameService::GetSelectedEnvironment() != environment) TryToLoadEnvironment();
}

void BaseEnvironmentView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddPosition3Listener(*this);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyCameraMovedListener(*this);
    entity.AddAnyMainMenuListener(*this);
    updateVisibility();
}

// Moves only the object; the entity's Position3 isn't written.
void BaseEnvironmentView::OnAnyCameraMoved(GameEntity&) { object().position(underCamera()); }

void BaseEnvironmentView::updateVisibility() {
    object().active(!board().isPlexen3DEnabled() && !game().isMainMenu());
}

void EnvironmentBackdrop::paint(Painting& painting, Vector2 window) {
    constexpr float Scenery = 0.2f;       // of the picture, at each end
    constexpr float BesideBoard = 0.23f;  // of the window, above and below the largest boards
    const GpuTexture* picture = texture();
    if (!picture) return;
    const Vector2 part = partSeen(window);
    // With part.y = 0.8, rows is min(0.2, 0.184) = 0.184 and end is 0.23 of the window, so the
    // middle 0.6 of the picture goes into 0.54 of the height. With part.y = 1 both are 0.2 and
    // nothing is squeezed.
    const float rows = std::min(Scenery, BesideBoard * part.y), end = window.y * rows / part.y;
    const auto show = [&](float bottom, float height, float firstRow, float rowCount) {
        painting.picture({0, bottom, window.x, height}, *picture,
                         {(1 - part.x) / 2, firstRow, part.x, rowCount}, {}, {});
    };
    show(window.y - end, end, Scenery - rows, rows);
    show(end, window.y - 2 * end, Scenery, 1 - 2 * Scenery);
    show(0, end, 1 - Scenery, rows);
}
