/*
 * Keeps a map of which object stands on which cell and answers from it, and from the tiles, where
 * something can go. The map is a flat list of entity ids, row by row from the crate row up, and is
 * replaced for each loaded board. The entity methods at the top change BoardPosition and the map
 * together; setting the component by itself leaves the map behind. What stands on a cell comes
 * from the map, what the ground is like from the tile and the cloud and vine maps, and the
 * searches for room combine the two.
 */
#include "taptobuild/board/grid_service.h"

#include "components/tap_to_build.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/objects/object_config.h"

using TapToBuild::GridService;

void TapToBuildEntity::AddBoardPositionWithMap(Vector2Int position) {
    AddBoardPosition(position);
    GridService::AddBoardEntity(*this, position);
}

void TapToBuildEntity::ReplaceBoardPositionWithMap(Vector2Int position) {
    // The old footprint goes first. An object two cells wide that moves from column 3 to 4 frees 3
    // and 4, then takes 4 and 5; the other way round it would free column 4 again.
    if (hasBoardPosition()) GridService::RemoveBoardEntity(*this, boardPosition().Value);
    ReplaceBoardPosition(position);
    GridService::AddBoardEntity(*this, position);
}

void TapToBuildEntity::RemoveBoardPositionWithMap() {
    // The object must have a position, which is read here before the component goes.
    GridService::RemoveBoardEntity(*this, boardPosition().Value);
    RemoveBoardPosition();
}

namespace TapToBuild {

// Marks a free cell, so no entity may have this id.
static constexpr std::int32_t Nobody = -1;

// Goes column by column from the left and upwards in each, an order on which the choice between
// equally near places rests. {3, 2, -2, 1} gives (1, 2) and (2, 2); a size of 0 gives no cells.
std::vector<Vector2Int> cellsOf(RectInt area) {
    std::vector<Vector2Int> cells;
    for (int x = std::min(area.x, area.x + area.width); x < std::max(area.x, area.x + area.width); ++x) {
        for (int y = std::min(area.y, area.y + area.height); y < std::max(area.y, area.y + area.height); ++y)
            cells.push_back({x, y});
    }
    return cells;
}

// Starts at row 0, so the crate row isn't in it. Without a loaded board it is empty, and no cell
// is legal.
static RectInt wholeBoard() {
    return mode().hasLoadedBoard() ? RectInt{0, 0, loadedBoard().Width, loadedBoard().Height} : RectInt();
}

// Without diagonals: from (1, 1) to (3, 4) it is 5.
static int stepsBetween(Vector2Int a, Vector2Int b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

Vector2Int GridService::WorldToGrid(Vector3 position) {
    // A cell's world point is its middle: 7 / 5.12 is about 1.37 and gives column 1.
    return {int(std::nearbyint(position.x / CellSize)), int(std::nearbyint(position.y / CellSize))};
}

Vector3 GridService::GridToWorldWithElevation(Vector2Int cell) {
    return GridToWorld(cell) + Up * ElevationOffsetForTile(cell);
}

float GridService::ElevationOffsetForTile(Vector2Int cell) {
    const TapToBuildEntity* tile = GetEntityWithTilePosition(mode(), cell);
    return tile && tile->hasElevated() ? tile->elevated().Offset : 0;
}

int GridService::ElevationLevelForTile(Vector2Int cell) {
    const TapToBuildEntity* tile = GetEntityWithTilePosition(mode(), cell);
    return tile && tile->hasElevated() ? tile->elevated().Level : 0;
}

// Null off the board or without one. On a board 6 wide, (2, -1) is entry 2 and (2, 0) entry 8. The
// check has to come first, as (6, 0) would otherwise reach entry 12, which belongs to (0, 1).
// Don't keep the pointer: RefreshInputMap puts another list in place.
static std::int32_t* entryOf(Vector2Int cell) {
    if (!GridService::IsLegalGridArea(areaAt(cell))) return nullptr;
    return &mode().inputMap().Value->at(std::size_t(loadedBoard().Width * (cell.y - CrateRow) + cell.x));
}

// A cell off the board counts as empty too, so this alone doesn't tell that something can be put
// there.
bool GridService::IsBoardPositionEmpty(Vector2Int cell) {
    const std::int32_t* entry = entryOf(cell);
    return !entry || *entry == Nobody;
}

TapToBuildEntity* GridService::GetEntityForBoardPosition(Vector2Int cell) {
    return IsBoardPositionEmpty(cell) ? nullptr : GetEntityWithEntityId(mode(), *entryOf(cell));
}

void GridService::SetEntityForBoardPosition(Vector2Int cell, const TapToBuildEntity& object) {
    if (std::int32_t* entry = entryOf(cell)) *entry = object.entityId().Value;
}

void GridService::RemoveEntityForBoardPosition(Vector2Int cell) {
    if (std::int32_t* entry = entryOf(cell)) *entry = Nobody;
}

void GridService::AddBoardEntity(const TapToBuildEntity& object, Vector2Int position) {
    const RectInt footprint = areaAt(position, configOf(object).Size);
    // All or nothing: a footprint that reaches over the edge is not entered at all.
    if (!IsLegalGridArea(footprint)) return;
    for (const Vector2Int cell : cellsOf(footprint)) SetEntityForBoardPosition(cell, object);
}

// A cell that another object has taken meanwhile stays that one's.
void GridService::RemoveBoardEntity(const TapToBuildEntity& object, Vector2Int position) {
    // Needs no check of the edges, since cells off the board give null and are passed over.
    for (const Vector2Int cell : cellsOf(areaAt(position, configOf(object).Size))) {
        if (GetEntityForBoardPosition(cell) == &object) RemoveEntityForBoardPosition(cell);
    }
}

void GridService::RefreshInputMap() {
    const BoardMapData& board = loadedBoard();
    // One row more than the board's height, for the crate row: 6 by 8 makes 54 entries.
    mode().ReplaceInputMap(
        std::make_shared<std::vector<std::int32_t>>(board.Width * (board.Height + 1), Nobody));
    // Clearing a board only flags its objects, so some that still have a position may belong to
    // the old one.
    const auto standing = TapToBuildMatcher::BoardPosition().NoneOf(TapToBuildMatcher::Destroyed());
    for (const TapToBuildEntity& object : mode().GetEntities(standing)) {
        const Vector2Int cell = object.boardPosition().Value;
        if (IsLegalGridArea(areaAt(cell)))
            SetEntityForBoardPosition(cell, object);
        else
            logWarning("TapToBuild", format("Object was not in legal grid area! ({0}, {1})", cell.x, cell.y));
    }
}

bool GridService::IsTile(Vector2Int cell) { return GetEntityWithTilePosition(mode(), cell); }

bool GridService::IsTileWater(Vector2Int cell) {
    const TapToBuildEntity* tile = GetEntityWithTilePosition(mode(), cell);
    return tile && tile->isWater() && !tile->hasPlatform();
}

bool GridService::IsBoardPositionLocked(Vector2Int cell) {
    return mode().hasLockedAreaMap() && mode().lockedAreaMap().Value->contains(cell);
}

bool GridService::IsBoardPositionVine(Vector2Int cell) {
    return mode().hasVineAreaMap() && mode().vineAreaMap().Value->contains(cell);
}

// A cell without a tile is a hole in the board and isn't open either.
bool GridService::isOpenGround(Vector2Int cell) {
    return !IsBoardPositionLocked(cell) && !IsTileWater(cell) && !IsBoardPositionVine(cell) && IsTile(cell);
}

bool GridService::IsTileEmpty(Vector2Int cell) { return IsBoardPositionEmpty(cell) && isOpenGround(cell); }

bool GridService::IsLegalGridArea(RectInt area) {
    const RectInt board = wholeBoard();
    // The height doesn't count the crate row: with 8 rows, an area 2 high may start at row 6 but
    // not at 7.
    return area.x >= 0 && area.y >= CrateRow && area.x + area.width <= board.width &&
           area.y + area.height <= board.height;
}

bool GridService::IsInteractableGridArea(RectInt area) { return area.y >= 0 && IsLegalGridArea(area); }

bool GridService::IsSameElevation(RectInt area) {
    // The corner's level is the measure; a cell without a tile counts as level 0.
    const int level = ElevationLevelForTile({area.x, area.y});
    return std::ranges::all_of(cellsOf(area),
                               [&](Vector2Int cell) { return ElevationLevelForTile(cell) == level; });
}

bool GridService::IsAreaEmptyAndUnlocked(RectInt area) {
    // cellsOf would read a negative size as an area on the other side of the corner.
    if (area.width <= 0 || area.height <= 0) return true;
    return std::ranges::all_of(cellsOf(area), [&](Vector2Int cell) { return IsTileEmpty(cell); });
}

int GridService::GetEmptyTilesCount() {
    return int(
        std::ranges::count_if(cellsOf(wholeBoard()), [&](Vector2Int cell) { return IsTileEmpty(cell); }));
}

TileDistribution GridService::GetTileDistribution() {
    const RectInt board = wholeBoard();
    TileDistribution tiles;
    for (int y = 0; y < board.height; ++y) {
        const int below = tiles.total;
        for (const Vector2Int cell : cellsOf({0, y, board.width, 1})) {
            if (IsBoardPositionLocked(cell)) continue;
            ++tiles.total;
            if (!GetEntityWithBoardPosition(mode(), cell)) ++tiles.empty;
        }
        // A row that adds nothing is clouded all over and ends the count, even if cells above it
        // are open. A partly clouded row adds its open cells.
        if (tiles.total == below) break;
    }
    return tiles;
}

AreaContents GridService::GetEntitiesInArea(RectInt area) {
    AreaContents contents;
    // No objects, and allDraggable stays true, so the caller must check the edges himself.
    if (!IsLegalGridArea(area)) return contents;
    for (const Vector2Int cell : cellsOf(area)) {
        if (!isOpenGround(cell)) {
            contents.allDraggable = false;
            continue;
        }
        TapToBuildEntity* object = GetEntityForBoardPosition(cell);
        // A larger object is met once for each of its cells.
        if (!object || std::ranges::count(contents.objects, object)) continue;
        contents.objects.push_back(object);
        const Vector2Int size = configOf(*object).Size;
        // Objects one cell wide or one cell high can make room; from 2 by 2 on they can't.
        if (!object->isDraggable() || (size.x > 1 && size.y > 1)) contents.allDraggable = false;
    }
    return contents;
}

std::optional<Vector2Int> GridService::TryGetNearestEmptyGridPosition(Vector2Int source, Vector2Int size) {
    const auto fits = [&](Vector2Int corner) {
        const RectInt area = areaAt(corner, size);
        return IsInteractableGridArea(area) && IsAreaEmptyAndUnlocked(area) && IsSameElevation(area);
    };
    if (fits(source)) return source;
    // The corner that puts the footprint's middle on the source: for 3 by 3 at (4, 4) it is (3,
    // 3), which covers 3 to 5 both ways.
    const Vector2Int anchor = source - Vector2Int{size.x / 2, size.y / 2};
    std::optional<Vector2Int> nearest;
    for (const Vector2Int corner : cellsOf(wholeBoard())) {
        const bool isNearer = !nearest || stepsBetween(anchor, corner) < stepsBetween(anchor, *nearest);
        // The distance is compared first, which spares the check of the whole area for corners
        // that couldn't win.
        if (isNearer && fits(corner)) nearest = corner;
    }
    return nearest;
}

std::optional<Vector2Int> GridService::TryGetEmptyGridPositionInCrateRow() {
    // Without a board the width is 0 and nothing is found, although each cell would read as empty.
    for (int x = wholeBoard().width - 1; x >= 0; --x) {
        if (IsBoardPositionEmpty({x, CrateRow})) return Vector2Int{x, CrateRow};
    }
    return std::nullopt;
}

TapToBuildEntity* GridService::TryGetFurthestEntityWithObjectId(const std::string& objectId,
                                                                Vector2Int position) {
    // The lowest pair wins. Two stacks of 2 at 3 and 7 steps give (2, -3) and (2, -7), so the
    // further one is taken; a stack of 1 beats both at any distance.
    const auto rank = [position](const TapToBuildEntity& stack) {
        return std::pair(stack.stackSize().Value, -stepsBetween(position, stack.boardPosition().Value));
    };
    TapToBuildEntity* best = nullptr;
    for (TapToBuildEntity& stack : GetEntitiesWithObjectId(mode(), objectId)) {
        if (stack.isObscured() || stack.isFlying() || stack.isDestroyed() || stack.hasDupe()) continue;
        // Keeps the asking stack itself out, and makes sure of the two components that rank reads.
        if (!stack.hasStackSize() || !stack.hasBoardPosition() || stack.boardPosition().Value == position)
            continue;
        if (!best || rank(stack) < rank(*best)) best = &stack;
    }
    return best;
}

bool GridService::CanBoardObjectEvolve(const TapToBuildEntity& object) {
    return findMerge(object.objectId().Value);
}

bool GridService::IsBoardObjectAtMaxStacks(const TapToBuildEntity& object) {
    // For objects that have a merge; ask CanBoardObjectEvolve first. A stack above the limit
    // counts as full.
    return object.stackSize().Value >= findMerge(object.objectId().Value)->StackAmount;
}

}  // namespace TapToBuild
