// What an object id means: how it looks, what it grows into, what falls out of it, what it earns.
//
// The settings list these records; the configuration map, built when the mode starts, finds them by id.
#pragma once

#include <optional>

#include "engine/scene/addressables.h"
#include "engine/scene/checked_content.h"
#include "engine/sound/sound.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/board/terrain_config.h"

class Sprite;

namespace TapToBuild {

struct BoardObjectConfig : Record {
    std::string Id;
    std::string Name;  // a text's key
    std::string Type;  // its chain, or its kind: "wood", "crate"
    int Level = 1;     // in its chain
    int DiscoveryReward = 0;
    std::string OverrideDiscoveryId;
    bool IsDraggable = true, CanDelete = true;
    std::string AssetPath;
    // The template that stands on the board. The usual one shows the sprite and nothing else.
    ::AssetReference AssetReference{"PlainObject"};
    ::AssetReference SpriteAssetReference;
    ::AssetReference UiObject;  // the template that stands for it on a canvas; none: its sprite
    Vector2Int Size{1, 1};      // cells, to the right and up from its own
    std::shared_ptr<SoundAsset> ActivationAudio, DeletionAudio;
    FIELDS(Record, Id, Name, Type, Level, DiscoveryReward, OverrideDiscoveryId, IsDraggable, CanDelete,
           AssetPath, AssetReference, SpriteAssetReference, UiObject, Size, ActivationAudio, DeletionAudio)

    std::shared_ptr<Sprite> sprite() const;
};

struct TileObjectConfig : Record {
    std::string Id, Type, AssetPath;
    FIELDS(Record, Id, Type, AssetPath)
};

// An object without one is the end of its chain.
struct MergeConfig : Record {
    std::string SourceId;
    int StackAmount = 3;  // so many evolve
    std::string EvolutionId;
    std::optional<int> DupeCost;  // none: no second copy is offered
    FIELDS(Record, SourceId, StackAmount, EvolutionId, DupeCost)
};

// For evolving into an object of that level.
struct EvolutionRewardConfig : Record {
    int Level = 0, Xp = 0, Points = 0;
    FIELDS(Record, Level, Xp, Points)
};

// An object with one is tapped for loot and never merges.
struct ResourceNodeObjectConfig : Record {
    std::string Id, LootId;
    FIELDS(Record, Id, LootId)
};

// A page of the journal.
struct DisplayedMergeChainConfig : Record {
    std::string DisplayName;  // a text's key
    std::string Type;
    std::vector<std::string> ObjectIds;
    FIELDS(Record, DisplayName, Type, ObjectIds)
};

struct GuaranteedLootObjectConfig : Record {
    std::string ContainedObjectId;
    int ContainedObjectAmount = 1;
    FIELDS(Record, ContainedObjectId, ContainedObjectAmount)
};

struct ChanceLootObjectConfig : Record {
    GuaranteedLootObjectConfig GuaranteedLoot;
    float ContainedObjectDropChance = 0;  // 0 to 1
    FIELDS(Record, GuaranteedLoot, ContainedObjectDropChance)
};

// Hard currency stands in a loot list as "HardCurrency:5".
std::int64_t hardCurrencyOf(std::string_view lootItem);  // 0 for any other item

struct ResourceNodeLootObjectConfig : Record {
    std::string Id;
    std::vector<GuaranteedLootObjectConfig> GuaranteedLootObjects;
    std::vector<ChanceLootObjectConfig> ChanceLootObjects;
    std::optional<int> HardCurrency;
    FIELDS(Record, Id, GuaranteedLootObjects, ChanceLootObjects, HardCurrency)

    // Drawn anew each time: what is certain, what luck adds, and the hard currency last.
    std::vector<std::string> GetLoot() const;
};

struct IdleObjectLevelConfig : Record {
    int Interval = 60;  // seconds between two payouts
    std::string Reward;
    std::string Cost;  // of the next level
    bool Star = false;
    FIELDS(Record, Interval, Reward, Cost, Star)
};

// A building that earns by itself. Its levels count from 0; one beyond the list is the nearest in it.
struct IdleObjectConfig : Record {
    std::string ObjectId;
    std::vector<IdleObjectLevelConfig> Levels;
    FIELDS(Record, ObjectId, Levels)

    const IdleObjectLevelConfig& GetLevel(int level) const;
    bool isLast(int level) const { return level >= int(Levels.size()) - 1; }
    int StarLevelsFilled(int level) const;
    // How far it is from the last star to the next, 0 to 1.
    float GetProgress(int level) const;
};

struct ScriptableTapToBuildBoardObjectConfig : Config, CheckedContent {
    std::vector<BoardObjectConfig> BoardObjects;
    std::vector<TileObjectConfig> TileObjects;
    std::vector<MergeConfig> Merges;
    std::vector<ResourceNodeObjectConfig> ResourceNodes;
    std::vector<DisplayedMergeChainConfig> DisplayedMergeChains;
    std::vector<EvolutionRewardConfig> Evolutions;
    std::vector<std::string> PreDiscoveredObjects;
    std::vector<ElevatedTileConfig> ElevationConfigs;
    std::vector<IdleObjectConfig> IdleObjects;
    WaterConfig Water;
    FIELDS(Config, BoardObjects, TileObjects, Merges, ResourceNodes, DisplayedMergeChains, Evolutions,
           PreDiscoveredObjects, ElevationConfigs, IdleObjects, Water)

    std::vector<std::string> faults() const override;
};

struct ScriptableTapToBuildLootConfig : Config {
    std::vector<ResourceNodeLootObjectConfig> Loot;
    FIELDS(Config, Loot)
};

// Where the assets of an object lie, by the folders of the board's settings.
std::string GetBoardObjectSpritePath(const std::string& name);
std::string GetBoardObjectPrefabPath(const std::string& name);
inline std::string GetBoardObjectUiPrefabPath(const std::string& name) {
    return GetBoardObjectPrefabPath(name) + "_Ui";
}

// Of two records with one id the later counts.
void RefreshConfigMap();

// None for an id that has no such record.
const BoardObjectConfig* findObject(const std::string& objectId);
const MergeConfig* findMerge(const std::string& objectId);
const ResourceNodeObjectConfig* findResourceNode(const std::string& objectId);
const ResourceNodeLootObjectConfig* findLoot(const std::string& lootId);
// None when the chain doesn't lead from the object to that level.
const BoardObjectConfig* grownTo(const BoardObjectConfig& object, int level);
// Only objects with a record come onto the board.
const BoardObjectConfig& configOf(const TapToBuildEntity& object);

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildBoardObjectConfig> TapToBuildBoardObject{};
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildLootConfig> TapToBuildLoot{};
}  // namespace Configs
