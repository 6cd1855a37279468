// Lines for people who look after the game, and the boundary at which a failing callback ends.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

enum class LogLevel { Debug, Info, Warning, Error };

void log(LogLevel level, std::string_view source, std::string_view text);
inline void logDebug(std::string_view source, std::string_view text) { log(LogLevel::Debug, source, text); }
inline void logInfo(std::string_view source, std::string_view text) { log(LogLevel::Info, source, text); }
inline void logWarning(std::string_view source, std::string_view text) {
    log(LogLevel::Warning, source, text);
}
inline void logError(std::string_view source, std::string_view text) { log(LogLevel::Error, source, text); }

// Every line goes to all sinks, in the order in which they came; the first one writes to standard error. A
// sink may be called from any thread.
using LogSink = std::function<void(LogLevel, std::string_view source, std::string_view text)>;
int addLogSink(LogSink sink);
void removeLogSink(int id);
// Lines below this level go nowhere.
void logFrom(LogLevel level);

// Runs a callback; an exception that leaves it is logged with its origin and ends that callback alone.
void reportException(std::string_view origin);  // inside a catch block only
template <class F>
bool guarded(std::string_view origin, F&& callback) {
    try {
        std::forward<F>(callback)();
        return true;
    } catch (...) {
        reportException(origin);
        return false;
    }
}
