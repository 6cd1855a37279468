// What is stored of a board, and when: the whole of it, in the pass in which anything on it has changed.
//
// Nothing is written while SaveSystemEnabled is down, as during the tutorial. Objects that aren't final yet
// are flagged UnsavedObject and left out.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct SavedBoardObjectData : BoardObjectData {
    std::int32_t StackSize = 0, LootIndex = 0;
    std::optional<std::vector<std::string>> Loot;
    FIELDS(BoardObjectData, StackSize, LootIndex, Loot)
};

struct SavedVineAreaData : VineAreaData {
    std::int32_t CurrentHitPoint = 0;
    FIELDS(VineAreaData, CurrentHitPoint)
};

struct CrateExpirationTime : Record {
    Vector2Int Position;
    std::int64_t Value = 0;  // by the mode's clock
    FIELDS(Record, Position, Value)
};

struct SavedBoardMapData : Record {
    std::vector<SavedBoardObjectData> BoardObjects;
    std::vector<LockedAreaData> LockedAreas;
    std::vector<SavedVineAreaData> VineAreas;
    std::vector<CrateExpirationTime> IapCrates, RvCrates;
    FIELDS(Record, BoardObjects, LockedAreas, VineAreas, IapCrates, RvCrates)
};

struct SavedPlayerData : Record {
    std::int32_t Level = 1, Xp = 0;
    FIELDS(Record, Level, Xp)
};

struct WaterPlatformSaveData : Record {
    Vector2Int Position;
    std::string Platform;
    FIELDS(Record, Position, Platform)
};

struct WaterPlatformsSaveData : Record {
    std::vector<WaterPlatformSaveData> Platforms;
    FIELDS(Record, Platforms)
};

struct IdleObjectSaveData : Record {
    Vector2Int Position;
    std::int64_t LastCollected = 0;
    std::int32_t Level = 0;
    FIELDS(Record, Position, LastCollected, Level)
};

struct IdleSaveData : Record {
    std::vector<IdleObjectSaveData> IdleObjects;
    FIELDS(Record, IdleObjects)
};

struct SaveGameService {
    static bool HasAnyPreexistingSaveData();
    static SavedPlayerData loadPlayerData();  // level 1 for a new player
    static void savePlayerData();

    static IdleSaveData GetIdleSaveData();  // of the buildings that stand there now
    static IdleSaveData loadIdleSaveData(const BoardMapData& board);

    static std::vector<WaterPlatformSaveData> GetPlatforms();
    static void SavePlatforms();

    // What is stored of the loaded board; none when it has never been played. Entries that make no sense, by
    // damage or because the content has changed since, are mended or left out.
    static std::optional<SavedBoardMapData> LoadBoard();

    // The board and the player's level, now; for changes that the saving system doesn't watch.
    static void saveBoard();
};

// All progress as one text, for those who look into a player's report.
struct CheatSaveService {
    static std::string GetAllPrefs();
    static void SetAllPrefs(std::string_view text);  // throws JsonError
};

class SaveFeature final : public Feature {
public:
    SaveFeature();
};

}  // namespace TapToBuild
