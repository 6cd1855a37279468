// Measures the start: how long each step took, and when each frame of it was drawn. The record goes to the
// log as one compressed text, to be looked at beside others.
#pragma once

#include <chrono>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "ecs/system.h"

struct ProfilingSnapshotItem : Record {
    std::int64_t Garbage = 0;  // bytes of memory that the step took and kept
    double Started = 0, Duration = 0;
    std::string Name;
    FIELDS(Record, Garbage, Started, Duration, Name)
};

struct ProfilingFrameData : Record {
    std::int32_t Id = 0;
    double Time = 0;
    FIELDS(Record, Id, Time)
};

struct ProfilingSnapshot : Record {
    double Duration = 0;
    std::vector<ProfilingSnapshotItem> Items;
    std::vector<ProfilingFrameData> Frames;
    FIELDS(Record, Duration, Items, Frames)
};

class PerformanceService {
public:
    PerformanceService();

    void StartWatch(SystemClass type);
    double StopWatch(SystemClass type);  // milliseconds
    void SetFrame(std::int64_t frame);
    std::int64_t EndLoading();  // writes the record; milliseconds since the beginning
    const ProfilingSnapshot& snapshot() const { return snapshot_; }

private:
    struct Watch {
        double started;
        std::int64_t memory;
    };
    double milliseconds() const;

    const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
    std::map<std::string, Watch> watches_;
    ProfilingSnapshot snapshot_;
};
