/*
 * Treats a finite table of levels as an endless path by repeating its rows from loopStart on.
 * typeOf finds the row of a node, and nodeAfter turns completed levels into a node by adding the
 * special rows among them. Both clamp loopStart alike, and faults reports one outside the table.
 */
#include "features/flow/saga/saga_levels.h"
#include "engine/base/format.h"

LevelTypeEnum ScriptableSagaLevelsConfig::typeOf(std::int32_t node, std::int32_t loopStart) const {
    const auto count = std::int32_t(Levels.size());
    if (count == 0 || node < 0) return LevelTypeEnum::Normal;
    const std::int32_t start = std::clamp(loopStart, 0, count - 1);
    // With 10 rows and a loop from 4, node 12 is row 4 + 8 % 6 = 6. The clamp keeps the divisor at
    // 1 or more.
    const std::int32_t row = node < start ? node : start + (node - start) % (count - start);
    return Levels[std::size_t(row)].Type;
}

std::int32_t ScriptableSagaLevelsConfig::nodeAfter(std::int32_t completedLevels,
                                                   std::int32_t loopStart) const {
    const auto count = std::int32_t(Levels.size());
    if (count == 0 || completedLevels <= 0) return std::max(completedLevels, 0);
    const auto specials = [this](std::int32_t from, std::int32_t to) -> std::int64_t {
        return std::count_if(Levels.begin() + from, Levels.begin() + to,
                             [](const SagaLevelConfig& row) { return row.Type != LevelTypeEnum::Normal; });
    };
    const std::int32_t start = std::clamp(loopStart, 0, count - 1);
    const std::int32_t looped = std::max(completedLevels - start, 0), length = count - start;
    // Rows before the loop, full rounds, then the begun round: in that table 17 levels make 13
    // looped, so 2 rounds and 1 row. The 64-bit sum can't overflow before it is capped.
    const std::int64_t passed = specials(0, std::min(completedLevels, start)) +
                                looped / length * specials(start, count) +
                                specials(start, start + looped % length);
    return std::int32_t(std::min<std::int64_t>(completedLevels + passed, ScriptableSagaMapConfig::LastNode));
}

std::vector<std::string> ScriptableSagaLevelsConfig::faults() const {
    const std::int32_t loopStart = Configs::SagaMap->SagaLevelsLoopStart;
    if (loopStart >= 0 && loopStart < std::ssize(Levels)) return {};
    return {format("the loop can't start at row {0} of {1}", loopStart, int(Levels.size()))};
}
