/*
 * Fills mode() with the entities of one board, either from its design or from a save. Both ways
 * share the same order: clouds first, since vines ask whether their cell is locked, then vines,
 * objects, tiles and the spawn button. A save supplies the areas, vines and objects, while tiles
 * come from the design in both cases. The loaded board must be set beforehand, because the kind of
 * the button's cost depends on it. Taking a board down leaves the spawn button standing for the
 * next one.
 */
#include "taptobuild/board/board_generator.h"

#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

using Cells = std::unordered_set<Vector2Int>;

// A cell's middle lies on its whole coordinates, so an area starts half a cell earlier. One at (2,
// 3) of 2 by 1 cells spans 1.5 to 3.5 across and 2.5 to 3.5 up, times CellSize.
static Rect worldAreaOf(RectInt area) {
    return {(float(area.x) - 0.5f) * CellSize, (float(area.y) - 0.5f) * CellSize,
            float(area.width) * CellSize, float(area.height) * CellSize};
}

static void beginBoard(const std::vector<LockedAreaData>& lockedAreas) {
    // Both sets must exist before anything is inserted, here for the clouds and in createVine for
    // the vines.
    mode().SetLockedAreaMap(std::make_shared<Cells>());
    mode().SetVineAreaMap(std::make_shared<Cells>());
    for (const LockedAreaData& data : lockedAreas) {
        const RectInt area = areaAt(data.Position, data.Size);
        TapToBuildEntity& clouds = mode().CreateEntity();
        AddAssetString(clouds, Configs::TapToBuildBoard->LockedAreasFolderPath + data.ObjectId);
        clouds.AddTapToBuildPosition3(worldAreaOf(area).center());
        clouds.AddBoardButton(worldAreaOf(area));
        clouds.AddLockedArea(data.UnlockLevel, area);
        for (const Vector2Int cell : cellsOf(area)) mode().lockedAreaMap().Value->insert(cell);
    }
}

// A vine under clouds gets its view when they lift.
static void createVine(const VineAreaData& data, int hitsLeft) {
    // The first vine on a cell stays; a second one for the same cell is dropped, as is one without
    // a view.
    if (data.AssetPath.empty() || GetEntityWithVineArea(mode(), data.Position)) return;
    TapToBuildEntity& vine = mode().CreateEntity();
    if (!GridService::IsBoardPositionLocked(data.Position))
        AddAsset(vine, Configs::TapToBuildBoard->VineAreasFolderPath + data.AssetPath);
    vine.AddTapToBuildPosition3(GridService::GridToWorld(data.Position));
    // Keeps the full hit points beside those left. A new board passes the same number for both, a
    // save its current one.
    vine.AddVineArea(data.Position, data.HitPoint, hitsLeft);
    vine.AddBoardButton(worldAreaOf(areaAt(data.Position)));
    mode().vineAreaMap().Value->insert(data.Position);
}

static TapToBuildEntity& findOrCreateSpawnButton() {
    // The button outlives its board, so a later board finds it here and there is never a second
    // one from this function.
    if (TapToBuildEntity* button = findSpawnButton()) return *button;
    const Rect cells = Configs::TapToBuildBoard->SpawnButtonArea;
    // The configured area is given by its middle, but the button's rectangle starts at its lower
    // left corner. A middle of 2.5 with a width of 2.8 puts the left edge at 1.1 cells.
    const Vector2 middle = Vector2{cells.x, cells.y} * CellSize, size = cells.size() * CellSize;
    TapToBuildEntity& button = mode().CreateEntity();
    AddAsset(button, "Base/SpawnButtonObject");
    button.AddTapToBuildPosition3(middle);
    button.AddBoardButton({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y});
    button.isSpawnButton(true);
    return button;
}

static void finishBoard(const BoardMapData& board) {
    for (const TileObjectData& data : board.TileObjects) {
        TapToBuildEntity& tile = mode().CreateEntity();
        tile.AddTile(data.ObjectId);
        tile.AddTilePosition(data.Position);
    }
    TapToBuildEntity& button = findOrCreateSpawnButton();
    // Replaced instead of added, since a reused button still carries the cost from the board
    // before, perhaps in the other currency.
    if (isOnEventBoard())
        button.ReplaceActivationCost(TapToBuildCurrencyType::Stamina, Configs::TapToBuild->StaminaPerSpawn);
    else
        button.ReplaceActivationCost(TapToBuildCurrencyType::SoftCurrency,
                                     Configs::TapToBuild->SoftCurrencyPerSpawn);
}

void BoardGenerator::CreateBoard(const BoardMapData& board) {
    beginBoard(board.LockedAreas);
    for (const VineAreaData& vine : board.VineAreas) createVine(vine, vine.HitPoint);
    for (const BoardObjectData& object : board.BoardObjects) CreateBoardObject(object);
    finishBoard(board);
}

static void restoreObject(const SavedBoardObjectData& saved) {
    // Creation gives the object a fresh stack and, for a crate, freshly drawn loot; what was saved
    // is then laid over that.
    TapToBuildEntity* object = BoardGenerator::CreateBoardObject(saved);
    if (!object) return logWarning("TapToBuild", "A saved " + saved.ObjectId + " has no place on the board");
    // A crate that draws its loot anew can't hold more than it has drawn.
    const bool drawsAnew = object->hasLootData() && !saved.Loot;
    // A saved stack of 8 over 5 newly drawn items becomes 5, and a saved 3 stays 3. Saved loot, or
    // an object without loot, keeps the saved size as it is.
    object->ReplaceStackSize(drawsAnew ? std::min(saved.StackSize, object->stackSize().Value)
                                       : saved.StackSize);
    if (!saved.Loot) return;
    // A copy of its own, so that changes to the crate's loot don't reach the saved record.
    object->ReplaceLootData(std::make_shared<std::vector<std::string>>(*saved.Loot));
    object->ReplaceLootIndex(saved.LootIndex);
}

// Null for an empty cell and also for an object without loot, so an expiry time never lands on an
// ordinary object.
static TapToBuildEntity* crateAt(Vector2Int cell) {
    TapToBuildEntity* object = GetEntityWithBoardPosition(mode(), cell);
    return object && object->hasLootData() ? object : nullptr;
}

void BoardGenerator::CreateBoardFromSave(const SavedBoardMapData& saved, const BoardMapData& board) {
    beginBoard(saved.LockedAreas);
    for (const SavedVineAreaData& vine : saved.VineAreas) createVine(vine, vine.CurrentHitPoint);
    for (const SavedBoardObjectData& object : saved.BoardObjects) restoreObject(object);
    // Expiry times are stored by cell, so the objects must stand already. A time whose cell holds
    // no crate is passed over.
    for (const CrateExpirationTime& time : saved.IapCrates) {
        if (TapToBuildEntity* crate = crateAt(time.Position)) crate->ReplaceIapCrate(time.Value);
    }
    for (const CrateExpirationTime& time : saved.RvCrates) {
        if (TapToBuildEntity* crate = crateAt(time.Position)) crate->ReplacePremiumCrate(time.Value);
    }
    finishBoard(board);
}

// Objects in flight have no position, so they are found by their ids.
void BoardGenerator::DestroyCurrentBoard() {
    mode().RemoveLockedAreaMap();
    mode().RemoveVineAreaMap();
    using M = TapToBuildMatcher;
    // The spawn button has none of these components and so isn't matched. Tiles are named on their
    // own because their cell is a TilePosition, not a BoardPosition.
    const auto parts = M::AnyOf(M::LockedArea(), M::BoardPosition(), M::ObjectId(), M::VineArea(), M::Tile());
    for (TapToBuildEntity& part : mode().GetEntities(parts)) part.isDestroyed(true);
}

static void addStack(TapToBuildEntity& object) {
    const ResourceNodeObjectConfig* node = findResourceNode(object.objectId().Value);
    const ResourceNodeLootObjectConfig* loot = node ? findLoot(node->LootId) : nullptr;
    // Whatever is no resource node, or has no loot to its LootId, is a plain stack of one.
    if (!loot) return object.AddStackSize(1);

    const auto items = std::make_shared<std::vector<std::string>>(loot->GetLoot());
    // The stack counts the drawn items: a draw of 5 gives a size of 5, with the index at the
    // first.
    object.AddStackSize(std::int32_t(items->size()));
    object.AddLootData(items);
    object.AddLootIndex(0);
}

TapToBuildEntity* BoardGenerator::CreateBoardObject(const BoardObjectData& data) {
    const BoardObjectConfig* config = findObject(data.ObjectId);
    // Null for an unknown id or a taken cell, before any entity is made. On a new board the first
    // object on a cell therefore stays, and a restored one is logged and left out.
    if (!config || GetEntityWithBoardPosition(mode(), data.Position)) return nullptr;

    TapToBuildEntity& object = mode().CreateEntity();
    object.AddObjectId(data.ObjectId);
    object.AddObscuredAsset("Base/BoardObject", data.Position);
    object.AddVisualAssetReference(config->AssetReference);
    object.AddVisualAsset(GetBoardObjectPrefabPath(config->AssetPath));
    object.isDraggable(config->IsDraggable);
    object.isDeletable(config->CanDelete);
    // Looks up the loot by the object's id, so it has to come after AddObjectId.
    addStack(object);
    object.AddTapToBuildPosition3(GridService::GridToWorldWithElevation(data.Position));
    object.AddBoardPositionWithMap(data.Position);
    return &object;
}

}  // namespace TapToBuild
