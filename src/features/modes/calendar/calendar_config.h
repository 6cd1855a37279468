// The calendar's twelve months: a level for each day, and chests for so many wins.
#pragma once

#include "engine/scene/addressables.h"
#include "engine/scene/checked_content.h"
#include "features/economy/rewards/reward.h"
#include "framework/config/config_catalog.h"

struct MonthlyCalendarLevelConfig : Record {
    std::string LevelName;
    std::int32_t Seconds = 0, Lives = 0;
    FIELDS(Record, LevelName, Seconds, Lives)
};

struct MonthlyCalendarMonthParams : Record {
    static constexpr std::size_t MostMilestones = 4, MostRewards = 3;  // that the screens have room for

    std::vector<MonthlyCalendarLevelConfig> Levels;
    AssetReference KeyArt;  // a year's pictures are too large to keep loaded
    std::string EventName;  // a text or its key
    Color Tint;             // of the screen below the picture
    std::vector<std::int32_t> MilestoneWins;
    std::vector<RewardSet> MilestoneRewards;
    FIELDS(Record, Levels, KeyArt, EventName, Tint, MilestoneWins, MilestoneRewards)

    // The last milestone is the whole month, however long that is this year.
    std::int32_t winsFor(std::int32_t milestone, std::int32_t days) const;
    std::int32_t milestonesReached(std::int32_t wins, std::int32_t days) const;
    // Which of the four chests is its own: the whole month's is the finest, however many there are.
    std::size_t chestOf(std::int32_t milestone) const;
};

struct ScriptableCoilvaneMonthlyCalendarConfig : Config, CheckedContent {
    bool MonthlyCalendarEnabled = true;
    std::int32_t UnlockLevel = 21;
    std::int32_t SecondsForReviveWithRv = 30;
    std::vector<MonthlyCalendarMonthParams> Months;  // January first
    std::int32_t CoinsRewardForLevel = 40;
    FIELDS(Config, MonthlyCalendarEnabled, UnlockLevel, SecondsForReviveWithRv, Months, CoinsRewardForLevel)

    const char* remote() const override { return "MonthlyCalendarEnabled, UnlockLevel"; }
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableCoilvaneMonthlyCalendarConfig> CoilvaneMonthlyCalendar{};
}

// Reads a month as designers keep it in a spreadsheet: name, lives, seconds. table_text.h tells how.
struct MonthlyLevelsImporter {
    std::vector<MonthlyCalendarLevelConfig> Levels;

    void ImportLevelsFromCopyBuffer();
};
