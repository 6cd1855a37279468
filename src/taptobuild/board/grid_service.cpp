#include "taptobuild/board/grid_service.h"

#include "components/tap_to_build.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/objects/object_config.h"

using TapToBuild::GridService;

void TapToBuildEntity::AddBoardPositionWithMap(TapToBuildContext& game, Vector2Int position) {
    AddBoardPosition(position);
    GridService::AddBoardEntity(game, *this, position);
}

void TapToBuildEntity::ReplaceBoardPositionWithMap(TapToBuildContext& game, Vector2Int position) {
    if (hasBoardPosition()) GridService::RemoveBoardEntity(game, *this, boardPosition().Value);
    ReplaceBoardPosition(position);
    GridService::AddBoardEntity(game, *this, position);
}

void TapToBuildEntity::RemoveBoardPositionWithMap(TapToBuildContext& game) {
    GridService::RemoveBoardEntity(game, *this, boardPosition().Value);
    RemoveBoardPosition();
}

namespace TapToBuild {

static constexpr std::int32_t Nobody = -1;

std::vector<Vector2Int> cellsOf(RectInt area) {
    std::vector<Vector2Int> cells;
    for (int x = std::min(area.x, area.x + area.width); x < std::max(area.x, area.x + area.width); ++x) {
        for (int y = std::min(area.y, area.y + area.height); y < std::max(area.y, area.y + area.height); ++y)
            cells.push_back({x, y});
    }
    return cells;
}

static RectInt wholeBoard(TapToBuildContext& game) {
    return game.hasLoadedBoard() ? RectInt{0, 0, loadedBoard(game).Width, loadedBoard(game).Height}
                                 : RectInt();
}

static int stepsBetween(Vector2Int a, Vector2Int b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

Vector2Int GridService::WorldToGrid(Vector3 position) {
    return {int(std::nearbyint(position.x / CellSize)), int(std::nearbyint(position.y / CellSize))};
}

Vector3 GridService::GridToWorldWithElevation(TapToBuildContext& game, Vector2Int cell) {
    return GridToWorld(cell) + Up * ElevationOffsetForTile(game, cell);
}

float GridService::ElevationOffsetForTile(TapToBuildContext& game, Vector2Int cell) {
    const TapToBuildEntity* tile = GetEntityWithTilePosition(game, cell);
    return tile && tile->hasElevated() ? tile->elevated().Offset : 0;
}

int GridService::ElevationLevelForTile(TapToBuildContext& game, Vector2Int cell) {
    const TapToBuildEntity* tile = GetEntityWithTilePosition(game, cell);
    return tile && tile->hasElevated() ? tile->elevated().Level : 0;
}

static std::int32_t* entryOf(TapToBuildContext& game, Vector2Int cell) {
    if (!GridService::IsLegalGridArea(game, areaAt(cell))) return nullptr;
    return &game.inputMap().Value->at(std::size_t(loadedBoard(game).Width * (cell.y - CrateRow) + cell.x));
}

bool GridService::IsBoardPositionEmpty(TapToBuildContext& game, Vector2Int cell) {
    const std::int32_t* entry = entryOf(game, cell);
    return !entry || *entry == Nobody;
}

TapToBuildEntity* GridService::GetEntityForBoardPosition(TapToBuildContext& game, Vector2Int cell) {
    return IsBoardPositionEmpty(game, cell) ? nullptr : GetEntityWithEntityId(game, *entryOf(game, cell));
}

void GridService::SetEntityForBoardPosition(TapToBuildContext& game, Vector2Int cell,
                                            const TapToBuildEntity& object) {
    if (std::int32_t* entry = entryOf(game, cell)) *entry = object.entityId().Value;
}

void GridService::RemoveEntityForBoardPosition(TapToBuildContext& game, Vector2Int cell) {
    if (std::int32_t* entry = entryOf(game, cell)) *entry = Nobody;
}

void GridService::AddBoardEntity(TapToBuildContext& game, const TapToBuildEntity& object,
                                 Vector2Int position) {
    const RectInt footprint = areaAt(position, configOf(game, object).Size);
    if (!IsLegalGridArea(game, footprint)) return;
    for (const Vector2Int cell : cellsOf(footprint)) SetEntityForBoardPosition(game, cell, object);
}

// A cell that another object has taken meanwhile stays that one's.
void GridService::RemoveBoardEntity(TapToBuildContext& game, const TapToBuildEntity& object,
                                    Vector2Int position) {
    for (const Vector2Int cell : cellsOf(areaAt(position, configOf(game, object).Size))) {
        if (GetEntityForBoardPosition(game, cell) == &object) RemoveEntityForBoardPosition(game, cell);
    }
}

void GridService::RefreshInputMap(TapToBuildContext& game) {
    const BoardMapData& board = loadedBoard(game);
    game.ReplaceInputMap(
        std::make_shared<std::vector<std::int32_t>>(board.Width * (board.Height + 1), Nobody));
    const auto standing = TapToBuildMatcher::BoardPosition().NoneOf(TapToBuildMatcher::Destroyed());
    for (const TapToBuildEntity& object : game.GetEntities(standing)) {
        const Vector2Int cell = object.boardPosition().Value;
        if (IsLegalGridArea(game, areaAt(cell)))
            SetEntityForBoardPosition(game, cell, object);
        else
            logWarning("TapToBuild", format("Object was not in legal grid area! ({0}, {1})", cell.x, cell.y));
    }
}

bool GridService::IsTile(TapToBuildContext& game, Vector2Int cell) {
    return GetEntityWithTilePosition(game, cell);
}

bool GridService::IsTileWater(TapToBuildContext& game, Vector2Int cell) {
    const TapToBuildEntity* tile = GetEntityWithTilePosition(game, cell);
    return tile && tile->isWater() && !tile->hasPlatform();
}

bool GridService::IsBoardPositionLocked(TapToBuildContext& game, Vector2Int cell) {
    return game.hasLockedAreaMap() && game.lockedAreaMap().Value->contains(cell);
}

bool GridService::IsBoardPositionVine(TapToBuildContext& game, Vector2Int cell) {
    return game.hasVineAreaMap() && game.vineAreaMap().Value->contains(cell);
}

bool GridService::IsOpenGround(TapToBuildContext& game, Vector2Int cell) {
    return !IsBoardPositionLocked(game, cell) && !IsTileWater(game, cell) &&
           !IsBoardPositionVine(game, cell) && IsTile(game, cell);
}

bool GridService::IsTileEmpty(TapToBuildContext& game, Vector2Int cell) {
    return IsBoardPositionEmpty(game, cell) && IsOpenGround(game, cell);
}

bool GridService::IsLegalGridArea(TapToBuildContext& game, RectInt area) {
    const RectInt board = wholeBoard(game);
    return area.x >= 0 && area.y >= CrateRow && area.x + area.width <= board.width &&
           area.y + area.height <= board.height;
}

bool GridService::IsInteractableGridArea(TapToBuildContext& game, RectInt area) {
    return area.y >= 0 && IsLegalGridArea(game, area);
}

bool GridService::IsSameElevation(TapToBuildContext& game, RectInt area) {
    const int level = ElevationLevelForTile(game, {area.x, area.y});
    return std::ranges::all_of(cellsOf(area),
                               [&](Vector2Int cell) { return ElevationLevelForTile(game, cell) == level; });
}

bool GridService::IsAreaEmptyAndUnlocked(TapToBuildContext& game, RectInt area) {
    if (area.width <= 0 || area.height <= 0) return true;
    return std::ranges::all_of(cellsOf(area), [&](Vector2Int cell) { return IsTileEmpty(game, cell); });
}

int GridService::GetEmptyTilesCount(TapToBuildContext& game) {
    return int(std::ranges::count_if(cellsOf(wholeBoard(game)),
                                     [&](Vector2Int cell) { return IsTileEmpty(game, cell); }));
}

TileDistribution GridService::GetTileDistribution(TapToBuildContext& game) {
    const RectInt board = wholeBoard(game);
    TileDistribution tiles;
    for (int y = 0; y < board.height; ++y) {
        const int below = tiles.total;
        for (const Vector2Int cell : cellsOf({0, y, board.width, 1})) {
            if (IsBoardPositionLocked(game, cell)) continue;
            ++tiles.total;
            if (!GetEntityWithBoardPosition(game, cell)) ++tiles.empty;
        }
        if (tiles.total == below) break;
    }
    return tiles;
}

AreaContents GridService::GetEntitiesInArea(TapToBuildContext& game, RectInt area) {
    AreaContents contents;
    if (!IsLegalGridArea(game, area)) return contents;
    for (const Vector2Int cell : cellsOf(area)) {
        if (!IsOpenGround(game, cell)) {
            contents.allDraggable = false;
            continue;
        }
        TapToBuildEntity* object = GetEntityForBoardPosition(game, cell);
        if (!object || std::ranges::count(contents.objects, object)) continue;
        contents.objects.push_back(object);
        const Vector2Int size = configOf(game, *object).Size;
        if (!object->isDraggable() || (size.x > 1 && size.y > 1)) contents.allDraggable = false;
    }
    return contents;
}

std::optional<Vector2Int> GridService::TryGetNearestEmptyGridPosition(TapToBuildContext& game,
                                                                      Vector2Int source, Vector2Int size) {
    const auto fits = [&](Vector2Int corner) {
        const RectInt area = areaAt(corner, size);
        return IsInteractableGridArea(game, area) && IsAreaEmptyAndUnlocked(game, area) &&
               IsSameElevation(game, area);
    };
    if (fits(source)) return source;
    const Vector2Int anchor = source - Vector2Int{size.x / 2, size.y / 2};
    std::optional<Vector2Int> nearest;
    for (const Vector2Int corner : cellsOf(wholeBoard(game))) {
        const bool isNearer = !nearest || stepsBetween(anchor, corner) < stepsBetween(anchor, *nearest);
        if (isNearer && fits(corner)) nearest = corner;
    }
    return nearest;
}

std::optional<Vector2Int> GridService::TryGetEmptyGridPositionInCrateRow(TapToBuildContext& game) {
    for (int x = wholeBoard(game).width - 1; x >= 0; --x) {
        if (IsBoardPositionEmpty(game, {x, CrateRow})) return Vector2Int{x, CrateRow};
    }
    return std::nullopt;
}

TapToBuildEntity* GridService::TryGetFurthestEntityWithObjectId(TapToBuildContext& game,
                                                                const std::string& objectId,
                                                                Vector2Int position) {
    const auto rank = [position](const TapToBuildEntity& stack) {
        return std::pair(stack.stackSize().Value, -stepsBetween(position, stack.boardPosition().Value));
    };
    TapToBuildEntity* best = nullptr;
    for (TapToBuildEntity& stack : GetEntitiesWithObjectId(game, objectId)) {
        if (stack.isObscured() || stack.isFlying() || stack.isDestroyed() || stack.hasDupe()) continue;
        if (!stack.hasStackSize() || !stack.hasBoardPosition() || stack.boardPosition().Value == position)
            continue;
        if (!best || rank(stack) < rank(*best)) best = &stack;
    }
    return best;
}

bool GridService::CanBoardObjectEvolve(TapToBuildContext& game, const TapToBuildEntity& object) {
    return findMerge(game, object.objectId().Value);
}

bool GridService::IsBoardObjectAtMaxStacks(TapToBuildContext& game, const TapToBuildEntity& object) {
    return object.stackSize().Value >= findMerge(game, object.objectId().Value)->StackAmount;
}

}  // namespace TapToBuild
