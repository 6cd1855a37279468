/*
 * Registers the systems that act on board objects and supplies the helpers with which other code
 * puts objects on the board and takes them off. Board changes take effect at once: a removed
 * object gives up its cells immediately, and a thrown one holds its destination while still
 * flying. Cell searches later in the same frame can therefore rely on the map. The cheats take the
 * same path through BoardGenerator as ordinary spawning.
 */
#include "taptobuild/objects/board_objects.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/render/camera.h"
#include "taptobuild/board/board_generator.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/terrain.h"
#include "taptobuild/objects/activation.h"
#include "taptobuild/objects/dropping.h"
#include "taptobuild/objects/evolution.h"
#include "taptobuild/objects/flasher.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/objects/spawn_options.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/ui/moving.h"

namespace TapToBuild {

// Works from the drawn position, not the cell, so it still answers for an object that has just
// left the board; evolution rewards depend on that.
Vector3 pixelOf(const TapToBuildEntity& object) {
    return game().camera().Value->worldToScreen(object.tapToBuildPosition3().Value).xy();
}

// The check lets this be called for an object that holds no cell, where there is nothing to clear
// from the map.
void removeObject(TapToBuildEntity& object) {
    if (object.hasBoardPosition()) object.RemoveBoardPositionWithMap();
    object.isDestroyed(true);
}

// The effect comes first because it reads the board position, which removeObject takes away. The
// object must therefore still have its cell.
void removeWithPoof(TapToBuildEntity& object) {
    CreateEffect("VFX/DisappearancePoof",
                 {.position = GridService::GridToWorld(object.boardPosition().Value)});
    removeObject(object);
}

// The new object belongs to the target cell from the start, and the flight is only movement on
// screen. Callers must expect null when nothing could be created.
TapToBuildEntity* throwObject(const std::string& objectId, Vector2Int from, Vector2Int to) {
    TapToBuildEntity* object = BoardGenerator::CreateBoardObject({objectId, to});
    if (object) {
        TweenService::Move(*object, GridService::GridToWorldWithElevation(from),
                           GridService::GridToWorldWithElevation(to));
    }
    return object;
}

// An unknown id throws, while a board without room for the object's size is passed over silently.
static void spawnAnywhere(const std::string& objectId) {
    const BoardObjectConfig* config = findObject(objectId);
    if (!config) throw std::invalid_argument("No object is named \"" + objectId + "\"");
    if (const auto cell = GridService::TryGetNearestEmptyGridPosition({0, 0}, config->Size))
        BoardGenerator::CreateBoardObject({objectId, *cell});
}

static void addObjectCheats() {
    static std::string objectToSpawn = "wood_1";
    DebugConsole::option({.category = "TapToBuild Objects",
                          .name = "ObjectToSpawn",
                          .read = [] { return objectToSpawn; },
                          .write = [](const std::string& id) { objectToSpawn = id; }});
    addCheat("Objects", "Spawn", [] { spawnAnywhere(objectToSpawn); });
    addCheat("Objects", "SpawnCurrentRVCrate", [] {
        if (mode().hasCurrentSpawnChestOptions()) spawnAnywhere(mode().currentSpawnChestOptions().Rv);
    });
    addCheat("Objects", "SpawnCurrentIAPCrate", [] {
        if (mode().hasCurrentSpawnChestOptions()) spawnAnywhere(mode().currentSpawnChestOptions().Iap);
    });
}

BoardObjectFeature::BoardObjectFeature() {
    Add<ActivateBoardObjectSystem>();
    Add<StackDepletedSystem>();
    Add<EvolutionSystem>();
    Add<Flasher2DSystem>();
    Add<AssignStackUiSystem>();
    Add<ObscurementSystem>();
    Add<AdjustLockedAreaLevelDisplaysSystem>();
    Add<RefreshSpawnChestOptionsSystem>();
    Add<UnlockVineSystem>();
    addObjectCheats();
}

namespace {

// One canvas serves all boards of a visit.
struct InitializeInputCanvasSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    InitializeInputCanvasSystem()
        : UnfilteredReactiveSystem(mode(), {TapToBuildMatcher::LoadedBoard().Added()}) {}

    void Trigger() override {
        AddAsset(mode().CreateEntity(), "Input Canvas");
        // Later boards add LoadedBoard again; without this each would bring another canvas.
        Deactivate();
    }
};

}  // namespace

InputFeature::InputFeature() {
    Add<InitializeInputCanvasSystem>();
    Add<DroppedObjectSystem>();
}

}  // namespace TapToBuild
