// What the content check knows about the mode's main settings, boards, worlds, events and experts.
#include "engine/core/asset_library.h"
#include "framework/helpers/collections.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/balancing.h"
#include "taptobuild/shell/fault_list.h"
#include "taptobuild/store/store_config.h"

namespace TapToBuild {

static const ScriptableTapToBuildBoardObjectConfig& objects() { return *Configs::TapToBuildBoardObject; }

// Yields the first match, or null. The pointer leads into the list itself, so it holds only as
// long as the list lives unchanged.
template <class T, class Key>
static const T* findBy(const std::vector<T>& all, const Key& key, Key T::* field) {
    const auto found = std::ranges::find(all, key, field);
    return found == all.end() ? nullptr : &*found;
}

static const ResourceNodeLootObjectConfig* lootOf(const std::string& lootId) {
    return findBy(Configs::TapToBuildLoot->Loot, lootId, &ResourceNodeLootObjectConfig::Id);
}

// Goes from the crate to its resource node and from there to the loot; null if either step finds
// nothing.
static const ResourceNodeLootObjectConfig* lootOfCrate(const std::string& crateId) {
    const auto* node = findBy(objects().ResourceNodes, crateId, &ResourceNodeObjectConfig::Id);
    return node ? lootOf(node->LootId) : nullptr;
}

static std::string textOf(Vector2Int cell) { return format("({0}, {1})", cell.x, cell.y); }

static bool isLocked(const BoardMapData& board, Vector2Int cell) {
    return std::ranges::any_of(
        board.LockedAreas, [&](const auto& area) { return areaAt(area.Position, area.Size).contains(cell); });
}

// A cell without a tile is no land either, so this also rejects places where the board has
// nothing.
static bool isLand(const BoardMapData& board, Vector2Int cell) {
    const TileObjectData* tile = board.TileObjects.find(cell);
    return tile && !objects().Water.isWater(tile->ObjectId);
}

namespace {

// Gathers all faults of one board instead of stopping at the first. An instance is good for one
// run: taken_ and obtainable_ keep filling, so a second run would find each cell occupied by the
// first.
class BoardCheck {
public:
    explicit BoardCheck(const BoardMapData& board) : board_(board) {}

    // The order matters. checkCrates fills obtainable_, which the traders and the quest are then
    // measured against; without it each of their wishes would count as unobtainable. Objects claim
    // their cells before traders do, so a shared cell is reported for the trader.
    FaultList run() {
        found_.expect(!board_.SaveKey.empty(), "it has no SaveKey");
        found_.expect(board_.Width == 6, "panels are made for boards that are 6 wide");
        checkGround();
        checkObjects();
        checkCrates();
        checkTraders();
        // A board may do without a quest, as those of timed events must.
        if (!board_.Quest.TargetId.empty()) checkQuest();
        for (const auto& boost : board_.Boosts)
            found_.expectAmount(boost->Cost, "the cost of " + boost->SaveKey);
        found_.expect(board_.Idle.IdleRewardMultiplier > 0 && board_.Idle.IdleCostMultiplier > 0,
                      "its idle multipliers must be above 0");
        return found_;
    }

private:
    void checkGround() {
        const ScriptableTapToBuildBoardConfig& folders = *Configs::TapToBuildBoard;
        for (const TileObjectData& tile : board_.TileObjects) {
            const auto* kind = findBy(objects().TileObjects, tile.ObjectId, &TileObjectConfig::Id);
            // expect hands back whether the condition held, so the asset's path is read only when
            // the kind was found.
            if (found_.expect(kind, "there is no tile \"" + tile.ObjectId + "\""))
                found_.expectTemplate(folders.TilesFolderPath + kind->AssetPath);
            const bool isOnBoard = RectInt{0, 0, board_.Width, board_.Height}.contains(tile.Position);
            // Comparing addresses finds doubles: if two tiles name (1, 1), find yields one of
            // them, and the other is reported because it isn't the one found.
            found_.expect(isOnBoard && board_.TileObjects.find(tile.Position) == &tile,
                          "the tile at " + textOf(tile.Position) + " lies outside or on another");
        }
        for (const LockedAreaData& area : board_.LockedAreas)
            found_.expectTemplate(folders.LockedAreasFolderPath + area.ObjectId);
        for (const VineAreaData& vine : board_.VineAreas) {
            found_.expectTemplate(folders.VineAreasFolderPath + vine.AssetPath);
            found_.expect(vine.HitPoint > 0, "the vine at " + textOf(vine.Position) + " has no hit points");
        }
        for (const PlatformData& platform : board_.Platforms)
            found_.expectAmount(platform.Cost.Price,
                                "the price of the platform at " + textOf(platform.Position));
        for (const ElevatedTileData& raised : board_.ElevatedTiles) {
            const auto* kind = findBy(objects().ElevationConfigs, raised.Id, &ElevatedTileConfig::Id);
            if (found_.expect(kind, "there is no elevation \"" + raised.Id + "\""))
                found_.expectTemplate(kind->Asset);
        }
    }

    void checkObjects() {
        for (const BoardObjectData& object : board_.BoardObjects) {
            checkKnown(object.ObjectId);
            // Also claims the cell, so that nothing checked later may stand there.
            checkPlace(object.ObjectId, object.Position);
        }
    }

    void checkCrates() {
        const SpawnCrateConfig& crates = board_.CrateSpawns;
        // An option of level 1 or lower must exist, or a player who has just begun would have no
        // crates. An empty list fails here as well.
        found_.expect(
            std::ranges::any_of(crates.SpawnChestOptions, [](const auto& each) { return each.Level <= 1; }),
            "it has no crates for level 1");
        for (const SpawnChestOptionConfig& option : crates.SpawnChestOptions) {
            int sum = 0;
            for (const SpawnChestWeight& weight : option.Weights) {
                checkCrate(weight.ObjectId);
                // The address tells whether this is the last option, which is taken as the one
                // that stays in use at high levels; the list therefore has to be in the order of
                // levels. A crate of weight 0 is never drawn and so is no source.
                if (weight.Weight > 0 && &option == &crates.SpawnChestOptions.back())
                    noteSource(weight.ObjectId);
                sum += weight.Weight;
            }
            // Single weights may be 0, but not all: 0 and 3 pass, while 0 and 0, or no weights at
            // all, leave nothing to draw from.
            found_.expect(sum >= 1, format("the crates of level {0} have no weight", option.Level));
        }
        // These two are optional, and an empty id means that the board has none. They aren't noted
        // as sources, so an order can't depend on them.
        for (const std::string& id : {crates.SpawnableIapCrateId, crates.SpawnableRvCrateId}) {
            if (!id.empty()) checkCrate(id);
        }
    }

    void checkTraders() {
        for (const TraderData& trader : board_.Traders) {
            checkPlace("the trader", trader.Position);
            for (const TradeData& trade : trader.Trades) {
                // Traders may ask only for what the last option's crates can lead to, or a trade
                // could become impossible to fill.
                checkObtainable(trade.ObjectId);
                found_.expect(trade.Amount > 0, "a trader asks for no \"" + trade.ObjectId + "\"");
            }
        }
    }

    void checkQuest() {
        const QuestData& quest = board_.Quest;
        // Counts the objects with the target's id: none would leave the quest without a beacon,
        // and two would make it ambiguous.
        found_.expect(
            std::ranges::count(board_.BoardObjects, quest.TargetId, &BoardObjectData::ObjectId) == 1,
            "its beacon must stand on it once");
        // Looks at this fixed cell, wherever the beacon's own object is listed.
        found_.expect(isLand(board_, {2, 2}) && !board_.VineAreas.find({2, 2}),
                      "the beacon needs plain land at (2, 2)");
        found_.expect(!quest.Order.empty(), "its order is empty");
        // Each entry is checked by itself, so an id that is ordered twice and can't be made is
        // reported twice.
        for (const std::string& id : quest.Order) checkObtainable(id);
        found_.expectAmount(quest.Reward, "the quest's reward");
        found_.expect(quest.CampLevels.size() >= 2, "its camp needs two levels at least");
        for (const CampObjectLevelConfig& camp : quest.CampLevels) {
            for (const std::string& amount : {camp.Reward, camp.RewardCap, camp.Cost})
                found_.expectAmount(amount, "the camp's");
        }
    }

    void checkKnown(const std::string& id) {
        found_.expect(findBy(objects().BoardObjects, id, &BoardObjectConfig::Id),
                      "there is no object \"" + id + "\"");
    }
    // The prefix alone isn't enough: the id must also lead through a resource node to a loot
    // entry.
    void checkCrate(const std::string& id) {
        found_.expect(id.starts_with("crate") && lootOfCrate(id), "\"" + id + "\" is no crate");
    }
    // The cell is claimed only if it is land, because the second condition isn't evaluated
    // otherwise. insert reports false when something already stands there, so one message covers
    // both water and a cell that is taken.
    void checkPlace(const std::string& who, Vector2Int cell) {
        found_.expect(isLand(board_, cell) && taken_.insert(cell).second,
                      who + " has no free land at " + textOf(cell));
    }
    // Means something only after checkCrates, which fills the set.
    void checkObtainable(const std::string& id) {
        found_.expect(obtainable_.contains(id),
                      "\"" + id + "\" can't be made of the crates of its last level");
    }

    // What never runs out: all that grows from the crates that a player of any level ends up with.
    void noteSource(const std::string& crateId) {
        const ResourceNodeLootObjectConfig* loot = lootOfCrate(crateId);
        // checkCrate has already reported a crate without loot.
        if (!loot) return;
        for (const GuaranteedLootObjectConfig& item : loot->GuaranteedLootObjects) {
            // Follows the merges from one item to the next. With a to b and b to c, an item a adds
            // all three. The walk ends when nothing more evolves, or at an id that is already in
            // the set, whose successors were added when it was. That also stops merges that lead
            // in a circle. The pointer refers to the configuration, not to the set.
            for (const std::string* id = &item.ContainedObjectId; id && obtainable_.insert(*id).second;) {
                const MergeConfig* merge = findBy(objects().Merges, *id, &MergeConfig::SourceId);
                id = merge ? &merge->EvolutionId : nullptr;
            }
        }
    }

    // Only a reference, so the board must outlive the check.
    const BoardMapData& board_;
    FaultList found_;
    // Cells claimed by objects and traders so far.
    std::unordered_set<Vector2Int> taken_;
    std::set<std::string> obtainable_;
};

}  // namespace

// The tutorial waits until a row of crates has filled rows 0 and 1.
static void checkTutorialBoard(FaultList& found, const BoardMapData& board) {
    // The comparison works both ways: a vine, a cloud or water in rows 0 and 1 is a fault, and so
    // is an open cell in row 2 or above. On a board 6 wide, exactly 12 cells must be open.
    for (const Vector2Int cell : cellsOf({0, 0, board.Width, board.Height})) {
        const bool isFree = isLand(board, cell) && !isLocked(board, cell) && !board.VineAreas.find(cell);
        found.expect(isFree == (cell.y < 2),
                     board.SaveKey + " must have rows 0 and 1 open, and no other: " + textOf(cell));
    }
    // There is no first option to look at then; BoardCheck reports the lack of crates.
    if (board.CrateSpawns.SpawnChestOptions.empty()) return;
    // The first option is taken as the one the tutorial plays with. Each of its crates is checked,
    // whatever its weight, since the row may consist of any of them.
    for (const SpawnChestWeight& crate : board.CrateSpawns.SpawnChestOptions.front().Weights) {
        int items = 0;
        // A crate without loot keeps 0 items and fails below.
        if (const ResourceNodeLootObjectConfig* loot = lootOfCrate(crate.ObjectId)) {
            for (const GuaranteedLootObjectConfig& item : loot->GuaranteedLootObjects)
                items += item.ContainedObjectAmount;
        }
        // A row of 6 crates with 2 items each gives 12, which is two rows of 6.
        found.expect(items >= 2, "a row of " + crate.ObjectId + " doesn't fill the tutorial's rows");
    }
}

// Prestige takes all coins, so the next world must begin with something that earns.
static bool beginsWithIncome(const BoardMapData& board) {
    // A building beneath a locked area doesn't count, because the player can't use it at the
    // start.
    return std::ranges::any_of(board.BoardObjects, [&](const BoardObjectData& object) {
        return !isLocked(board, object.Position) &&
               findBy(objects().IdleObjects, object.ObjectId, &IdleObjectConfig::ObjectId);
    });
}

// Runs once for each main configuration, since levels and versions differ between them; the
// configuration's name ends each message to tell them apart.
static void checkMainSettings(FaultList& found, const ScriptableTapToBuildConfig& config) {
    const std::string in = " in " + config.name();
    std::set<std::string> keys;
    for (const TapToBuildCurrencyType type : GetAllValues<TapToBuildCurrencyType>()) {
        const CurrencyConfig* currency = findBy(config.Currencies, type, &CurrencyConfig::Type);
        // The order of the conditions guards the null pointer and enters a key only if the rest is
        // in order. Of two currencies with the same key, the second is reported.
        found.expect(
            currency && currency->Icon && !currency->Key.empty() && keys.insert(currency->Key).second,
            std::string(enumName(enumNames(type), int(type))) + " needs an icon and a key of its own" + in);
        if (currency && !currency->SpendTextRes.empty()) found.expectTemplate(currency->SpendTextRes);
    }
    found.expect(config.SecondsPerStamina > 0, "SecondsPerStamina must be above 0" + in);
    // The cast turns a negative version into a huge number, so one comparison covers both ends:
    // with 3 entries, -1 fails just as 3 does.
    found.expect(std::size_t(config.DupeConfigVersion) < config.DupeConfigs.size(),
                 "there is no such DupeConfigVersion" + in);
    found.expect(std::size_t(config.IapCratesConfigVersion) < config.IapCrateConfigs.size(),
                 "there is no such IapCratesConfigVersion" + in);
    found.expect(std::ranges::all_of(config.LevelXpThresholds, [](int xp) { return xp > 0; }),
                 "every level must take experience" + in);
    for (const auto& world : Configs::TapToBuildWorld->Worlds) {
        for (const auto& board : world->Sequence) {
            for (const LockedAreaData& area : board->LockedAreas) {
                // With 20 thresholds, clouds of level 20 pass and those of level 21 are reported,
                // since they could never be lifted.
                found.expect(area.UnlockLevel <= int(config.LevelXpThresholds.size()),
                             format("{0} has clouds of level {1}, beyond the highest{2}", board->SaveKey,
                                    area.UnlockLevel, in));
            }
        }
    }
}

std::vector<std::string> BoardMapData::faults() const { return BoardCheck(*this).run(); }

std::vector<std::string> WaterConfig::faults() const {
    FaultList found;
    // A link must join a tile that counts as water with a platform that exists.
    for (const TilePlatformLinkConfig& link : TilePlatformLinks)
        found.expect(isWater(link.TileId) && platform(link.PlatformId),
                     link.TileId + " can't offer " + link.PlatformId);
    for (const PlatformConfig& kind : PlatformConfigs) {
        found.expectTemplate(kind.Asset);
        found.expectTemplate(kind.BuildableAsset);
    }
    return found;
}

std::vector<std::string> ScriptableTapToBuildWorldConfig::faults() const {
    FaultList found;
    // One set serves boards and boosts of all worlds and events, so a boost can't take the key of
    // a board either. Two equal keys would mix up their stored progress.
    std::set<std::string> keys;
    const auto checkKeys = [&](const BoardMapData& board) {
        found.expect(keys.insert(board.SaveKey).second, "two boards are stored as " + board.SaveKey);
        for (const auto& boost : board.Boosts)
            found.expect(keys.insert(boost->boughtKey()).second,
                         "two boosts are stored as " + boost->SaveKey);
    };
    found.expect(!Worlds.empty(), "there is no world");
    for (const auto& world : Worlds) {
        found.expect(world->boardCount() > 0, world->name() + " has no board");
        for (const auto& board : world->Sequence) {
            checkKeys(*board);
            found.expect(!board->Quest.TargetId.empty(), board->SaveKey + " has no quest, so it never ends");
            // Compares the pointers, so only the very first board counts as the tutorial's. It is
            // excused from the income rule, as no prestige comes before it.
            if (board == Worlds.front()->Sequence.front())
                checkTutorialBoard(found, *board);
            else
                found.expect(beginsWithIncome(*board),
                             board->SaveKey + " begins without a building that earns");
        }
    }
    // Events' boards are stored under keys too and must not collide with those of the worlds. An
    // event without a board is skipped here and reported by its own check.
    for (const TimedEventConfig& event : timedEvents().Events) {
        if (event.Board) checkKeys(*event.Board);
    }
    return found;
}

std::vector<std::string> TimedEventConfig::faults() const {
    FaultList found;
    // An event ends by time, so its board must have no quest. The board is tested first, as it may
    // be null.
    found.expect(Board && Board->Quest.TargetId.empty(), Name + " needs a board without a quest");
    found.expect(Delay >= 0 && Duration > 0, Name + " is never open");
    // showPoints takes the first reward above the player's points as the next one, and the event's
    // popup scrolls to the last collected; both need ascending points. Equal neighbours pass.
    found.expect(!Rewards.empty() && std::ranges::is_sorted(Rewards, {}, &TimedEventRewardConfig::Points),
                 Name + " needs rewards in the order of their points");
    for (const TimedEventRewardConfig& reward : Rewards) found.expectAmount(reward.Amount, "the reward");
    return found;
}

std::vector<std::string> ScriptableTapToBuildExpertsConfig::faults() const {
    FaultList found;
    found.expect(MaxSlots > 0 && !ExpertIds.empty() && !SkillDatas.empty(),
                 "experts need slots, ids and skills");
    found.expect(ExpertRarityColorsMapping.size() == 3, "there are three rarities");
    // The upper amount is treated as exclusive: from 2 to 6 means 5 at most, which needs 5 slots.
    // The lower amount counts by itself when the two are equal: 5 and 5 also need 5 slots.
    found.expect(std::max(MinEquipConditionAmount, MaxEquipConditionAmount - 1) <= MaxSlots,
                 "a condition may ask for more experts than there are slots");
    for (const std::string& id : ExpertIds)
        found.expect(GetExpertDataMapping(id).Sprite != nullptr, id + " has no picture");
    for (const ExpertSkillData& skill : SkillDatas) {
        found.expect(
            !GetExpertSkillDataMapping(skill.SkillType).Description.empty(),
            std::string(enumName(enumNames(skill.SkillType), int(skill.SkillType))) + " has no description");
    }
    // The shop's chests name their loot directly, without a resource node in between, hence lootOf
    // and not lootOfCrate.
    for (const auto& chest : Configs::TapToBuildStore->ExpertShopOptions) {
        const ResourceNodeLootObjectConfig* loot = lootOf(chest->LootId);
        found.expect(loot && !loot->GuaranteedLootObjects.empty(), chest->LootId + " may be empty");
    }
    return found;
}

std::vector<std::string> ScriptableTapToBuildBalancingTestConfig::faults() const {
    FaultList found;
    // The lists run parallel to MainConfigs: with 4 main configurations a list has 4 entries, or
    // none at all.
    const auto fits = [this](const auto& list) { return list.empty() || list.size() == MainConfigs.size(); };
    found.expect(std::size_t(Version) < MainConfigs.size(), "there is no main configuration of its Version");
    found.expect(
        fits(LootConfigs) && fits(UpgradesConfigs) && fits(GenericBoostersConfigs) && fits(UsingOskCurrency),
        "its lists must have an entry for each version, or none");
    // Covers every version that is set, not just the selected one, so that switching the version
    // brings no surprise.
    for (const auto& config : MainConfigs) {
        if (config) checkMainSettings(found, *config);
    }
    return found;
}

}  // namespace TapToBuild
