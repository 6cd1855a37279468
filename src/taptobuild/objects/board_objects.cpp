#include "taptobuild/objects/board_objects.h"

#include "components/game.h"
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

Vector3 pixelOf(const TapToBuildEntity& object) {
    return Contexts::sharedInstance()
        .game.camera()
        .Value->worldToScreen(object.tapToBuildPosition3().Value)
        .xy();
}

void removeObject(TapToBuildContext& game, TapToBuildEntity& object) {
    if (object.hasBoardPosition()) object.RemoveBoardPositionWithMap(game);
    object.isDestroyed(true);
}

void removeWithPoof(TapToBuildContext& game, TapToBuildEntity& object) {
    ::CreateEffect(Contexts::sharedInstance().game, "VFX/DisappearancePoof",
                   {.position = GridService::GridToWorld(object.boardPosition().Value)});
    removeObject(game, object);
}

TapToBuildEntity* throwObject(TapToBuildContext& game, const std::string& objectId, Vector2Int from,
                              Vector2Int to) {
    TapToBuildEntity* object = BoardGenerator::CreateBoardObject(game, {objectId, to});
    if (object) {
        TweenService::Move(*object, GridService::GridToWorldWithElevation(game, from),
                           GridService::GridToWorldWithElevation(game, to));
    }
    return object;
}

static void spawnAnywhere(TapToBuildContext& game, const std::string& objectId) {
    const BoardObjectConfig* config = findObject(game, objectId);
    if (!config) return;
    if (const auto cell = GridService::TryGetNearestEmptyGridPosition(game, {0, 0}, config->Size))
        BoardGenerator::CreateBoardObject(game, {objectId, *cell});
}

static void addObjectCheats() {
    static std::string objectToSpawn = "wood_1";
    DebugConsole::option({.category = "TapToBuild Objects",
                          .name = "ObjectToSpawn",
                          .read = [] { return objectToSpawn; },
                          .write = [](const std::string& id) { objectToSpawn = id; }});
    addCheat("Objects", "Spawn", [](TapToBuildContext& game) { spawnAnywhere(game, objectToSpawn); });
    addCheat("Objects", "SpawnCurrentRVCrate", [](TapToBuildContext& game) {
        if (game.hasCurrentSpawnChestOptions()) spawnAnywhere(game, game.currentSpawnChestOptions().Rv);
    });
    addCheat("Objects", "SpawnCurrentIAPCrate", [](TapToBuildContext& game) {
        if (game.hasCurrentSpawnChestOptions()) spawnAnywhere(game, game.currentSpawnChestOptions().Iap);
    });
}

BoardObjectFeature::BoardObjectFeature(Contexts& contexts) {
    Add<ActivateBoardObjectSystem>(contexts);
    Add<StackDepletedSystem>(contexts);
    Add<EvolutionSystem>(contexts);
    Add<Flasher2DSystem>(contexts);
    Add<AssignStackUiSystem>(contexts);
    Add<ObscurementSystem>(contexts);
    Add<AdjustLockedAreaLevelDisplaysSystem>(contexts);
    Add<RefreshSpawnChestOptionsSystem>(contexts);
    Add<UnlockVineSystem>(contexts);
    addObjectCheats();
}

// One canvas serves all boards of a visit.
class InitializeInputCanvasSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit InitializeInputCanvasSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::LoadedBoard().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        AddAsset(game_.CreateEntity(), "Input Canvas");
        Deactivate();
    }

private:
    TapToBuildContext& game_;
};

InputFeature::InputFeature(Contexts& contexts) {
    Add<InitializeInputCanvasSystem>(contexts);
    Add<DroppedObjectSystem>(contexts);
}

}  // namespace TapToBuild
