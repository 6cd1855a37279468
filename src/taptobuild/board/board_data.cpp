/*
 * Answers questions about a board by joining its design with what PlayerPrefs holds under keys
 * built from SaveKey and with the live entities of mode(). The record under SaveKey is also the
 * mark that the board is unlocked, so moving or deleting it changes that answer. Drawn layouts are
 * turned into plain lists of records here, and the free functions at the end look at the board
 * that is loaded now.
 */
#include "taptobuild/board/board_data.h"

#include "framework/helpers/sequences.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/stored.h"

namespace TapToBuild {

const CampObjectLevelConfig& QuestData::GetCampLevel(int level) const {
    // Static because a reference to it is returned and must outlive the call.
    static const CampObjectLevelConfig none;
    const CampObjectLevelConfig* found = GetAtIndexClamped(CampLevels, level);
    return found ? *found : none;
}

Json listOfDrawing(const Json& drawing) {
    if (!drawing["Rows"].isList())
        throw JsonError("a list, or a legend and rows, is expected", drawing.line());
    const Json::List& rows = drawing["Rows"].items();
    Json list = Json::list();
    for (int y = 0; y < int(rows.size()); ++y) {
        // The last row of the drawing is y 0. With the rows "w.." and ".ww" the list holds (1,0),
        // (2,0) and then (0,1).
        const Json& row = rows[rows.size() - 1 - std::size_t(y)];
        for (int x = 0; x < int(row.asText().size()); ++x) {
            // Each byte is one column, so a legend key has to be a single one-byte character.
            const std::string letter = row.asText().substr(std::size_t(x), 1);
            if (letter == ".") continue;
            if (!drawing["Legend"].has(letter))
                throw JsonError("the legend has no \"" + letter + "\"", row.line());
            Json item = drawing["Legend"][letter];
            item.set("Position", Json::list({x, y}));
            list.append(std::move(item));
        }
    }
    return list;
}

std::string BoardMapData::traderKey(Vector2Int cell) const {
    // The cell (3, 12) gives 3012. Keys stay distinct as long as y is within 0 to 999.
    return SaveKey + ".Trader." + std::to_string(cell.x * 1000 + cell.y);
}

bool BoardMapData::IsBoardUnlocked() const { return PlayerPrefs::HasKey(SaveKey); }

float BoardMapData::GetProgress() const {
    const auto saved = loadRecord<SavedBoardMapData>(SaveKey);
    if (!saved) return 0;
    if (LockedAreas.empty()) return 1;
    const auto all = float(LockedAreas.size());
    // The save lists the areas that are still locked: 6 left of 8 give (8 - 6) / 8 = 0.25. The
    // clamp matters when a save holds more areas than the design, which would give a negative
    // share.
    return clamp01((all - float(saved->LockedAreas.size())) / all);
}

OrderStatus BoardMapData::GetOrderStatus() const {
    const TapToBuildEntity* order = GetEntityWithBeaconOrder(mode(), QuestOrderSaveKey());
    return order ? order->beaconOrder().Status : OrderStatus::Inactive;
}

static bool moveText(const std::string& from, const std::string& to) {
    // A value already under the new key wins and the old one stays where it is, so a second call
    // does no harm.
    if (PlayerPrefs::HasKey(to) || !PlayerPrefs::HasKey(from)) return false;
    PlayerPrefs::SetString(to, PlayerPrefs::GetString(from));
    PlayerPrefs::DeleteKey(from);
    return true;
}

bool BoardMapData::AttemptFullFallback() const {
    if (FallbackSaveKey.empty() || FallbackSaveKey == SaveKey) return false;
    // Only carries the old key, so that the dependent keys are built by the same functions for
    // both names.
    BoardMapData old;
    old.SaveKey = FallbackSaveKey;
    const bool hasMoved = moveText(old.SaveKey, SaveKey);
    moveText(old.QuestOrderSaveKey(), QuestOrderSaveKey());
    moveText(old.CampLevelSaveKey(), CampLevelSaveKey());
    moveText(old.IdleSaveKey(), IdleSaveKey());
    return hasMoved;
}

void BoardMapData::ResetProgress() const {
    for (const std::string& key : {SaveKey, IdleSaveKey(), CampLevelSaveKey(), QuestOrderSaveKey()})
        PlayerPrefs::DeleteKey(key);
    // Deleting the keys doesn't touch entities that are already on the board, so the order and the
    // camp are reset separately.
    if (TapToBuildEntity* order = GetEntityWithBeaconOrder(mode(), QuestOrderSaveKey())) {
        order->ReplaceBeaconOrder(QuestOrderSaveKey(), OrderStatus::Inactive,
                                  std::make_shared<std::vector<std::string>>());
    }
    if (TapToBuildEntity* camp = GetEntityWithTapToBuildCampObject(mode(), CampLevelSaveKey()))
        camp->isDestroyed(true);
}

// Has no check of its own: a caller must know that a board is loaded, as the two functions below
// make sure with hasLoadedBoard.
const BoardMapData& loadedBoard() { return *mode().loadedBoard().Value; }

TapToBuildEntity* findSpawnButton() {
    return mode().GetGroup(TapToBuildMatcher::SpawnButton()).GetSingleEntity();
}

bool isOnWorldBoard() { return mode().hasLoadedBoard() && mode().loadedBoard().Type == BoardType::World; }

bool isOnEventBoard() { return mode().hasLoadedBoard() && !isOnWorldBoard(); }

bool hasReached(const TapToBuildEntity& lockedArea) {
    // Before any points are stored they count as 0, so only areas that ask for 0 or less are
    // reached.
    const int points = mode().hasPlayerEventPoints() ? mode().playerEventPoints().Value : 0;
    return (isOnEventBoard() ? points : playerLevel()) >= lockedArea.lockedArea().Level;
}

}  // namespace TapToBuild
