/*
 * Times the steps and frames of the start against one steady clock that begins with the object.
 * StartWatch notes time and memory, StopWatch turns the difference into a snapshot item, and
 * EndLoading logs the snapshot as compressed JSON in Base64.
 */
#include "framework/reports/performance_service.h"

#include <malloc.h>

#include "engine/base/codec.h"
#include "engine/base/json.h"
#include "engine/base/log.h"

static constexpr const char* Source = "PerformanceService";

static std::int64_t memoryInUse() { return std::int64_t(mallinfo2().uordblks); }

PerformanceService::PerformanceService() { logInfo(Source, "Performance Service Start"); }

double PerformanceService::milliseconds() const {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start_).count();
}

void PerformanceService::StartWatch(SystemClass type) {
    // Watches aren't removed when stopped, so each name can be measured once per service.
    if (!watches_.emplace(type.name(), Watch{milliseconds(), memoryInUse()}).second)
        throw std::logic_error(type.name() + " is measured already");
}

double PerformanceService::StopWatch(SystemClass type) {
    const Watch& watch = watches_.at(type.name());
    ProfilingSnapshotItem item;
    // Negative when more memory was freed than taken meanwhile.
    item.Garbage = memoryInUse() - watch.memory;
    item.Started = std::floor(watch.started);
    item.Duration = milliseconds() - watch.started;
    // Keeps what follows the last colon; without one, npos + 1 is 0 and the whole name stays.
    item.Name = type.name().substr(type.name().rfind(':') + 1);
    snapshot_.Items.push_back(item);
    return item.Duration;
}

void PerformanceService::SetFrame(std::int64_t frame) {
    ProfilingFrameData data;
    data.Id = std::int32_t(frame);
    data.Time = std::floor(milliseconds());
    snapshot_.Frames.push_back(data);
}

// Whole, and again in pieces for consoles that cut long lines short.
static void logRecord(const std::string& packed) {
    constexpr std::size_t LongestLine = 1000;
    logInfo(Source, "Performance Service End:");
    logInfo(Source, packed);
    // A text of 2500 characters gives pieces of 1000, 1000 and 500.
    for (std::size_t at = 0; at < packed.size(); at += LongestLine)
        logInfo(Source, packed.substr(at, LongestLine));
}

std::int64_t PerformanceService::EndLoading() {
    const auto total = std::int64_t(milliseconds());
    snapshot_.Duration = double(total);
    logRecord(toBase64(gzip(write(snapshot_).text())));
    return total;
}
