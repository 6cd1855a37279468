/*
 * Holds what a solution takes against the limits in the game's tables. The tables are flattened
 * into one list on the first call to checkLimits, so they must be loaded by then, and later calls
 * use the same list. A level may stand in several tables and has to satisfy each of its rows; one
 * that stands in none passes.
 */
#include "allowances.h"

#include <stdexcept>

#include "features/flow/level/level_tables.h"
#include "features/modes/adventure/adventure_config.h"
#include "features/modes/calendar/calendar_config.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/shared/levels/challenge_records.h"

namespace {

constexpr int SecondsAMove = 2;

// Nothing above zero is no limit.
struct Allowance {
    std::string level, table;
    int moves = 0, seconds = 0;
    bool hasRow = true;  // in the tables of moves and times
};

std::vector<Allowance> allowances() {
    std::vector<Allowance> all;
    const std::vector<std::string>& names = Configs::BaseLevels->LevelNames;
    const auto& moves = Configs::LevelMoves->LevelMovesConfigs;
    const auto& times = Configs::LevelTimes->LevelTimeConfigs;
    for (std::size_t row = 0; row < names.size(); ++row) {
        // Names, moves and times belong together by position. With 100 names, 98 rows of moves and
        // 100 of times, the last two names are marked as having no row.
        if (row < moves.size() && row < times.size())
            all.push_back({names[row], "normal", moves[row].Moves, times[row].Time});
        else
            all.push_back({.level = names[row], .table = "normal", .hasRow = false});
    }
    for (const auto& row : Configs::BossLevels->Levels)
        all.push_back({row.LevelName, "boss", row.Moves, row.Seconds});
    for (const auto* rows : {&Configs::ChallengeLevels->Levels, &Configs::ChallengeLevels->HardLevels}) {
        for (const auto& row : *rows) all.push_back({row.LevelName, "challenge", row.Moves, row.Seconds});
    }
    for (const auto& adventure : Configs::AdventureMode->Adventures) {
        for (const auto& row : adventure->AdventureLevels)
            all.push_back({row.LevelName, "adventure", row.Moves, row.Time});
    }
    // These rows bring no moves, and the 0 leaves that limit unchecked.
    for (const auto& month : Configs::CoilvaneMonthlyCalendar->Months) {
        for (const auto& row : month.Levels) all.push_back({row.LevelName, "calendar", 0, row.Seconds});
    }
    return all;
}

}  // namespace

void checkLimits(const std::string& level, int moves, int bumps) {
    static const std::vector<Allowance> all = allowances();
    for (const Allowance& it : all) {
        if (it.level != level) continue;
        // Comes before the limits, because a missing row holds zeros, which would pass as no
        // limits.
        if (!it.hasRow) throw std::runtime_error("the tables of moves and times need a row for it");
        if (it.moves > 0 && it.moves < moves)
            throw std::runtime_error("the " + it.table + " table gives it too few moves");
        // A table of 14 moves is enough for a solution of 12, but not if 3 bumps come on top.
        if (it.moves > 0 && it.moves < moves + bumps)
            throw std::runtime_error("its bomb can't go off within the moves of the " + it.table + " table");
        // 12 moves ask for 24 seconds.
        if (it.seconds > 0 && it.seconds < moves * SecondsAMove)
            throw std::runtime_error("the " + it.table + " table gives it too little time");
    }
}
