// What the content check asks of the tables of objects: that every id in them leads somewhere, and that every
// amount is a number.
#include "taptobuild/objects/object_config.h"

namespace TapToBuild {

namespace {

class ObjectCheck {
public:
    explicit ObjectCheck(const ScriptableTapToBuildBoardObjectConfig& config) : config_(config) {}

    std::vector<std::string> run() {
        for (const BoardObjectConfig& object : config_.BoardObjects) {
            expect(levels_.emplace(object.Id, object.Level).second, object.Id + " stands twice");
            expect(object.Size.x > 0 && object.Size.y > 0, object.Id + " covers no cell");
        }
        checkMerges();
        for (const ResourceNodeObjectConfig& node : config_.ResourceNodes) checkNode(node);
        for (const DisplayedMergeChainConfig& chain : config_.DisplayedMergeChains) {
            for (const std::string& id : chain.ObjectIds) expectObject(id, "the journal");
        }
        for (const std::string& id : config_.PreDiscoveredObjects) expectObject(id, "PreDiscoveredObjects");
        checkBuildings();
        return faults_;
    }

private:
    bool expect(bool holds, std::string fault) {
        if (!holds) faults_.push_back(std::move(fault));
        return holds;
    }
    bool expectObject(const std::string& id, const std::string& where) {
        return expect(levels_.contains(id), "there is no object \"" + id + "\" for " + where);
    }

    void checkMerges() {
        std::set<int> rewarded;
        for (const EvolutionRewardConfig& reward : config_.Evolutions)
            expect(rewarded.insert(reward.Level).second, format("level {0} has two rewards", reward.Level));
        for (const MergeConfig& merge : config_.Merges) {
            expectObject(merge.SourceId, "a merge");
            expect(merge.StackAmount > 1, merge.SourceId + " would evolve by itself");
            if (!expectObject(merge.EvolutionId, "the evolution of " + merge.SourceId)) continue;
            expect(rewarded.contains(levels_[merge.EvolutionId]),
                   merge.EvolutionId + " has a level without a reward");
        }
    }

    void checkNode(const ResourceNodeObjectConfig& node) {
        expectObject(node.Id, "a resource node");
        const auto& all = Configs::TapToBuildLoot->Loot;
        const auto loot = std::ranges::find(all, node.LootId, &ResourceNodeLootObjectConfig::Id);
        if (!expect(loot != all.end(), "there is no loot \"" + node.LootId + "\" for " + node.Id)) return;
        int certain = loot->HardCurrency ? 1 : 0;
        for (const GuaranteedLootObjectConfig& part : loot->GuaranteedLootObjects) {
            expectObject(part.ContainedObjectId, "the loot " + loot->Id);
            certain += part.ContainedObjectAmount;
        }
        for (const ChanceLootObjectConfig& part : loot->ChanceLootObjects)
            expectObject(part.GuaranteedLoot.ContainedObjectId, "the loot " + loot->Id);
        expect(certain > 0, node.Id + " may be empty");
        expect(loot->HardCurrency.value_or(1) > 0, node.Id + " could never hand out its hard currency");
    }

    void checkBuildings() {
        std::set<std::string> buildings;
        for (const IdleObjectConfig& idle : config_.IdleObjects) {
            const std::string& id = idle.ObjectId;
            expectObject(id, "an idle building");
            expect(buildings.insert(id).second, id + " earns twice");
            expect(!idle.Levels.empty(), id + " has no level");
            const bool merges = std::ranges::count(config_.Merges, id, &MergeConfig::SourceId) > 0;
            expect(idle.Levels.size() < 2 || !merges, id + " merges, so its upgrades can't be reached");
            for (const IdleObjectLevelConfig& level : idle.Levels) {
                expect(level.Interval > 0, id + " has a level without an interval");
                for (const std::string& amount : {level.Reward, level.Cost})
                    expect(BigInteger::parse(amount).has_value(),
                           "\"" + amount + "\" of " + id + " is no amount");
            }
        }
    }

    const ScriptableTapToBuildBoardObjectConfig& config_;
    std::map<std::string, int> levels_;  // by object id
    std::vector<std::string> faults_;
};

}  // namespace

std::vector<std::string> ScriptableTapToBuildBoardObjectConfig::faults() const {
    return ObjectCheck(*this).run();
}

}  // namespace TapToBuild
