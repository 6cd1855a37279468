/*
 * Samples frame rate, level and memory while the game runs, and hands them over as one record.
 * step gathers frames in a ring and notes their mean about once a second; takeRecord empties the
 * notes. The current level is stored apart from them and loaded again at the next start.
 */
#include "publisher/monitoring_utils.h"

#include <numeric>

#include "engine/platform/phone.h"
#include "framework/config/framework_configs.h"
#include "framework/saving/stored_record.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/vimbel_core.h"

static constexpr const char* LevelKey = "VimbelSDK_CurrentLevel";

MonitoringUtils::MonitoringUtils()
    : currentLevel_(loadRecord<VimbelLevel>(LevelKey).value_or(VimbelLevel())) {}

void MonitoringUtils::SetCurrentLevel(int level, std::string_view originalLevel) {
    currentLevel_.level = level;
    currentLevel_.original_level = originalLevel;
    currentLevel_.level_time = timestamp();
    // Stored before the events are sent, so the new level is already in place by then.
    storeRecord(LevelKey, currentLevel_);
    DravinEventUtils::Instance().SendLevelEvents(level);
}

void MonitoringUtils::beginSession() { noted_.sessionStartBatteryLevel = Phone::batteryLevel(); }

void MonitoringUtils::step(bool watchesMemory) {
    // A frame without duration would divide by zero.
    if (Clock::delta() <= 0) return;
    // While the game loads, frames follow each other at once, and hardly one of them is drawn.
    frameRates_[nextFrame_] = std::min(1 / Clock::delta(), float(Configs::App->TargetFrameRate));
    nextFrame_ = (nextFrame_ + 1) % frameRates_.size();
    if (Clock::time() - lastSample_ < 1) return;
    lastSample_ = Clock::time();
    const double sum = std::accumulate(frameRates_.begin(), frameRates_.end(), 0.0);
    noted_.fpsLogs.push_back(std::nearbyint(sum / double(frameRates_.size())));
    noted_.currentLevelLog.push_back(currentLevel_.level);
    if (!watchesMemory) return;
    noted_.memoryUsage = Phone::usedMemoryMegabytes();
    // Whole numbers: 1500 of 4000 MB gives 37. The 1 guards against a reported memory of 0.
    noted_.memoryUsagePercentage = 100 * noted_.memoryUsage / std::max(1, Phone::memoryMegabytes());
}

MonitoringData MonitoringUtils::takeRecord() {
    noted_.systemMemory = Phone::memoryMegabytes();
    noted_.sessionEndBatteryLevel = Phone::batteryLevel();
    // Leaves an empty record behind, so the next one has no starting battery level until
    // beginSession runs again.
    return std::exchange(noted_, {});
}
