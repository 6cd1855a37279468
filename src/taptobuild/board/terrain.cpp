/*
 * Keeps entities in step with what covers and raises the land. A change of LockedAreaMap starts
 * the work on clouds: objects and vines are flagged as obscured or revealed, views held back are
 * handed out, and the areas lowest in level are marked to show it. Evolved objects hit the vines
 * beside them, but only those not flagged as obscured. Raised ground is built anew for each loaded
 * board.
 */
#include "taptobuild/board/terrain.h"

#include "components/game.h"
#include "ecs/contexts.h"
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

ObscurementSystem::ObscurementSystem() : UnfilteredReactiveSystem(mode(), {M::LockedAreaMap().Added()}) {}

// True when it has just come to light.
static bool updateObscured(TapToBuildEntity& entity, Vector2Int cell) {
    // Read before it is overwritten: what was never obscured doesn't count as revealed.
    const bool wasObscured = entity.isObscured();
    entity.isObscured(GridService::IsBoardPositionLocked(cell));
    return wasObscured && !entity.isObscured();
}

void ObscurementSystem::Trigger() {
    if (!mode().hasLoadedBoard()) return;
    // Three objects of one id that come to light together make one attempt at discovery.
    std::set<std::string> revealed;
    for (TapToBuildEntity& object : mode().GetEntities(M::BoardPosition())) {
        if (updateObscured(object, object.boardPosition().Value)) revealed.insert(object.objectId().Value);
    }
    for (TapToBuildEntity& vine : mode().GetEntities(M::VineArea())) {
        // A revealed vine without a view gets one by the path written for its cell; if the board
        // has no entry there, it stays without.
        if (!updateObscured(vine, vine.vineArea().Value) || vine.hasAsset()) continue;
        if (const VineAreaData* written = loadedBoard().VineAreas.find(vine.vineArea().Value))
            AddAsset(vine, Configs::TapToBuildBoard->VineAreasFolderPath + written->AssetPath);
    }
    for (const std::string& id : revealed) TryDiscovery(id);
}

AdjustLockedAreaLevelDisplaysSystem::AdjustLockedAreaLevelDisplaysSystem()
    : UnfilteredReactiveSystem(mode(), {M::LockedAreaMap().Added()}) {}

void AdjustLockedAreaLevelDisplaysSystem::Trigger() {
    std::vector<TapToBuildEntity*> areas;
    mode().GetGroup(M::LockedArea().NoneOf(M::Destroyed())).GetEntities(areas);
    // Areas are counted, not levels: with 2 to display, levels 5, 3, 9 mark 3 and 5, while 3, 3, 5
    // mark both areas of level 3. The others are set to false, which clears earlier marks.
    std::ranges::stable_sort(areas, {},
                             [](const TapToBuildEntity* area) { return area->lockedArea().Level; });
    for (int rank = 0; TapToBuildEntity * area : areas)
        area->isLockedAreaLevelDisplayed(rank++ < Configs::TapToBuild->DisplayedLockedAreaLevels);
}

static void hit(TapToBuildEntity& vine) {
    const Vector2Int cell = vine.vineArea().Value;
    const int hitsLeft = vine.vineArea().Hit - 1;
    const Vector3 place = vine.tapToBuildPosition3().Value;
    vine.ReplaceVineArea(cell, vine.vineArea().InitialHit, hitsLeft);
    showFloatingHitText(mode().camera().Value->worldToScreen(place + Up));
    CreateEffect("VFX/VineHit", {.position = place});
    playSound(Configs::TapToBuildEffects->VineHitAudio);
    if (hitsLeft > 0) return;

    // The entity is only flagged as destroyed here. UnlockVineSystem skips flagged vines, so a
    // second evolution beside it in the same pass doesn't take it below 0.
    vine.AddVineAreaRemoved(cell);
    mode().vineAreaMap().Value->erase(cell);
    vine.isDestroyed(true);
}

UnlockVineSystem::UnlockVineSystem() : ReactiveSystem(mode(), {M::Evolved().Added()}) {}

void UnlockVineSystem::Execute(Entities evolved) {
    // Evolutions count one by one: two beside a vine with 3 hits left bring it to 1.
    for (const TapToBuildEntity& object : evolved) {
        for (const Vector2Int step : Neighbours) {
            TapToBuildEntity* vine = GetEntityWithVineArea(mode(), object.boardPosition().Value + step);
            if (vine && !vine->isObscured() && !vine->isDestroyed()) hit(*vine);
        }
    }
}

namespace {

struct ObscuredAssetSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    // Both triggers are needed: an object may get its ObscuredAsset on open land, or have its
    // clouds lifted later.
    ObscuredAssetSystem()
        : UnfilteredReactiveSystem(mode(), {M::ObscuredAsset().Added(), M::LockedAreaMap().Added()}) {}

    void Trigger() override {
        for (TapToBuildEntity& object : mode().GetEntities(M::ObscuredAsset().NoneOf(M::Destroyed()))) {
            if (object.hasAsset() || GridService::IsBoardPositionLocked(object.obscuredAsset().Position))
                continue;
            AddAsset(object, object.obscuredAsset().Value);
            // Removed last, since the line above reads the asset's name from it; without it the
            // object isn't handled again.
            object.RemoveObscuredAsset();
        }
    }
};

}  // namespace

ObscuredAssetFeature::ObscuredAssetFeature() { Add<ObscuredAssetSystem>(); }

namespace {

struct ElevationSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    ElevationSystem() : UnfilteredReactiveSystem(mode(), {M::LoadedBoard().Added()}) {}

    void Trigger() override {
        if (!mode().hasLoadedBoard()) return;
        if (ground_) ground_->destroy();
        ground_ = &SceneObject::create("RaisedGround");
        const auto& kinds = Configs::TapToBuildBoardObject->ElevationConfigs;
        for (const ElevatedTileData& raised : loadedBoard().ElevatedTiles) {
            const auto kind = std::ranges::find(kinds, raised.Id, &ElevatedTileConfig::Id);
            if (kind != kinds.end()) raise(raised.Position, *kind);
        }
    }

private:
    void raise(Vector2Int cell, const ElevatedTileConfig& kind) {
        // Tile, object and drawing are handled independently: a cell that lacks the first two
        // still gets its raised drawing, at factor times offset, as 0.5 * 0.6 = 0.3 above the flat
        // cell.
        if (TapToBuildEntity* tile = GetEntityWithTilePosition(mode(), cell))
            tile->ReplaceElevated(kind.Level, kind.Offset);
        if (TapToBuildEntity* object = GetEntityWithBoardPosition(mode(), cell))
            object->ReplaceTapToBuildPosition3(GridService::GridToWorldWithElevation(cell));
        const float rise = Configs::TapToBuild->ElevationFactorForTiles * kind.Offset;
        Assets::Instantiate(kind.Asset, ground_.get()).position(GridService::GridToWorld(cell) + Up * rise);
    }

    Ref<SceneObject> ground_;
};

}  // namespace

ElevationFeature::ElevationFeature() { Add<ElevationSystem>(); }

}  // namespace TapToBuild
