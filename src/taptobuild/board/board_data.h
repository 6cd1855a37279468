// A board as its designer wrote it: content/data/taptobuild/boards/. What the player has made of it is in
// saving.h.
#pragma once

#include "engine/scene/addressables.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/shell/amounts.h"
#include "taptobuild/shell/kinds.h"

namespace TapToBuild {

struct UpgradeCost : Record {
    TapToBuildCurrencyType Type = TapToBuildCurrencyType::SoftCurrency;
    std::string Price;
    FIELDS(Record, Type, Price)

    BigInteger GetPrice() const { return AsBigInt(Price); }
};

struct BoardObjectData : Record {
    std::string ObjectId;
    Vector2Int Position;
    FIELDS(Record, ObjectId, Position)

    BoardObjectData() = default;
    BoardObjectData(std::string id, Vector2Int cell) : ObjectId(std::move(id)), Position(cell) {}
};

struct TileObjectData : Record {
    std::string ObjectId;
    Vector2Int Position;
    FIELDS(Record, ObjectId, Position)
};

struct LockedAreaData : Record {
    std::int32_t UnlockLevel = 0;  // on an event's board: points
    Vector2Int Position, Size;     // from the lower left cell
    std::string ObjectId;          // its view
    FIELDS(Record, UnlockLevel, Position, Size, ObjectId)
};

struct VineAreaData : Record {
    std::string AssetPath;
    Vector2Int Position;
    std::int32_t HitPoint = 1;
    FIELDS(Record, AssetPath, Position, HitPoint)
};

struct PlatformData : Record {
    Vector2Int Position;
    UpgradeCost Cost;
    FIELDS(Record, Position, Cost)
};

struct ElevatedTileData : Record {
    std::string Id;
    Vector2Int Position;
    FIELDS(Record, Id, Position)
};

struct CampObjectLevelConfig : Record {
    std::string Reward;  // soft currency an hour
    std::string RewardCap = "10000";
    std::string Cost;  // hard currency, to the next level
    FIELDS(Record, Reward, RewardCap, Cost)

    BigInteger GetReward() const { return AsBigInt(Reward); }
    BigInteger GetRewardCap() const { return AsBigInt(RewardCap); }
    BigInteger GetCost() const { return AsBigInt(Cost); }
};

struct QuestData : Record {
    std::string TargetId;  // the beacon; without one there is no quest
    AssetReference TargetSprite;
    std::string CharacterSpritePath;
    AssetReference CharacterSprite;
    std::string Reward;              // soft currency, for finding the beacon
    std::vector<std::string> Order;  // objects that must stand on the board together
    std::vector<CampObjectLevelConfig> CampLevels;
    FIELDS(Record, TargetId, TargetSprite, CharacterSpritePath, CharacterSprite, Reward, Order, CampLevels)

    BigInteger GetReward() const { return AsBigInt(Reward); }
    const CampObjectLevelConfig& GetCampLevel(int level) const;  // the nearest that there is
};

struct SpawnChestWeight : Record {
    std::string ObjectId;
    std::int32_t Weight = 1;
    FIELDS(Record, ObjectId, Weight)
};

struct SpawnChestOptionConfig : Record {
    std::int32_t Level = 0;  // of the player, from which it applies
    std::vector<SpawnChestWeight> Weights;
    FIELDS(Record, Level, Weights)
};

struct SpawnCrateConfig : Record {
    std::vector<SpawnChestOptionConfig> SpawnChestOptions;
    std::string SpawnableIapCrateId, SpawnableRvCrateId;
    FIELDS(Record, SpawnChestOptions, SpawnableIapCrateId, SpawnableRvCrateId)
};

struct IdleBoardConfig : Record {
    float IdleRewardMultiplier = 1, IdleCostMultiplier = 1;
    FIELDS(Record, IdleRewardMultiplier, IdleCostMultiplier)
};

// A boost that is bought for one board. Each is written with the "type" of its kind.
struct TemporaryUpgradeConfig : Record {
    std::string SaveKey, Description;
    TapToBuildCurrencyType Currency = TapToBuildCurrencyType::SoftCurrency;
    std::string Cost;
    FIELDS(Record, SaveKey, Description, Currency, Cost)

    BigInteger GetCost() const { return AsBigInt(Cost); }
    std::string boughtKey() const { return "Boosts." + SaveKey; }
    virtual std::string GetIconPath() const = 0;
    virtual void Initialize() const {}
    virtual void AddComponent() const = 0;
    virtual void ResetComponent() const = 0;
    virtual bool IsVisible() const { return true; }
};

struct TradeData : Record {
    std::string ObjectId;
    std::int32_t Amount = 1;
    FIELDS(Record, ObjectId, Amount)
};

struct TraderData : Record {
    Vector2Int Position;
    std::vector<TradeData> Trades;
    FIELDS(Record, Position, Trades)
};

// Records that stand on cells, written as a list or drawn with the top row first and row 0 last:
//
//     {"Legend": {"w": {"ObjectId": "wood_1"}}, "Rows": ["w..", ".ww"]}
Json listOfDrawing(const Json& drawing);
template <class T>
struct OnCells : std::vector<T> {
    using std::vector<T>::vector;

    static OnCells fromJson(const Json& json) {
        const Json list = json.isList() ? json : listOfDrawing(json);
        OnCells all;
        for (const Json& item : list.items()) read(all.emplace_back(), item);
        return all;
    }
    Json toJson() const {
        Json list = Json::list();
        for (const T& item : *this) list.append(write(item));
        return list;
    }
    const T* find(Vector2Int cell) const {
        const auto found = std::ranges::find(*this, cell, &T::Position);
        return found == this->end() ? nullptr : &*found;
    }
};

struct BoardMapData : DataAsset, CheckedContent {
    std::string SaveKey;
    std::string FallbackSaveKey;  // under which earlier versions stored it
    std::int32_t Width = 6, Height = 0;
    ::Color Color;
    AssetReference Island;  // its drawing on the world's map
    OnCells<BoardObjectData> BoardObjects;
    OnCells<TileObjectData> TileObjects;
    std::vector<LockedAreaData> LockedAreas;
    OnCells<VineAreaData> VineAreas;
    OnCells<PlatformData> Platforms;
    QuestData Quest;
    SpawnCrateConfig CrateSpawns;
    IdleBoardConfig Idle;
    std::vector<std::shared_ptr<TemporaryUpgradeConfig>> Boosts;
    OnCells<ElevatedTileData> ElevatedTiles;
    std::vector<TraderData> Traders;
    FIELDS(DataAsset, SaveKey, FallbackSaveKey, Width, Height, Color, Island, BoardObjects, TileObjects,
           LockedAreas, VineAreas, Platforms, Quest, CrateSpawns, Idle, Boosts, ElevatedTiles, Traders)

    std::string IdleSaveKey() const { return "IdleData." + SaveKey; }
    std::string QuestOrderSaveKey() const { return SaveKey + ".QuestOrder"; }
    std::string CampLevelSaveKey() const { return SaveKey + ".CampLevel"; }
    std::string TileImprovementsKey() const { return SaveKey + ".Water"; }
    std::string traderKey(Vector2Int cell) const;

    bool IsBoardUnlocked() const;  // the player has been there
    float GetProgress() const;     // the share of its areas that are open
    OrderStatus GetOrderStatus() const;
    // Moves what is stored under the fallback key; true when the board itself was among it.
    bool AttemptFullFallback() const;
    // Platforms and traders stay as they are.
    void ResetProgress() const;
    std::vector<std::string> faults() const override;
};

struct ScriptableTapToBuildBoardConfig : Config {
    float GridBottomOffset = 2.3f, GridTopOffset = 3;  // free cells below row 0 and above the top row
    float GridSideOffset = 0;                          // and beside the first and the last column
    std::string ObjectsFolderPath, TilesFolderPath, LockedAreasFolderPath, VineAreasFolderPath,
        SpritesFolderPath;
    Rect SpawnButtonArea{2.5f, -2.2f, 2.8f, 0.9f};  // its middle and its size, in cells
    FIELDS(Config, GridBottomOffset, GridTopOffset, GridSideOffset, ObjectsFolderPath, TilesFolderPath,
           LockedAreasFolderPath, VineAreasFolderPath, SpritesFolderPath, SpawnButtonArea)
};

// The board on the screen. There is none at the start and for one frame between two boards.
const BoardMapData& loadedBoard();
TapToBuildEntity* findSpawnButton();  // there from the first board on
bool isOnWorldBoard();                // where experience is earned
bool isOnEventBoard();                // where points are
// Whether the level, or on an event's board the points, are enough to lift those clouds.
bool hasReached(const TapToBuildEntity& lockedArea);

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildBoardConfig> TapToBuildBoard{};
}
