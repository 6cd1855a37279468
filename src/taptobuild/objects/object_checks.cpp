// What the content check asks of the tables of objects: that every id in them leads somewhere, and that every
// amount is a number.
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/fault_list.h"

namespace TapToBuild {

namespace {

// Checks one set of tables and collects every fault instead of stopping at the first. The ids of
// all objects are gathered first; the later checks look up in them whatever the other tables refer
// to.
class ObjectCheck {
public:
    explicit ObjectCheck(const ScriptableTapToBuildBoardObjectConfig& config) : config_(config) {}

    std::vector<std::string> run() {
        for (const BoardObjectConfig& object : config_.BoardObjects) {
            // With a repeated id the first level stays in the map and the second is reported.
            found_.expect(levels_.emplace(object.Id, object.Level).second, object.Id + " stands twice");
            found_.expect(object.Size.x > 0 && object.Size.y > 0, object.Id + " covers no cell");
        }
        // Has to wait until the loop above is done, because a merge may name an object that stands
        // further down the list.
        checkMerges();
        for (const ResourceNodeObjectConfig& node : config_.ResourceNodes) checkNode(node);
        for (const DisplayedMergeChainConfig& chain : config_.DisplayedMergeChains) {
            for (const std::string& id : chain.ObjectIds) expectObject(id, "the journal");
        }
        for (const std::string& id : config_.PreDiscoveredObjects) expectObject(id, "PreDiscoveredObjects");
        checkBuildings();
        return found_;
    }

private:
    // Reports a missing id and also returns whether it was there, so that a caller can leave out
    // checks that depend on it.
    bool expectObject(const std::string& id, const std::string& where) {
        return found_.expect(levels_.contains(id), "there is no object \"" + id + "\" for " + where);
    }

    // Collects the rewarded levels before it goes through the merges, as each merge must lead to
    // an object whose level has a reward.
    void checkMerges() {
        std::set<int> rewarded;
        for (const EvolutionRewardConfig& reward : config_.Evolutions)
            found_.expect(rewarded.insert(reward.Level).second,
                          format("level {0} has two rewards", reward.Level));
        for (const MergeConfig& merge : config_.Merges) {
            expectObject(merge.SourceId, "a merge");
            found_.expect(merge.StackAmount > 1, merge.SourceId + " would evolve by itself");
            // The skip matters beyond the message: the lookup by brackets below would add a
            // missing id to the map, and later checks would then take it for an existing object.
            if (!expectObject(merge.EvolutionId, "the evolution of " + merge.SourceId)) continue;
            found_.expect(rewarded.contains(levels_[merge.EvolutionId]),
                          merge.EvolutionId + " has a level without a reward");
        }
    }

    void checkNode(const ResourceNodeObjectConfig& node) {
        expectObject(node.Id, "a resource node");
        const auto& all = Configs::TapToBuildLoot->Loot;
        // Searches the settings themselves, not findLoot, which reads a map that only
        // RefreshConfigMap builds.
        const auto loot = std::ranges::find(all, node.LootId, &ResourceNodeLootObjectConfig::Id);
        if (!found_.expect(loot != all.end(), "there is no loot \"" + node.LootId + "\" for " + node.Id))
            return;
        // Counts only what falls out every time. Two pieces of wood and some hard currency make 3;
        // a node with nothing but chances stays at 0 and is reported, since all of them can fail
        // in one draw.
        int certain = loot->HardCurrency ? 1 : 0;
        for (const GuaranteedLootObjectConfig& part : loot->GuaranteedLootObjects) {
            expectObject(part.ContainedObjectId, "the loot " + loot->Id);
            certain += part.ContainedObjectAmount;
        }
        for (const ChanceLootObjectConfig& part : loot->ChanceLootObjects)
            expectObject(part.GuaranteedLoot.ContainedObjectId, "the loot " + loot->Id);
        found_.expect(certain > 0, node.Id + " may be empty");
        // No hard currency at all is fine and passes as 1. An amount of 0 is not: GetLoot would
        // still list it, and hardCurrencyOf would return 0 for it, the same as for an ordinary
        // object.
        found_.expect(loot->HardCurrency.value_or(1) > 0,
                      node.Id + " could never hand out its hard currency");
    }

    void checkBuildings() {
        std::set<std::string> buildings;
        for (const IdleObjectConfig& idle : config_.IdleObjects) {
            const std::string& id = idle.ObjectId;
            expectObject(id, "an idle building");
            found_.expect(buildings.insert(id).second, id + " earns twice");
            found_.expect(!idle.Levels.empty(), id + " has no level");
            // Only the source side counts, so a building at the end of its chain may have several
            // levels. One that still merges may have a single level, which leaves nothing to
            // upgrade.
            const bool merges = std::ranges::count(config_.Merges, id, &MergeConfig::SourceId) > 0;
            found_.expect(idle.Levels.size() < 2 || !merges,
                          id + " merges, so its upgrades can't be reached");
            for (const IdleObjectLevelConfig& level : idle.Levels) {
                found_.expect(level.Interval > 0, id + " has a level without an interval");
                for (const std::string& amount : {level.Reward, level.Cost})
                    found_.expectAmount(amount, id + "'s");
            }
        }
    }

    // Only referred to, so the settings must outlive the check; faults keeps to this by using it
    // up within one expression.
    const ScriptableTapToBuildBoardObjectConfig& config_;
    std::map<std::string, int> levels_;  // by object id
    FaultList found_;
};

}  // namespace

std::vector<std::string> ScriptableTapToBuildBoardObjectConfig::faults() const {
    return ObjectCheck(*this).run();
}

}  // namespace TapToBuild
