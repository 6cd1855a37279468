/*
 * Works out which of a month's milestones a number of wins reaches, reports mistakes in the year's
 * content, and fills a list of levels from the clipboard. The questions about milestones take the
 * month's length from the caller, because the last milestone follows it. milestonesReached builds
 * on winsFor and counts from the lowest milestone up, so it depends on the rising order that
 * faults checks.
 */
#include "features/modes/calendar/calendar_config.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/platform/phone.h"
#include "features/flow/level/table_text.h"
#include "features/shared/levels/level_reader.h"

// With wins of 7, 14, 21 and 28 in a month of 30 days, milestone 2 asks for 21 but milestone 3 for
// 30: the last stored number is passed over.
std::int32_t MonthlyCalendarMonthParams::winsFor(std::int32_t milestone, std::int32_t days) const {
    return milestone + 1 == std::ssize(MilestoneWins) ? days : MilestoneWins.at(std::size_t(milestone));
}

std::int32_t MonthlyCalendarMonthParams::milestonesReached(std::int32_t wins, std::int32_t days) const {
    // Stops at the first milestone out of reach. In the example of winsFor, 21 wins reach three
    // milestones, and 29 still three.
    std::int32_t reached = 0;
    while (reached < std::ssize(MilestoneWins) && winsFor(reached, days) <= wins) ++reached;
    return reached;
}

// With two milestones the chests are 0 and 3; the two between are left out.
std::size_t MonthlyCalendarMonthParams::chestOf(std::int32_t milestone) const {
    return milestone + 1 == std::ssize(MilestoneWins) ? MostMilestones - 1 : std::size_t(milestone);
}

static std::vector<std::string> faultsOf(const MonthlyCalendarMonthParams& month, int days) {
    std::vector<std::string> faults;
    if (std::ssize(month.Levels) < days) faults.push_back("has fewer levels than days");
    for (const MonthlyCalendarLevelConfig& row : month.Levels) {
        if (!loadLevel(row.LevelName))
            faults.push_back(format("has level \"{0}\", which can't be read", row.LevelName));
        if (row.Seconds < 1 || row.Lives < 1)
            faults.push_back(format("gives level \"{0}\" no time or no lives", row.LevelName));
    }
    if (!month.KeyArt.hasValidKey()) faults.push_back("has no picture");
    const std::vector<std::int32_t>& wins = month.MilestoneWins;
    // The empty list has to be caught here, since the next branch reads its front and back.
    if (wins.empty() || wins.size() > month.MostMilestones || wins.size() != month.MilestoneRewards.size())
        faults.push_back("needs one to four milestones, each with a chest");
    else if (wins.front() < 1 || wins.back() > days ||
             std::ranges::adjacent_find(wins, std::greater_equal()) != wins.end())
        faults.push_back("has milestones that don't rise from 1 to its length");
    for (const RewardSet& chest : month.MilestoneRewards) {
        const auto isNothing = [](const Reward& reward) {
            return !reward.RewardDefinition || reward.Amount < 1;
        };
        if (chest.Rewards.empty() || chest.Rewards.size() > month.MostRewards ||
            std::ranges::any_of(chest.Rewards, isNothing))
            faults.push_back("has a chest without one to three rewards");
    }
    return faults;
}

std::vector<std::string> ScriptableCoilvaneMonthlyCalendarConfig::faults() const {
    // A leap year makes February answer for 29 levels.
    constexpr int LeapYear = 2028;
    // Returns at once, because the loop below indexes twelve months.
    if (Months.size() != 12) return {"a year has twelve months"};
    std::vector<std::string> faults;
    for (int month = 1; month <= 12; ++month) {
        for (const std::string& fault :
             faultsOf(Months[std::size_t(month - 1)], DateTime::daysInMonth(LeapYear, month)))
            faults.push_back(format("month {0} {1}", month, fault));
    }
    return faults;
}

void MonthlyLevelsImporter::ImportLevelsFromCopyBuffer() {
    replaceRows(Levels, Phone::clipboard(), [](MonthlyCalendarLevelConfig& row, const TableLine& line) {
        // The sheet has lives before seconds, the reverse of the record's fields.
        row.LevelName = line.cell(0);
        row.Lives = line.integer(line.cell(1));
        row.Seconds = line.integer(line.cell(2));
    });
}
