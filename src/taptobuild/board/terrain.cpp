#include "taptobuild/board/terrain.h"

#include "components/game.h"
#include "engine/render/camera.h"
#include "framework/helpers/assets.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/discovery/discovery.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/floating_texts.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

ObscurementSystem::ObscurementSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.tapToBuild, {M::LockedAreaMap().Added()}), contexts_(contexts) {}

// True when it has just come to light.
static bool updateObscured(TapToBuildContext& game, TapToBuildEntity& entity, Vector2Int cell) {
    const bool wasObscured = entity.isObscured();
    entity.isObscured(GridService::IsBoardPositionLocked(game, cell));
    return wasObscured && !entity.isObscured();
}

void ObscurementSystem::Trigger() {
    TapToBuildContext& game = contexts_.tapToBuild;
    if (!game.hasLoadedBoard()) return;
    std::set<std::string> revealed;
    for (TapToBuildEntity& object : game.GetEntities(M::BoardPosition())) {
        if (updateObscured(game, object, object.boardPosition().Value))
            revealed.insert(object.objectId().Value);
    }
    for (TapToBuildEntity& vine : game.GetEntities(M::VineArea())) {
        if (!updateObscured(game, vine, vine.vineArea().Value) || vine.hasAsset()) continue;
        if (const VineAreaData* written = loadedBoard(game).VineAreas.find(vine.vineArea().Value))
            AddAsset(vine, Configs::TapToBuildBoard->VineAreasFolderPath + written->AssetPath);
    }
    for (const std::string& id : revealed) TryDiscovery(game, id);
}

AdjustLockedAreaLevelDisplaysSystem::AdjustLockedAreaLevelDisplaysSystem(Contexts& contexts)
    : UnfilteredReactiveSystem(contexts.tapToBuild, {M::LockedAreaMap().Added()}),
      game_(contexts.tapToBuild) {}

void AdjustLockedAreaLevelDisplaysSystem::Trigger() {
    std::vector<TapToBuildEntity*> areas;
    game_.GetGroup(M::LockedArea().NoneOf(M::Destroyed())).GetEntities(areas);
    std::ranges::stable_sort(areas, {},
                             [](const TapToBuildEntity* area) { return area->lockedArea().Level; });
    for (int rank = 0; TapToBuildEntity * area : areas)
        area->isLockedAreaLevelDisplayed(rank++ < Configs::TapToBuild->DisplayedLockedAreaLevels);
}

UnlockVineSystem::UnlockVineSystem(Contexts& contexts)
    : ReactiveSystem(contexts.tapToBuild, {M::Evolved().Added()}), contexts_(contexts) {}

void UnlockVineSystem::Execute(Entities evolved) {
    for (const TapToBuildEntity& object : evolved) {
        for (const Vector2Int step : Neighbours) {
            TapToBuildEntity* vine =
                GetEntityWithVineArea(contexts_.tapToBuild, object.boardPosition().Value + step);
            if (vine && !vine->isObscured() && !vine->isDestroyed()) Hit(*vine);
        }
    }
}

void UnlockVineSystem::Hit(TapToBuildEntity& vine) {
    TapToBuildContext& game = contexts_.tapToBuild;
    const Vector2Int cell = vine.vineArea().Value;
    const int hitsLeft = vine.vineArea().Hit - 1;
    const Vector3 place = vine.tapToBuildPosition3().Value;
    vine.ReplaceVineArea(cell, vine.vineArea().InitialHit, hitsLeft);
    ShowFloatingHitText(contexts_, game.camera().Value->worldToScreen(place + Up));
    CreateEffect(game, "VFX/VineHit", {.position = place});
    playSound(Configs::TapToBuildEffects->VineHitAudio);
    if (hitsLeft > 0) return;

    vine.AddVineAreaRemoved(cell);
    game.vineAreaMap().Value->erase(cell);
    vine.isDestroyed(true);
}

class ObscuredAssetSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit ObscuredAssetSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild,
                                   {M::ObscuredAsset().Added(), M::LockedAreaMap().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        for (TapToBuildEntity& object : game_.GetEntities(M::ObscuredAsset().NoneOf(M::Destroyed()))) {
            if (object.hasAsset() ||
                GridService::IsBoardPositionLocked(game_, object.obscuredAsset().Position))
                continue;
            AddAsset(object, object.obscuredAsset().Value);
            object.RemoveObscuredAsset();
        }
    }

private:
    TapToBuildContext& game_;
};

ObscuredAssetFeature::ObscuredAssetFeature(Contexts& contexts) { Add<ObscuredAssetSystem>(contexts); }

class ElevationSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit ElevationSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::LoadedBoard().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override {
        if (!game_.hasLoadedBoard()) return;
        if (ground_) ground_->destroy();
        ground_ = &SceneObject::create("RaisedGround");
        const auto& kinds = Configs::TapToBuildBoardObject->ElevationConfigs;
        for (const ElevatedTileData& raised : loadedBoard(game_).ElevatedTiles) {
            const auto kind = std::ranges::find(kinds, raised.Id, &ElevatedTileConfig::Id);
            if (kind != kinds.end()) raise(raised.Position, *kind);
        }
    }

private:
    void raise(Vector2Int cell, const ElevatedTileConfig& kind) {
        if (TapToBuildEntity* tile = GetEntityWithTilePosition(game_, cell))
            tile->ReplaceElevated(kind.Level, kind.Offset);
        if (TapToBuildEntity* object = GetEntityWithBoardPosition(game_, cell))
            object->ReplaceTapToBuildPosition3(GridService::GridToWorldWithElevation(game_, cell));
        const float rise = Configs::TapToBuild->ElevationFactorForTiles * kind.Offset;
        Assets::Instantiate(kind.Asset, ground_.get()).position(GridService::GridToWorld(cell) + Up * rise);
    }

    TapToBuildContext& game_;
    Ref<SceneObject> ground_;
};

ElevationFeature::ElevationFeature(Contexts& contexts) { Add<ElevationSystem>(contexts); }

}  // namespace TapToBuild
