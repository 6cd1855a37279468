// What the content check asks of the tables of special levels.

#include "engine/base/format.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/shared/levels/level_reader.h"

// `check` names what is wrong with a row whose level can be read, or nothing.
template <class Row, class Check>
static std::vector<std::string> faultsOf(const std::vector<Row>& rows, Check check) {
    // An empty table is a fault of its own, since the loop would find nothing to report.
    if (rows.empty()) return {"there are no levels"};
    std::vector<std::string> faults;
    for (const Row& row : rows) {
        const std::shared_ptr<LevelConfig> level = loadLevel(row.LevelName);
        // The checks return string literals, so the view stays valid after the call. Each names
        // the first fault it meets, so a row adds one line at most.
        const std::string_view fault = level ? check(row, *level) : "can't be read";
        if (!fault.empty()) faults.push_back(format("level \"{0}\" {1}", row.LevelName, fault));
    }
    return faults;
}

std::vector<std::string> ScriptableBonusLevelsConfig::faults() const {
    return faultsOf(Levels, [](const BonusLevelConfig& row, const LevelConfig&) {
        // Seconds matter just where the row overrides the time; other rows take the shared base
        // time when created.
        return row.OverrideLevelTime && row.Seconds < 1 ? "has no time" : "";
    });
}

std::vector<std::string> ScriptableBossLevelsConfig::faults() const {
    return faultsOf(Levels, [](const BossLevelConfig& row, const LevelConfig& level) {
        // Signed sizes keep the difference right when glues outnumber the rest. With 10 snakes, 2
        // carnivores, 1 frozen snake and 3 glues, 10 moves are needed, and a row of 9 is faulty.
        const auto moves = std::ssize(level.Snakes) + std::ssize(level.Carnivores) +
                           std::ssize(level.FrozenSnakes) - std::ssize(level.Glues);
        if (row.Moves < moves) return "has fewer moves than its snakes need";
        if (row.Seconds < 1) return "has no time";
        return row.Reward < 1 ? "pays nothing" : "";
    });
}

std::vector<std::string> ScriptablePlexen3DLevelsConfig::faults() const {
    return faultsOf(Levels, [](const Plexen3DLevelConfig& row, const LevelConfig& level) {
        constexpr float Tolerance = 2;  // a body's width
        // The middle of the heights counts, not their span: -3 to 5 has its middle at 1 and
        // passes, -3 to 9 has it at 3 and fails.
        if (std::abs(level.MinPoint.y + level.MaxPoint.y) / 2 > Tolerance) return "isn't centred at height 0";
        return row.Reward < 1 ? "pays nothing" : "";
    });
}
