// Where the board's cells lie, what stands on them, and where something new may go.
//
// Columns count from the left and rows from the bottom, both from 0. Row -1 is the crate row: crates stand
// there, and nothing else can be put there. An object's position is the lower left cell of its footprint.
#pragma once

#include <optional>

#include "components/types.h"

namespace TapToBuild {

constexpr float CellSize = 5.12f;  // world units
constexpr int CrateRow = -1;
constexpr Vector2Int Neighbours[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

constexpr RectInt areaAt(Vector2Int corner, Vector2Int size = {1, 1}) {
    return {corner.x, corner.y, size.x, size.y};
}
std::vector<Vector2Int> cellsOf(RectInt area);  // between its edges, also where a size is negative

struct TileDistribution {
    int empty = 0, total = 0;
};

struct AreaContents {
    std::vector<TapToBuildEntity*> objects;  // each once
    bool allDraggable = true;                // all of it can make room
};

struct GridService {
    static Vector3 GridToWorld(Vector2Int cell) {
        return {CellSize * float(cell.x), CellSize * float(cell.y)};
    }
    static Vector3 GridToWorld(Vector2 point) { return point * CellSize; }
    static float GridOffsetToWorld(float cells) { return cells * CellSize; }
    static float WorldOffsetToGrid(float units) { return units / CellSize; }
    static Vector2Int WorldToGrid(Vector3 position);  // halves go to the even cell
    static Vector3 GridToWorldWithElevation(Vector2Int cell);
    static float ElevationOffsetForTile(Vector2Int cell);
    static int ElevationLevelForTile(Vector2Int cell);

    // The map of cells; outside the board it holds nothing and takes nothing.
    static bool IsBoardPositionEmpty(Vector2Int cell);
    static TapToBuildEntity* GetEntityForBoardPosition(Vector2Int cell);
    static void SetEntityForBoardPosition(Vector2Int cell, const TapToBuildEntity& object);
    static void RemoveEntityForBoardPosition(Vector2Int cell);
    // The same for an object's whole footprint, where that lies on the board.
    static void AddBoardEntity(const TapToBuildEntity& object, Vector2Int position);
    static void RemoveBoardEntity(const TapToBuildEntity& object, Vector2Int position);
    static void RefreshInputMap();  // a new one for the loaded board

    static bool IsTile(Vector2Int cell);
    static bool IsTileWater(Vector2Int cell);  // without a platform
    static bool IsBoardPositionLocked(Vector2Int cell);
    static bool IsBoardPositionVine(Vector2Int cell);
    // A tile without clouds, vines or water, whatever stands on it.
    static bool isOpenGround(Vector2Int cell);
    static bool IsTileEmpty(Vector2Int cell);

    static bool IsLegalGridArea(RectInt area);         // with the crate row
    static bool IsInteractableGridArea(RectInt area);  // without
    static bool IsSameElevation(RectInt area);
    static bool IsAreaEmptyAndUnlocked(RectInt area);

    static int GetEmptyTilesCount();
    static bool IsAnyTileEmpty() { return GetEmptyTilesCount() > 0; }
    static bool IsEnoughTilesEmptyForPremiumUnlockable(int required) {
        return GetEmptyTilesCount() >= required;
    }
    static TileDistribution GetTileDistribution();  // up to the first clouded row
    static AreaContents GetEntitiesInArea(RectInt area);
    // Among equally near ones the lowest column wins, then the lowest row.
    static std::optional<Vector2Int> TryGetNearestEmptyGridPosition(Vector2Int source,
                                                                    Vector2Int size = {1, 1});
    static std::optional<Vector2Int> TryGetEmptyGridPositionInCrateRow();  // from the right
    // The smallest stack that is free to move, and among equal ones the furthest.
    static TapToBuildEntity* TryGetFurthestEntityWithObjectId(const std::string& objectId,
                                                              Vector2Int position);

    static bool CanBoardObjectEvolve(const TapToBuildEntity& object);
    static bool IsBoardObjectAtMaxStacks(const TapToBuildEntity& object);
};

}  // namespace TapToBuild
