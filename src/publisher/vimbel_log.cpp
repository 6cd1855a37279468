/*
 * Sends what is logged to the crash reporter, and to the game's own log as well while the switch
 * in this file is on. Log and LogError share one helper, so both trails carry the same filter and
 * message.
 */
#include "publisher/vimbel_log.h"

#include "publisher/analytics_manager.h"

// Off until isLoggingEnabled(true), so earlier lines reach the crash trail alone.
static bool isEnabled = false;

static void write(LogLevel level, std::string_view filter, std::string_view message) {
    if (isEnabled) log(level, filter, message);
    VimbelFirebaseManager::LogMessage(
        format("{0}|{1}|{2}", level == LogLevel::Error ? "ERROR" : "INFO", filter, message));
}

void VimbelLog::Log(std::string_view filter, std::string_view message) {
    write(LogLevel::Info, filter, message);
}

void VimbelLog::LogError(std::string_view filter, std::string_view message, bool isCritical) {
    write(LogLevel::Error, filter, message);
    if (isCritical) VimbelFirebaseManager::LogException(format("[{0}] {1}", filter, message));
}

void VimbelLog::LogCustomKey(const std::string& key, Json value) {
    VimbelFirebaseManager::SetCustomKey(key, std::move(value));
}

void VimbelLog::isLoggingEnabled(bool enabled) {
    // The exchange stores the new value and gives back the old one. A repeated value ends here,
    // and past this line !enabled is the old value.
    if (std::exchange(isEnabled, enabled) == enabled) return;
    const auto name = [](bool isDebug) { return isDebug ? "Debug" : "Prod"; };
    VimbelFirebaseManager::LogMessage(
        format("CONFIG|VimbelLog|Log level updated from {0} to: {1}", name(!enabled), name(enabled)));
    if (enabled) logInfo("VimbelLog", "Logging level changed to: Debug");
}
