#include "publisher/analytics_manager.h"

#include "device/device.h"
#include "engine/base/failures.h"
#include "publisher/publisher_ids.h"
#include "publisher/vimbel_log.h"

static bool isFirebaseAvailable = false;

void VimbelFirebaseManager::InitializeFirebase(std::function<void()> onInitialized) {
    Device::ask("analytics.start", "Available", [onInitialized](const std::string& status) {
        isFirebaseAvailable = status == "Available";
        if (onInitialized) onInitialized();
        if (!IsAvailable())
            return VimbelLog::LogError("FIREBASE-ADAPTER",
                                       "Could not resolve Firebase dependencies: " + status);
        // A refusal is known by now.
        VimbelLog::Log("FIREBASE-ADAPTER", "Firebase initialized successfully");
        Failures::heardBy(LogException);
    });
}
bool VimbelFirebaseManager::IsAvailable() { return isFirebaseAvailable; }

void VimbelFirebaseManager::SetAnalyticsCollectionEnabled(bool enabled) {
    if (IsAvailable()) Telemetry::collect(Vendor::Analytics, enabled);
}
void VimbelFirebaseManager::SetCrashlyticsCollectionEnabled(bool enabled) {
    if (IsAvailable()) Telemetry::collect(Vendor::CrashReports, enabled);
}

void VimbelFirebaseManager::GetAnalyticsInstanceId(std::function<void(const std::string&)> hear) {
    if (!IsAvailable()) return hear("");
    Device::ask("analytics.id", identityAt("analytics"), [hear](const std::string& id) {
        if (id != "fail") return hear(id);
        VimbelLog::LogError("FIREBASE-ADAPTER", "Failed to get analytics instance ID: " + id);
        hear("");
    });
}

// Values that aren't there are left out, what is true counts one, and what is no number is a text.
void VimbelFirebaseManager::LogEvent(std::string name, Telemetry::Parameters parameters) {
    if (!IsAvailable()) return;
    std::erase_if(parameters, [](const auto& each) { return each.second.isNull(); });
    for (auto& [key, value] : parameters) {
        if (value.isBool()) value = Json(int(value.asBool()));
        if (!value.isNumber() && !value.isText()) value = Json(value.text());
    }
    Telemetry::send(Vendor::Analytics, std::move(name), std::move(parameters));
}

void VimbelFirebaseManager::SetAnalyticsConsent(bool granted) {
    if (!IsAvailable()) return;
    Telemetry::Parameters purposes;
    for (const char* kind : {"ad_storage", "analytics_storage", "ad_user_data", "ad_personalization"})
        purposes.emplace_back(kind, granted ? "granted" : "denied");
    Telemetry::send(Vendor::Analytics, "consent", std::move(purposes));
}

void VimbelFirebaseManager::SetCrashlyticsUserId(const std::string& userId) {
    if (!userId.empty()) SetCustomKey("user_id", userId);
}
void VimbelFirebaseManager::SetCustomKey(const std::string& key, Json value) {
    if (IsAvailable() && !key.empty())
        Telemetry::always(Vendor::CrashReports, key, value.isNull() ? Json("") : std::move(value));
}
void VimbelFirebaseManager::LogMessage(const std::string& message) {
    constexpr std::size_t LongestLine = 512;
    if (!IsAvailable() || message.empty()) return;
    std::size_t length = std::min(message.size(), LongestLine);
    while (length > 0 && (message[length] & 0xC0) == 0x80) --length;  // no half characters
    Telemetry::send(Vendor::CrashReports, "log", {{"message", message.substr(0, length)}});
}
void VimbelFirebaseManager::LogException(const std::string& message) {
    if (IsAvailable()) Telemetry::send(Vendor::CrashReports, "exception", {{"message", message}});
}
