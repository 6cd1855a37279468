#include "taptobuild/board/board_generator.h"

#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

using Cells = std::unordered_set<Vector2Int>;

static Rect worldAreaOf(RectInt area) {
    return {(float(area.x) - 0.5f) * CellSize, (float(area.y) - 0.5f) * CellSize,
            float(area.width) * CellSize, float(area.height) * CellSize};
}

static void beginBoard(TapToBuildContext& game, const std::vector<LockedAreaData>& lockedAreas) {
    game.SetLockedAreaMap(std::make_shared<Cells>());
    game.SetVineAreaMap(std::make_shared<Cells>());
    for (const LockedAreaData& data : lockedAreas) {
        const RectInt area = areaAt(data.Position, data.Size);
        TapToBuildEntity& clouds = game.CreateEntity();
        AddAssetString(clouds, Configs::TapToBuildBoard->LockedAreasFolderPath + data.ObjectId);
        clouds.AddTapToBuildPosition3(worldAreaOf(area).center());
        clouds.AddBoardButton(worldAreaOf(area));
        clouds.AddLockedArea(data.UnlockLevel, area);
        for (const Vector2Int cell : cellsOf(area)) game.lockedAreaMap().Value->insert(cell);
    }
}

// A vine under clouds gets its view when they lift.
static void createVine(TapToBuildContext& game, const VineAreaData& data, int hitsLeft) {
    if (data.AssetPath.empty() || GetEntityWithVineArea(game, data.Position)) return;
    TapToBuildEntity& vine = game.CreateEntity();
    if (!GridService::IsBoardPositionLocked(game, data.Position))
        AddAsset(vine, Configs::TapToBuildBoard->VineAreasFolderPath + data.AssetPath);
    vine.AddTapToBuildPosition3(GridService::GridToWorld(data.Position));
    vine.AddVineArea(data.Position, data.HitPoint, hitsLeft);
    vine.AddBoardButton(worldAreaOf(areaAt(data.Position)));
    game.vineAreaMap().Value->insert(data.Position);
}

static TapToBuildEntity& findOrCreateSpawnButton(TapToBuildContext& game) {
    if (TapToBuildEntity* button = findSpawnButton(game)) return *button;
    const Rect cells = Configs::TapToBuildBoard->SpawnButtonArea;
    const Vector2 middle = Vector2{cells.x, cells.y} * CellSize, size = cells.size() * CellSize;
    TapToBuildEntity& button = game.CreateEntity();
    AddAsset(button, "Base/SpawnButtonObject");
    button.AddTapToBuildPosition3(middle);
    button.AddBoardButton({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y});
    button.isSpawnButton(true);
    return button;
}

static void finishBoard(TapToBuildContext& game, const BoardMapData& board) {
    for (const TileObjectData& data : board.TileObjects) {
        TapToBuildEntity& tile = game.CreateEntity();
        tile.AddTile(data.ObjectId);
        tile.AddTilePosition(data.Position);
    }
    TapToBuildEntity& button = findOrCreateSpawnButton(game);
    if (isOnEventBoard(game))
        button.ReplaceActivationCost(TapToBuildCurrencyType::Stamina, Configs::TapToBuild->StaminaPerSpawn);
    else
        button.ReplaceActivationCost(TapToBuildCurrencyType::SoftCurrency,
                                     Configs::TapToBuild->SoftCurrencyPerSpawn);
}

void BoardGenerator::CreateBoard(TapToBuildContext& game, const BoardMapData& board) {
    beginBoard(game, board.LockedAreas);
    for (const VineAreaData& vine : board.VineAreas) createVine(game, vine, vine.HitPoint);
    for (const BoardObjectData& object : board.BoardObjects) CreateBoardObject(game, object);
    finishBoard(game, board);
}

static void restoreObject(TapToBuildContext& game, const SavedBoardObjectData& saved) {
    TapToBuildEntity* object = BoardGenerator::CreateBoardObject(game, saved);
    if (!object) return logWarning("TapToBuild", "A saved " + saved.ObjectId + " has no place on the board");
    // A crate that draws its loot anew can't hold more than it has drawn.
    const bool drawsAnew = object->hasLootData() && !saved.Loot;
    object->ReplaceStackSize(drawsAnew ? std::min(saved.StackSize, object->stackSize().Value)
                                       : saved.StackSize);
    if (!saved.Loot) return;
    object->ReplaceLootData(std::make_shared<std::vector<std::string>>(*saved.Loot));
    object->ReplaceLootIndex(saved.LootIndex);
}

static TapToBuildEntity* crateAt(TapToBuildContext& game, Vector2Int cell) {
    TapToBuildEntity* object = GetEntityWithBoardPosition(game, cell);
    return object && object->hasLootData() ? object : nullptr;
}

void BoardGenerator::CreateBoardFromSave(TapToBuildContext& game, const SavedBoardMapData& saved,
                                         const BoardMapData& board) {
    beginBoard(game, saved.LockedAreas);
    for (const SavedVineAreaData& vine : saved.VineAreas) createVine(game, vine, vine.CurrentHitPoint);
    for (const SavedBoardObjectData& object : saved.BoardObjects) restoreObject(game, object);
    for (const CrateExpirationTime& time : saved.IapCrates) {
        if (TapToBuildEntity* crate = crateAt(game, time.Position)) crate->ReplaceIapCrate(time.Value);
    }
    for (const CrateExpirationTime& time : saved.RvCrates) {
        if (TapToBuildEntity* crate = crateAt(game, time.Position)) crate->ReplacePremiumCrate(time.Value);
    }
    finishBoard(game, board);
}

// Objects in flight have no position, so they are found by their ids.
void BoardGenerator::DestroyCurrentBoard(TapToBuildContext& game) {
    game.RemoveLockedAreaMap();
    game.RemoveVineAreaMap();
    using M = TapToBuildMatcher;
    const auto parts = M::AnyOf(M::LockedArea(), M::BoardPosition(), M::ObjectId(), M::VineArea(), M::Tile());
    for (TapToBuildEntity& part : game.GetEntities(parts)) part.isDestroyed(true);
}

static void addStack(TapToBuildContext& game, TapToBuildEntity& object) {
    const ResourceNodeObjectConfig* node = findResourceNode(game, object.objectId().Value);
    const ResourceNodeLootObjectConfig* loot = node ? findLoot(game, node->LootId) : nullptr;
    if (!loot) return object.AddStackSize(1);

    const auto items = std::make_shared<std::vector<std::string>>(loot->GetLoot());
    object.AddStackSize(std::int32_t(items->size()));
    object.AddLootData(items);
    object.AddLootIndex(0);
}

TapToBuildEntity* BoardGenerator::CreateBoardObject(TapToBuildContext& game, const BoardObjectData& data) {
    const BoardObjectConfig* config = findObject(game, data.ObjectId);
    if (!config || GetEntityWithBoardPosition(game, data.Position)) return nullptr;

    TapToBuildEntity& object = game.CreateEntity();
    object.AddObjectId(data.ObjectId);
    object.AddObscuredAsset("Base/BoardObject", data.Position);
    object.AddVisualAssetReference(config->AssetReference);
    object.AddVisualAsset(GetBoardObjectPrefabPath(config->AssetPath));
    object.isDraggable(config->IsDraggable);
    object.isDeletable(config->CanDelete);
    addStack(game, object);
    object.AddTapToBuildPosition3(GridService::GridToWorldWithElevation(game, data.Position));
    object.AddBoardPositionWithMap(game, data.Position);
    return &object;
}

}  // namespace TapToBuild
