// How the game ran during a session: a frame rate and a level for each second, memory and battery. And the
// level that is being played, which outlasts the run.
#pragma once

#include <array>
#include <vector>

#include "framework/helpers/singleton.h"
#include "publisher/records.h"

struct VimbelLevel : Record {
    std::int32_t level = 0;
    std::string original_level;   // as the game calls it
    std::int64_t level_time = 0;  // when it began, in milliseconds since 1970
    FIELDS(Record, level, original_level, level_time)
};

struct MonitoringData : BaseData {
    std::vector<double> fpsLogs;
    std::vector<std::int32_t> currentLevelLog;
    std::int32_t systemMemory = 0, memoryUsage = 0, memoryUsagePercentage = 0;
    float sessionStartBatteryLevel = 0, sessionEndBatteryLevel = 0;
    FIELDS(BaseData, fpsLogs, currentLevelLog, systemMemory, memoryUsage, memoryUsagePercentage,
           sessionStartBatteryLevel, sessionEndBatteryLevel)
};

class MonitoringUtils : public Singleton<MonitoringUtils> {
public:
    const VimbelLevel& GetCurrentLevel() const { return currentLevel_; }
    void SetCurrentLevel(int level, std::string_view originalLevel);

    void beginSession();
    void step(bool watchesMemory);
    // All that was noted since the last record.
    MonitoringData takeRecord();

private:
    friend class Singleton<MonitoringUtils>;
    MonitoringUtils();

    VimbelLevel currentLevel_;
    MonitoringData noted_;
    std::array<float, 60> frameRates_{};  // of the latest frames, in a ring
    std::size_t nextFrame_ = 0;
    double lastSample_ = 0;
};
