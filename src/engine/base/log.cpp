/*
 * Passes lines of at least the chosen level to the registered sinks, and turns an exception that
 * is being handled into such a line and a failure report. The sinks and the level stand behind one
 * lock, which is held to copy or change them but not while a sink runs.
 */
#include "engine/base/log.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <exception>
#include <map>
#include <mutex>

#include "engine/base/failures.h"

namespace {

const auto start = std::chrono::steady_clock::now();

struct Sinks {
    std::mutex lock;
    std::map<int, LogSink> all;
    int lastId = 0;
    LogLevel from = LogLevel::Info;

    Sinks() {
        all[0] = [](LogLevel level, std::string_view source, std::string_view text) {
            static constexpr const char* names[] = {"Debug", "Info", "Warn", "Error"};
            const std::chrono::duration<double> since = std::chrono::steady_clock::now() - start;
            // After 75.5 seconds the line begins with [01:15.500].
            std::fprintf(stderr, "[%02d:%06.3f][%s] %.*s: %.*s\n", int(since.count() / 60),
                         std::fmod(since.count(), 60), names[int(level)], int(source.size()), source.data(),
                         int(text.size()), text.data());
        };
    }
};

Sinks& sinks() {
    static Sinks instance;
    return instance;
}

}  // namespace

void log(LogLevel level, std::string_view source, std::string_view text) {
    std::map<int, LogSink> targets;
    {
        const std::scoped_lock guard(sinks().lock);
        if (level < sinks().from) return;
        // A copy, so that a sink may log, or add and remove sinks, without waiting for a lock its
        // own thread holds. One just removed can still get a line that was already under way.
        targets = sinks().all;
    }
    for (const auto& [id, sink] : targets) sink(level, source, text);
}

int addLogSink(LogSink sink) {
    const std::scoped_lock guard(sinks().lock);
    sinks().all[++sinks().lastId] = std::move(sink);
    return sinks().lastId;
}

void removeLogSink(int id) {
    const std::scoped_lock guard(sinks().lock);
    sinks().all.erase(id);
}

void logFrom(LogLevel level) {
    const std::scoped_lock guard(sinks().lock);
    sinks().from = level;
}

void reportException(std::string_view origin) {
    std::string text = "An unknown failure left a callback";
    try {
        // Throws the exception in hand once more, only to learn its type.
        throw;
    } catch (const std::exception& failure) {
        text = failure.what();
    } catch (...) {
    }
    logError(origin, text);
    Failures::report("[" + std::string(origin) + "] " + text);
}
