#include "taptobuild/board/saving.h"

#include "components/game.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/stored.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static const std::string PlayerDataKey = "PlayerData";

bool SaveGameService::HasAnyPreexistingSaveData() { return PlayerPrefs::HasKey(PlayerDataKey); }

// The highest that clouds of this world have asked for and are gone since.
static int levelShownByBoards(const WorldData& world) {
    int level = 1;
    for (const auto& board : world.Sequence) {
        const auto saved = loadRecord<SavedBoardMapData>(board->SaveKey);
        if (!saved) continue;
        for (const LockedAreaData& area : board->LockedAreas) {
            if (std::ranges::count(saved->LockedAreas, area.Position, &LockedAreaData::Position) == 0)
                level = std::max(level, area.UnlockLevel);
        }
    }
    return level;
}

// Whoever had player data has been through the tutorial, also when it can't be read any more. He needs his
// level back: an open order stops experience, and the crates of a low level may not make what it asks for.
SavedPlayerData SaveGameService::LoadPlayerData(TapToBuildContext& game) {
    if (!HasAnyPreexistingSaveData()) return {};
    const auto stored = loadRecord<SavedPlayerData>(PlayerDataKey);
    SavedPlayerData player = stored.value_or(SavedPlayerData());
    player.Xp = std::max(player.Xp, 0);
    if (stored && player.Level > 1) return player;
    player.Level = levelShownByBoards(selectedWorld(game));
    storeRecord(PlayerDataKey, player);
    return player;
}

void SaveGameService::SavePlayerData(TapToBuildContext& game) {
    if (!game.hasPlayerLevel()) return;
    SavedPlayerData player;
    player.Level = game.playerLevel().Value;
    player.Xp = game.playerXp().Value;
    storeRecord(PlayerDataKey, player);
}

IdleSaveData SaveGameService::GetIdleSaveData(TapToBuildContext& game) {
    IdleSaveData idle;
    const auto buildings =
        M::AllOf(M::IdleTimer(), M::BoardPosition()).NoneOf(M::UnsavedObject(), M::Destroyed());
    for (const TapToBuildEntity& building : game.GetEntities(buildings)) {
        IdleObjectSaveData& saved = idle.IdleObjects.emplace_back();
        saved.Position = building.boardPosition().Value;
        saved.LastCollected = building.idleTimer().Value;
        saved.Level = building.idleTimer().Level;
    }
    return idle;
}

IdleSaveData SaveGameService::LoadIdleSaveData(const BoardMapData& board) {
    return loadRecord<IdleSaveData>(board.IdleSaveKey()).value_or(IdleSaveData());
}

std::vector<WaterPlatformSaveData> SaveGameService::GetPlatforms(TapToBuildContext& game) {
    const auto saved = loadRecord<WaterPlatformsSaveData>(loadedBoard(game).TileImprovementsKey());
    return saved ? saved->Platforms : std::vector<WaterPlatformSaveData>();
}

void SaveGameService::SavePlatforms(TapToBuildContext& game) {
    WaterPlatformsSaveData water;
    for (const TapToBuildEntity& tile : game.GetEntities(M::Platform())) {
        WaterPlatformSaveData& saved = water.Platforms.emplace_back();
        saved.Position = tile.tilePosition().Value;
        saved.Platform = tile.platform().Value;
    }
    storeRecord(loadedBoard(game).TileImprovementsKey(), water);
}

static void noteExpiry(std::vector<CrateExpirationTime>& times, Vector2Int cell, std::int64_t time) {
    times.emplace_back().Position = cell;
    times.back().Value = time;
}

static void noteObjects(TapToBuildContext& game, SavedBoardMapData& board) {
    const auto objects =
        M::AllOf(M::ObjectId(), M::BoardPosition()).NoneOf(M::UnsavedObject(), M::Destroyed());
    for (const TapToBuildEntity& object : game.GetEntities(objects)) {
        SavedBoardObjectData& saved = board.BoardObjects.emplace_back();
        saved.ObjectId = object.objectId().Value;
        saved.Position = object.boardPosition().Value;
        saved.StackSize = object.stackSize().Value;
        if (object.hasLootIndex()) saved.LootIndex = object.lootIndex().Value;
        if (object.hasLootData()) saved.Loot = *object.lootData().Value;
        if (object.hasIapCrate())
            noteExpiry(board.IapCrates, saved.Position, object.iapCrate().ExpirationTime);
        else if (object.hasPremiumCrate())
            noteExpiry(board.RvCrates, saved.Position, object.premiumCrate().ExpirationTime);
    }
}

static void noteLockedAreas(TapToBuildContext& game, SavedBoardMapData& board) {
    const std::string& folder = Configs::TapToBuildBoard->LockedAreasFolderPath;
    for (const TapToBuildEntity& clouds : game.GetEntities(M::LockedArea().NoneOf(M::Destroyed()))) {
        const RectInt area = clouds.lockedArea().Value;
        LockedAreaData& saved = board.LockedAreas.emplace_back();
        saved.UnlockLevel = clouds.lockedArea().Level;
        saved.Position = {area.x, area.y};
        saved.Size = {area.width, area.height};
        if (clouds.hasAssetString()) saved.ObjectId = clouds.assetString().Value.substr(folder.size());
    }
}

static void noteVines(TapToBuildContext& game, SavedBoardMapData& board) {
    for (const TapToBuildEntity& vine : game.GetEntities(M::VineArea().NoneOf(M::Destroyed()))) {
        SavedVineAreaData& saved = board.VineAreas.emplace_back();
        saved.Position = vine.vineArea().Value;
        saved.HitPoint = vine.vineArea().InitialHit;
        saved.CurrentHitPoint = vine.vineArea().Hit;
        if (const VineAreaData* written = loadedBoard(game).VineAreas.find(saved.Position))
            saved.AssetPath = written->AssetPath;
    }
}

void SaveGameService::SaveBoard(TapToBuildContext& game) {
    if (!game.isSaveSystemEnabled() || !game.hasLoadedBoard()) return;
    SavedBoardMapData board;
    noteObjects(game, board);
    noteLockedAreas(game, board);
    noteVines(game, board);
    storeRecord(loadedBoard(game).SaveKey, board);
    SavePlayerData(game);
}

static std::set<std::string> progressKeys(TapToBuildContext& game) {
    std::set<std::string> keys = {PlayerDataKey,     "Playtime",   "LastBoardIndex",
                                  "PermanentWorker", "WorldIndex", "BoardIndex"};
    for (const auto& board : selectedWorld(game).Sequence) {
        keys.insert({board->SaveKey, board->FallbackSaveKey, board->IdleSaveKey(),
                     board->TileImprovementsKey(), board->QuestOrderSaveKey(), board->CampLevelSaveKey()});
        for (const auto& boost : board->Boosts) keys.insert("Boosts." + boost->SaveKey);
    }
    return keys;
}

std::string CheatSaveService::GetAllPrefs(TapToBuildContext& game) {
    const std::set<std::string> keys = progressKeys(game);
    Json all = Json::object();
    for (const Preferences::Entry& entry : Preferences::all()) {
        if (!keys.contains(entry.key)) continue;
        const bool isNumber = entry.kind == Preferences::Entry::Integer;
        all.set(entry.key, isNumber ? Json(PlayerPrefs::GetInt(entry.key)) : Json(entry.text));
    }
    return all.text();
}

void CheatSaveService::SetAllPrefs(std::string_view text) {
    const Json all = Json::parse(text);
    for (const auto& [key, value] : all.members()) {
        if (value.isInteger())
            PlayerPrefs::SetInt(key, std::int32_t(value.asInteger()));
        else
            PlayerPrefs::SetString(key, value.asText());
    }
}

// Tells later versions by which one the saves were written: 37 for 0.37.2, 2 for 2.1.
class SaveConverterSystem final : public IInitializeSystem {
public:
    void Initialize() override {
        const std::string version(Phone::version());
        PlayerPrefs::SetInt("LastSaveVersion",
                            std::atoi(version.c_str() + (version.starts_with("0.") ? 2 : 0)));
    }
};

class SaveBoardSystem final : public SavingSystem {
public:
    explicit SaveBoardSystem(Contexts& contexts)
        : SavingSystem(contexts.tapToBuild,
                       {M::BoardPosition().AddedOrRemoved(), M::StackSize().Added(),
                        M::LockedArea().Removed(), M::LockedAreaMap().Added(), M::VineArea().Added(),
                        M::ObjectId().Removed(), M::SaveSystemEnabled().Added(), M::IapCrate().Removed(),
                        M::PremiumCrate().Removed(), M::PlayerXp().Added()}),
          game_(contexts.tapToBuild) {}

protected:
    void Trigger() override { SaveGameService::SaveBoard(game_); }

private:
    TapToBuildContext& game_;
};

SaveFeature::SaveFeature(Contexts& contexts) {
    Add<SaveConverterSystem>();
    Add<SaveBoardSystem>(contexts);
    addCheat("Save", "SaveToClipboard",
             [](TapToBuildContext& game) { Phone::clipboard(CheatSaveService::GetAllPrefs(game)); });
    addCheat("Save", "ClipboardToSave", [](TapToBuildContext& game) {
        CheatSaveService::SetAllPrefs(Phone::clipboard());
        game.isSaveSystemEnabled(false);
        Engine::quit();
    });
}

}  // namespace TapToBuild
