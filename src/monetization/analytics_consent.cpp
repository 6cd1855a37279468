/*
 * Hands the player's consent to crash reports, analytics and tracking, and labels what they
 * collect. applyAnalyticsConsent() sets the switches and works without VimbelCore, except for the
 * user id. introduceToAnalytics() does nothing without it, and needs the analytics consent only
 * for its last step, the event with the Firebase id.
 */
#include "monetization/analytics_consent.h"

#include "device/device.h"
#include "framework/config/remote_config.h"
#include "monetization/tracking_services.h"
#include "publisher/analytics_manager.h"
#include "publisher/consent.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static const VimbelUsercentricsManager& choices() { return VimbelUsercentricsManager::Instance(); }

bool VimbelConsentService::analyticsOptIn() { return choices().AnalyticsConsent.value_or(true); }
bool VimbelConsentService::crashlyticsOptIn() { return choices().CrashlyticsConsent.value_or(true); }
bool VimbelConsentService::AdjustOptIn() { return choices().AdjustConsent.value_or(true); }

// Collection is switched at the services themselves, so a refusal holds without the publisher's library, too.
void applyAnalyticsConsent() {
    const VimbelCore* core = VimbelCore::Instance();
    Telemetry::collect(Vendor::CrashReports, VimbelConsentService::crashlyticsOptIn());
    // Only the user id needs the core, and it is handed over only with consent to crash reports.
    if (core && VimbelConsentService::crashlyticsOptIn())
        VimbelFirebaseManager::SetCrashlyticsUserId(core->userId);

    // A player who has forbidden to sell his data is asked only once, and his word holds for every later
    // start.
    VimbelFirebaseManager::SetAnalyticsConsent(VimbelConsentService::analyticsOptIn() &&
                                               VimbelComplianceManager::maySellData());
    // A ban on selling data narrows only the consent above. Collection and the GDPR answer follow
    // the analytics choice alone.
    Telemetry::collect(Vendor::Analytics, VimbelConsentService::analyticsOptIn());
    TrackingServices::Instance().Consent->SetGdprConsent(VimbelConsentService::analyticsOptIn());
}

static void noteNetworkVersions() {
    const Json versions = Device::content("MaxNetworkVersions.json");
    if (versions["networks"].size() == 0)
        return VimbelLog::Log("MaxVersionReporter", "Failed to parse MAX network versions data");
    // A network called "Abc" is logged under "max_network_abc_android_adapter".
    for (const auto& [name, network] : versions["networks"].members())
        VimbelLog::LogCustomKey("max_network_" + lowerCase(name) + "_android_adapter", network["android"]);
}

void introduceToAnalytics() {
    if (!VimbelCore::Instance()) return;
    noteNetworkVersions();
    if (const std::string& tag = RemoteConfig::GetInstance().GetTag(); !tag.empty())
        VimbelLog::LogCustomKey("user_tag", tag);
    // The keys above are written whatever the analytics choice; the id below is not requested
    // after a refusal.
    if (!VimbelConsentService::analyticsOptIn()) return;
    VimbelFirebaseManager::GetAnalyticsInstanceId([](const std::string& id) {
        if (!id.empty()) Vimbel::Event("vimbel_firebase_user_id", -1, Params::New().Set("firebaseId", id));
    });
}
