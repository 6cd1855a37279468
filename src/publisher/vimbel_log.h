// The publisher's log. Every line leaves a trail in the crash reports; the game's own log hears of it only
// when the server has switched "vimbel_logs_enabled" on.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/json.h"

class VimbelLog {
public:
    static void Log(std::string_view filter, std::string_view message);
    // A critical one is a crash report of its own.
    static void LogError(std::string_view filter, std::string_view message, bool isCritical = false);
    static void LogCustomKey(const std::string& key, Json value);
    static void isLoggingEnabled(bool enabled);
};
