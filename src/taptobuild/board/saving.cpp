/*
 * Writes the state of the loaded board and the player to stored records and reads the player's,
 * idle and platform records back. saveBoard gathers objects, clouds and vines from their entities,
 * stores them under the board's key and then stores the player data. SaveBoardSystem calls it when
 * one of the watched components changes, and the board loading before it clears a board. Idle
 * times and platforms have records of their own, which saveBoard doesn't touch. Two cheats carry
 * the selected world's progress out and in as text by way of the clipboard.
 */
#include "taptobuild/board/saving.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/shell/stored_keys.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static constexpr const char* PlayerDataKey = "PlayerData";

// Tells only that the key is there, not that its record can be read; loadPlayerData relies on the
// difference.
bool SaveGameService::HasAnyPreexistingSaveData() { return PlayerPrefs::HasKey(PlayerDataKey); }

// The highest that clouds of the selected world have asked for and are gone since.
static int levelShownByBoards() {
    int level = 1;
    for (const auto& board : selectedWorld().Sequence) {
        const auto saved = loadRecord<SavedBoardMapData>(board->SaveKey);
        if (!saved) continue;
        for (const LockedAreaData& area : board->LockedAreas) {
            // Clouds that the board lists but its save lacks have been opened, so the player had
            // their level. With clouds for levels 3, 5 and 8 of which only the last are still
            // saved, this gives 5.
            if (std::ranges::count(saved->LockedAreas, area.Position, &LockedAreaData::Position) == 0)
                level = std::max(level, area.UnlockLevel);
        }
    }
    return level;
}

// Whoever had player data has been through the tutorial, also when it can't be read any more. He needs his
// level back: an open order stops experience, and the crates of a low level may not make what it asks for.
SavedPlayerData SaveGameService::loadPlayerData() {
    if (!HasAnyPreexistingSaveData()) return {};
    const auto stored = loadRecord<SavedPlayerData>(PlayerDataKey);
    SavedPlayerData player = stored.value_or(SavedPlayerData());
    player.Xp = std::max(player.Xp, 0);
    // A readable level above 1 is believed. A level of 1 or less, or an unreadable record, is
    // worked out from the boards and stored at once; experience is kept if it could be read.
    if (stored && player.Level > 1) return player;
    player.Level = levelShownByBoards();
    storeRecord(PlayerDataKey, player);
    return player;
}

void SaveGameService::savePlayerData() {
    // Before the level is set there is nothing to store, and the stored record stays as it is.
    if (!mode().hasPlayerLevel()) return;
    SavedPlayerData player;
    player.Level = playerLevel();
    player.Xp = mode().playerXp().Value;
    storeRecord(PlayerDataKey, player);
}

// Buildings are told apart by their cell alone; the record holds no object id.
IdleSaveData SaveGameService::GetIdleSaveData() {
    IdleSaveData idle;
    const auto buildings =
        M::AllOf(M::IdleTimer(), M::BoardPosition()).NoneOf(M::UnsavedObject(), M::Destroyed());
    for (const TapToBuildEntity& building : mode().GetEntities(buildings)) {
        IdleObjectSaveData& saved = idle.IdleObjects.emplace_back();
        saved.Position = building.boardPosition().Value;
        saved.LastCollected = building.idleTimer().Value;
        saved.Level = building.idleTimer().Level;
    }
    return idle;
}

IdleSaveData SaveGameService::loadIdleSaveData(const BoardMapData& board) {
    // A missing or unreadable record gives an empty one, so callers needn't tell the two apart.
    return loadRecord<IdleSaveData>(board.IdleSaveKey()).value_or(IdleSaveData());
}

std::vector<WaterPlatformSaveData> SaveGameService::GetPlatforms() {
    const auto saved = loadRecord<WaterPlatformsSaveData>(loadedBoard().TileImprovementsKey());
    return saved ? saved->Platforms : std::vector<WaterPlatformSaveData>();
}

// Writes the whole list anew from the tiles, so a platform that is gone from its tile is gone from
// the record as well. Needs a loaded board.
void SaveGameService::SavePlatforms() {
    WaterPlatformsSaveData water;
    for (const TapToBuildEntity& tile : mode().GetEntities(M::Platform())) {
        WaterPlatformSaveData& saved = water.Platforms.emplace_back();
        saved.Position = tile.tilePosition().Value;
        saved.Platform = tile.platform().Value;
    }
    storeRecord(loadedBoard().TileImprovementsKey(), water);
}

static void noteExpiry(std::vector<CrateExpirationTime>& times, Vector2Int cell, std::int64_t time) {
    times.emplace_back().Position = cell;
    times.back().Value = time;
}

static void noteObjects(SavedBoardMapData& board) {
    const auto objects =
        M::AllOf(M::ObjectId(), M::BoardPosition()).NoneOf(M::UnsavedObject(), M::Destroyed());
    for (const TapToBuildEntity& object : mode().GetEntities(objects)) {
        SavedBoardObjectData& saved = board.BoardObjects.emplace_back();
        saved.ObjectId = object.objectId().Value;
        saved.Position = object.boardPosition().Value;
        // Read without asking, so whatever has an ObjectId and a BoardPosition and is to be saved
        // must have a StackSize too.
        saved.StackSize = object.stackSize().Value;
        if (object.hasLootIndex()) saved.LootIndex = object.lootIndex().Value;
        if (object.hasLootData()) saved.Loot = *object.lootData().Value;
        // Expiry times are kept in lists beside the objects and matched by cell. A crate gets into
        // one list at most, and IapCrate goes first.
        if (object.hasIapCrate())
            noteExpiry(board.IapCrates, saved.Position, object.iapCrate().ExpirationTime);
        else if (object.hasPremiumCrate())
            noteExpiry(board.RvCrates, saved.Position, object.premiumCrate().ExpirationTime);
    }
}

static void noteLockedAreas(SavedBoardMapData& board) {
    const std::string& folder = Configs::TapToBuildBoard->LockedAreasFolderPath;
    for (const TapToBuildEntity& clouds : mode().GetEntities(M::LockedArea().NoneOf(M::Destroyed()))) {
        const RectInt area = clouds.lockedArea().Value;
        LockedAreaData& saved = board.LockedAreas.emplace_back();
        saved.UnlockLevel = clouds.lockedArea().Level;
        saved.Position = {area.x, area.y};
        saved.Size = {area.width, area.height};
        // Stored without the folder, which loading puts in front again to look for the view. The
        // asset path must therefore begin with it.
        if (clouds.hasAssetString()) saved.ObjectId = clouds.assetString().Value.substr(folder.size());
    }
}

static void noteVines(SavedBoardMapData& board) {
    for (const TapToBuildEntity& vine : mode().GetEntities(M::VineArea().NoneOf(M::Destroyed()))) {
        SavedVineAreaData& saved = board.VineAreas.emplace_back();
        saved.Position = vine.vineArea().Value;
        saved.HitPoint = vine.vineArea().InitialHit;
        saved.CurrentHitPoint = vine.vineArea().Hit;
        // The path comes from the board's own data. A vine that isn't listed there is stored
        // without one, and loading drops it.
        if (const VineAreaData* written = loadedBoard().VineAreas.find(saved.Position))
            saved.AssetPath = written->AssetPath;
    }
}

void SaveGameService::saveBoard() {
    // Between two boards there is no LoadedBoard, so a save asked for while the old one is being
    // cleared can't overwrite its record with what is left.
    if (!mode().isSaveSystemEnabled() || !mode().hasLoadedBoard()) return;
    SavedBoardMapData board;
    noteObjects(board);
    noteLockedAreas(board);
    noteVines(board);
    storeRecord(loadedBoard().SaveKey, board);
    savePlayerData();
}

static std::set<std::string> progressKeys() {
    using namespace StoredKeys;
    std::set<std::string> keys = {PlayerDataKey, Playtime, PermanentWorker, World, Board, LastBoardIndex};
    // Only boards of the selected world are gathered; those of other worlds don't get into the
    // text.
    for (const auto& board : selectedWorld().Sequence) {
        keys.insert({board->SaveKey, board->FallbackSaveKey, board->IdleSaveKey(),
                     board->TileImprovementsKey(), board->QuestOrderSaveKey(), board->CampLevelSaveKey()});
        for (const auto& boost : board->Boosts) keys.insert(boost->boughtKey());
    }
    return keys;
}

std::string CheatSaveService::GetAllPrefs() {
    const std::set<std::string> keys = progressKeys();
    Json all = Json::object();
    for (const Preferences::Entry& entry : Preferences::all()) {
        if (!keys.contains(entry.key)) continue;
        // Integers stay numbers, so that SetAllPrefs writes them back with SetInt; other kinds go
        // out as text.
        const bool isNumber = entry.kind == Preferences::Entry::Integer;
        all.set(entry.key, isNumber ? Json(PlayerPrefs::GetInt(entry.key)) : Json(entry.text));
    }
    return all.text();
}

// Writes each member under its own name. Keys that the text doesn't name keep their values.
void CheatSaveService::SetAllPrefs(std::string_view text) {
    const Json all = Json::parse(text);
    for (const auto& [key, value] : all.members()) {
        if (value.isInteger())
            PlayerPrefs::SetInt(key, std::int32_t(value.asInteger()));
        else
            PlayerPrefs::SetString(key, value.asText());
    }
}

namespace {

// Tells later versions by which one the saves were written: 37 for 0.37.2, 2 for 2.1.
struct SaveConverterSystem final : IInitializeSystem {
    void Initialize() override {
        const std::string version(Phone::version());
        // For "0.37.2" the first two characters are skipped and atoi reads 37, stopping at the
        // point; "2.1" is read from its start and gives 2.
        PlayerPrefs::SetInt("LastSaveVersion",
                            std::atoi(version.c_str() + (version.starts_with("0.") ? 2 : 0)));
    }
};

struct SaveBoardSystem final : SavingSystem {
    // Each of these changes saves the whole board, not just what changed. SaveSystemEnabled is
    // among them so that changes made while saving was off are stored once it is on.
    SaveBoardSystem()
        : SavingSystem({M::BoardPosition().AddedOrRemoved(), M::StackSize().Added(),
                        M::LockedArea().Removed(), M::LockedAreaMap().Added(), M::VineArea().Added(),
                        M::ObjectId().Removed(), M::SaveSystemEnabled().Added(), M::IapCrate().Removed(),
                        M::PremiumCrate().Removed(), M::PlayerXp().Added()}) {}

    void Trigger() override { SaveGameService::saveBoard(); }
};

}  // namespace

SaveFeature::SaveFeature() {
    Add<SaveConverterSystem>();
    Add<SaveBoardSystem>();
    addCheat("Save", "SaveToClipboard", [] { Phone::clipboard(CheatSaveService::GetAllPrefs()); });
    addCheat("Save", "ClipboardToSave", [] {
        CheatSaveService::SetAllPrefs(Phone::clipboard());
        // Must come before quitting: a save on the way out would write the present board over the
        // values just taken in. The next start then reads them.
        mode().isSaveSystemEnabled(false);
        Engine::quit();
    });
}

}  // namespace TapToBuild
