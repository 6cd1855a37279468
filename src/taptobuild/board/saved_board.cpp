// Reads a stored board so that one senseless entry costs that entry alone, and none leaves a cell blocked for
// good.
#include "engine/scene/addressables.h"
#include "engine/scene/template.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/stored.h"

namespace TapToBuild {

// An entry names either an object or an amount of hard currency.
static bool isLoot(const std::string& item) { return findObject(item) || hardCurrencyOf(item) > 0; }

// A crate holds what is left of its list and can still be handed out.
static void mendLoot(SavedBoardObjectData& crate) {
    std::vector<std::string>& loot = *crate.Loot;
    // LootIndex is how many items have been handed out. Only those after it are sifted, so it
    // still points to the next one: of four items with index 1, one unknown among the last three
    // leaves three, and a StackSize of 2.
    crate.LootIndex = std::clamp(crate.LootIndex, 0, int(loot.size()));
    loot.erase(std::remove_if(loot.begin() + crate.LootIndex, loot.end(),
                              [&](const std::string& item) { return !isLoot(item); }),
               loot.end());
    crate.StackSize = int(loot.size()) - crate.LootIndex;
}

// These tell whether the entry stays.
static bool mend(SavedBoardObjectData& object) {
    if (!findObject(object.ObjectId) || !GridService::IsLegalGridArea(areaAt(object.Position))) return false;
    // Loot belongs to resource nodes; other objects lose it here.
    if (!findResourceNode(object.ObjectId)) object.Loot.reset();
    // Must come before mendLoot, which sets the size from the loot. So only a crate with nothing
    // left ends at 0 and is dropped.
    object.StackSize = std::max(object.StackSize, 1);
    if (object.Loot) mendLoot(object);
    return object.StackSize > 0;
}

// Clouds with a known view and both end cells on the board stay as stored. Otherwise the board's
// own clouds at that position replace them, and without such they are dropped, which opens the
// cells.
static bool mend(LockedAreaData& area) {
    const std::vector<LockedAreaData>& written = loadedBoard().LockedAreas;
    const bool hasView =
        Addressables::exists<Template>(Configs::TapToBuildBoard->LockedAreasFolderPath + area.ObjectId);
    // The far cell is position plus size less one: (2, 3) with size 3 by 2 ends at (4, 4).
    if (hasView && GridService::IsInteractableGridArea(areaAt(area.Position)) &&
        GridService::IsInteractableGridArea(areaAt(area.Position + area.Size - Vector2Int{1, 1})))
        return true;
    const auto original = std::ranges::find(written, area.Position, &LockedAreaData::Position);
    if (original != written.end()) area = *original;
    return original != written.end();
}

static bool mend(SavedVineAreaData& vine) {
    const VineAreaData* written = loadedBoard().VineAreas.find(vine.Position);
    if (!written || vine.AssetPath.empty()) return false;
    vine.AssetPath = written->AssetPath;
    // With 5 hit points written, a stored 9 becomes 5 and a stored 0 becomes 1. The inner max
    // keeps the upper bound from falling below the lower.
    vine.CurrentHitPoint = std::clamp(vine.CurrentHitPoint, 1, std::max(written->HitPoint, 1));
    return true;
}

template <class Entry>
static void mendAll(std::vector<Entry>& entries) {
    std::vector<Entry> kept;
    for (Entry& entry : entries) {
        // Taken before mend, which changes the entry in place; comparing the texts shows each
        // change.
        const std::string stored = write(entry).text();
        const bool stays = mend(entry);
        if (!stays || write(entry).text() != stored)
            logWarning("TapToBuild", loadedBoard().SaveKey + " holds a senseless entry: " + stored);
        if (stays) kept.push_back(std::move(entry));
    }
    entries = std::move(kept);
}

// A board can't be finished without its beacon. None when it is there, or no longer needed.
static const BoardObjectData* missingBeacon(const SavedBoardMapData& saved) {
    const BoardMapData& board = loadedBoard();
    const std::string& id = board.Quest.TargetId;
    if (board.GetOrderStatus() == OrderStatus::Collected ||
        std::ranges::count(saved.BoardObjects, id, &BoardObjectData::ObjectId) > 0)
        return nullptr;
    const auto written = std::ranges::find(board.BoardObjects, id, &BoardObjectData::ObjectId);
    return written == board.BoardObjects.end() ? nullptr : &*written;
}

// In the place of whatever stands on its cell.
static void putBack(const BoardObjectData& beacon, std::vector<SavedBoardObjectData>& objects) {
    std::erase_if(objects, [&](const BoardObjectData& each) { return each.Position == beacon.Position; });
    // Copies only the base part; loot and its index keep their defaults.
    static_cast<BoardObjectData&>(objects.emplace_back()) = beacon;
    // Set by hand, as the entries have already been mended by then.
    objects.back().StackSize = 1;
}

std::optional<SavedBoardMapData> SaveGameService::LoadBoard() {
    auto saved = loadRecord<SavedBoardMapData>(loadedBoard().SaveKey);
    if (!saved) return saved;
    mendAll(saved->BoardObjects);
    mendAll(saved->LockedAreas);
    mendAll(saved->VineAreas);
    // Asked after mending, so a beacon whose entry was dropped is missed too.
    if (const BoardObjectData* beacon = missingBeacon(*saved)) {
        logWarning("TapToBuild", loadedBoard().SaveKey + " is stored without its beacon");
        // With no objects left the save is given up, and the board is built as if never played.
        if (saved->BoardObjects.empty()) return {};
        putBack(*beacon, saved->BoardObjects);
    }
    return saved;
}

}  // namespace TapToBuild
