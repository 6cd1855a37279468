// The settings of the daily race.
#pragma once

#include "engine/core/curve.h"
#include "framework/config/config_catalog.h"
#include "framework/config/guarded_config.h"

struct ScriptableDailyRaceConfig final : Config, GuardedConfig {
    static constexpr std::int32_t Racers = 5, PaidPlaces = 3;

    bool RaceInSaga = true;  // the bar stands on the map, or else everywhere but there
    bool EnableDailyRace = true;
    bool EnableDailyRaceEntryRv = false;  // a video is the entry fee
    std::int32_t DailyRaceUnlockLevel = 34, DailyRaceDurationMinutes = 360, DailyRaceGoalLevels = 10;
    std::int32_t DailyRaceIntervalLevel = 5;  // won levels between two races
    bool DailyRaceOnceDaily = true;
    std::string DailyRaceRewards = "250, 150, 75";  // by place
    std::string DailyRaceNpcSpeed = "1, 1, 1, 1";   // by rival
    // From the race's time, 0 to 1, to the part of the way to the last level before the goal.
    std::vector<Curve> DailyRaceNpcProgress = {Curve::linear()};
    float RaceBottomOffset = 0;  // how far the bar is raised on the map, as a part of the screen's height
    FIELDS(Config, RaceInSaga, EnableDailyRace, EnableDailyRaceEntryRv, DailyRaceUnlockLevel,
           DailyRaceDurationMinutes, DailyRaceGoalLevels, DailyRaceIntervalLevel, DailyRaceOnceDaily,
           DailyRaceRewards, DailyRaceNpcSpeed, DailyRaceNpcProgress, RaceBottomOffset)
    const char* remote() const override {
        return "RaceInSaga, EnableDailyRace, EnableDailyRaceEntryRv, DailyRaceUnlockLevel, "
               "DailyRaceDurationMinutes, DailyRaceGoalLevels, DailyRaceIntervalLevel, DailyRaceOnceDaily, "
               "DailyRaceRewards, DailyRaceNpcSpeed";
    }

    // Places count from 0.
    std::optional<std::int32_t> rewardOf(std::int32_t place) const;  // none when its entry is no amount
    std::string rewardText(std::int32_t place) const;                // "+250"
    // Rivals count from 1.
    std::int32_t levelOf(std::int32_t rival, std::int32_t curve, float raceTime) const;
    std::vector<std::string> faults() const override;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableDailyRaceConfig> DailyRace{};
}
