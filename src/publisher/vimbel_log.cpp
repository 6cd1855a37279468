#include "publisher/vimbel_log.h"

#include "device/telemetry.h"

static bool isEnabled = false;

static void write(LogLevel level, std::string_view filter, std::string_view message) {
    if (isEnabled) log(level, filter, message);
    const std::string_view name = level == LogLevel::Error ? "ERROR|" : "INFO|";
    Telemetry::send(Vendor::CrashReports, "log",
                    {{"message", std::string(name) + std::string(filter) + "|" + std::string(message)}});
}

void VimbelLog::Log(std::string_view filter, std::string_view message) {
    write(LogLevel::Info, filter, message);
}

void VimbelLog::LogError(std::string_view filter, std::string_view message, bool isCritical) {
    write(LogLevel::Error, filter, message);
    if (!isCritical) return;
    Telemetry::send(Vendor::CrashReports, "exception",
                    {{"message", "[" + std::string(filter) + "] " + std::string(message)}});
}

void VimbelLog::LogCustomKey(const std::string& key, Json value) {
    Telemetry::always(Vendor::CrashReports, key, std::move(value));
}

void VimbelLog::isLoggingEnabled(bool enabled) { isEnabled = enabled; }
