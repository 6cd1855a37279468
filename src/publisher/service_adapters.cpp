/*
 * Turns calls from the publisher's code into events for its partners, sent through Telemetry, and
 * into questions put through Device::ask, whose answers come by callback. Analytics and the help
 * desk each have a flag that starts false; until InitializeFirebase() hears "Available" or Init()
 * finds both ids, their events are dropped, not kept for later. What is learned about attribution
 * is stored in VimbelCore, where the help desk page finds adjustId. The core may not exist yet, so
 * it is checked or waited for before use.
 */
#include "publisher/service_adapters.h"

#include "device/device.h"
#include "device/notification_center.h"
#include "engine/base/codec.h"
#include "engine/platform/phone.h"
#include "framework/config/remote_config.h"
#include "publisher/ltv_manager.h"
#include "publisher/monitoring_utils.h"
#include "publisher/publisher_ids.h"
#include "publisher/quorret_publishing.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

// Each service makes its own name for the phone, which stays.
static std::string identityAt(const std::string& service) {
    // The same service and phone give the same 32 hex digits in each run, half of the 64 that
    // SHA-256 yields. Another service name gives different ones, so the ids don't match between
    // services.
    return toHex(sha256(service + Phone::deviceId())).substr(0, 32);
}

// --- attribution ---

static void tellAttribution(std::string name, Telemetry::Parameters parameters) {
    Telemetry::send(Vendor::Attribution, std::move(name), std::move(parameters));
}

static void OnAttrChange(const std::string& attribution) {
    VimbelCore* core = VimbelCore::Instance();
    if (!core) return;
    std::vector<std::string> parts = splitAt(';', attribution);
    // Brings the list to five parts, so that the indices below exist: "Organic" alone gives that
    // network name and four empty texts, and a sixth part is cut off.
    parts.resize(5);
    core->networkName = parts[0];
    core->campaignName = parts[1];
    core->adGroupName = parts[2];
    core->creativeName = parts[3];
    // An empty or unreadable cost keeps the value that the core already has.
    core->uaCost = parseNumber(parts[4]).value_or(core->uaCost);
    VimbelLog::Log("Adjust attr", core->adjustId + " " + core->networkName);
}

void VimbelAdjustManager::InitAdjust() {
    const VimbelThirdPartyIds& ids = publisherIds();
    if (ids.AdjustAppKey.empty())
        return VimbelLog::LogError("VimbelAdjustManager",
                                   "AdjustAppKey is not filled, check Vimbel Dashboard");
    // Handed over reversed: with the switch on, store_attribution is false, and without a setting
    // it is true.
    const bool hasOwnValues = RemoteConfig::GetInstance().GetBool("conversion_value_service_enabled", false);
    tellAttribution("start", {{"key", ids.AdjustAppKey},
                              {"environment", "production"},
                              {"social_app", ids.FacebookAppId},
                              {"store_attribution", !hasOwnValues}});
    // The answer may come later, so the core is looked up when it does. The custom key is logged
    // even if there is no core.
    GetAdid([](const std::string& id) {
        if (VimbelCore* core = VimbelCore::Instance()) core->adjustId = id;
        VimbelLog::LogCustomKey("adjust_id", id);
    });
    Device::ask("attribution.network", "Organic", OnAttrChange);
    Device::ask("attribution.link", "", [](const std::string& url) {
        if (VimbelCore::Instance() && !url.empty()) VimbelCore::Instance()->OnDeepLink(url);
    });
    QuorretPublishing::LogAdjustInitializedEvent();
}

void VimbelAdjustManager::TrackAdjustEvent(const std::string& token) {
    if (!token.empty()) tellAttribution("event", {{"token", token}});
}

void VimbelAdjustManager::TrackPurchaseRevenue(const std::string& token, double revenue,
                                               std::string_view currency) {
    if (!token.empty())
        tellAttribution("event", {{"token", token}, {"revenue", revenue}, {"currency", currency}});
}

void VimbelAdjustManager::TrackAdRevenue(std::string_view source, double revenue, std::string_view currency,
                                         std::string_view network, std::string_view unit,
                                         std::string_view placement, std::string_view format,
                                         std::string_view adUnitId, const Pairs& extra) {
    // These six are sent even when empty; only the format and the ad unit below are left out then.
    Telemetry::Parameters parameters{{"source", source},   {"revenue", revenue}, {"currency", currency},
                                     {"network", network}, {"unit", unit},       {"placement", placement}};
    if (!format.empty()) parameters.emplace_back("ad_format", format);
    if (!adUnitId.empty()) parameters.emplace_back("ad_unit_id", adUnitId);
    // Appended without a look at the names above, so a key that equals one of them becomes a
    // second entry.
    for (const auto& [key, value] : extra) parameters.emplace_back(key, value);
    tellAttribution("ad_revenue", std::move(parameters));
}

void VimbelAdjustManager::SetTrackThirdPartySharing(bool isEea, bool adPersonalization, bool adUserData) {
    // These flags go out as the texts "1" and "0", while the CCPA call below uses the same event
    // name with a JSON boolean.
    const auto digit = [](bool value) { return Json(value ? "1" : "0"); };
    tellAttribution("third_party_sharing", {{"partner", "google_dma"},
                                            {"eea", digit(isEea)},
                                            {"ad_personalization", digit(adPersonalization)},
                                            {"ad_user_data", digit(adUserData)}});
}

void VimbelAdjustManager::SetTrackThirdPartySharingForCcpa(bool enabled) {
    tellAttribution("third_party_sharing", {{"enabled", enabled}});
}

void VimbelAdjustManager::GetAdid(std::function<void(const std::string&)> hear) {
    Device::ask("attribution.id", identityAt("attribution"), std::move(hear));
}

void VimbelAdjustManager::AddSessionCallbackParameter(const std::string& key, std::string_view value) {
    Telemetry::always(Vendor::Attribution, key, Json(value));
}

// --- the social network ---

void VimbelFacebookManager::ActivateFacebook() {
    if (publisherIds().FacebookAppId.empty()) return;
    Telemetry::send(Vendor::Social, "activate",
                    {{"app", publisherIds().FacebookAppId}, {"tracks_players", false}});
}
void VimbelFacebookManager::AllowDataTracking() {
    if (publisherIds().FacebookAppId.empty()) return;
    Telemetry::send(Vendor::Social, "allow_tracking", {{"tracks_players", true}});
}
void VimbelFacebookManager::LogAppEvent(std::string name, std::optional<float> valueToSum,
                                        Telemetry::Parameters parameters) {
    // Only a missing sum is left out; a sum of 0 is sent.
    if (valueToSum) parameters.emplace_back("valueToSum", *valueToSum);
    Telemetry::send(Vendor::Social, std::move(name), std::move(parameters));
}

// --- analytics and crash reports ---

static bool isFirebaseAvailable = false;

void VimbelFirebaseManager::InitializeFirebase(std::function<void()> onInitialized) {
    Device::ask("analytics.start", "Available", [onInitialized](const std::string& status) {
        // Set before onInitialized runs, so that the caller can send its first events from there.
        // Any status but the exact word "Available" leaves the adapter off.
        isFirebaseAvailable = status == "Available";
        if (IsAvailable())
            VimbelLog::Log("FIREBASE-ADAPTER", "Firebase initialized successfully");
        else
            VimbelLog::LogError("FIREBASE-ADAPTER", "Could not resolve Firebase dependencies: " + status);
        if (onInitialized) onInitialized();
    });
}
bool VimbelFirebaseManager::IsAvailable() { return isFirebaseAvailable; }

void VimbelFirebaseManager::SetAnalyticsCollectionEnabled(bool enabled) {
    if (IsAvailable()) Telemetry::collect(Vendor::Analytics, enabled);
}
void VimbelFirebaseManager::SetCrashlyticsCollectionEnabled(bool enabled) {
    if (IsAvailable()) Telemetry::collect(Vendor::CrashReports, enabled);
}

// The listener gets an empty text both when the library isn't available, and then at once, and
// when the answer is "fail", so a caller has one case to check.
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
    // Must come before the loop, which would turn a null into a text. With a = true, b = null and
    // c = [1], a becomes 1, b is gone and c is sent as text.
    std::erase_if(parameters, [](const auto& each) { return each.second.isNull(); });
    for (auto& [key, value] : parameters) {
        // Has to precede the next test, which would make a text of a boolean; as a number it
        // passes untouched.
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
    // An empty id is skipped, so it can't replace one that was set earlier.
    if (!userId.empty()) SetCustomKey("user_id", userId);
}
void VimbelFirebaseManager::SetCustomKey(const std::string& key, Json value) {
    // Unlike in LogEvent(), a null isn't left out: the key is still written, with an empty text.
    if (IsAvailable() && !key.empty())
        Telemetry::always(Vendor::CrashReports, key, value.isNull() ? Json("") : std::move(value));
}
void VimbelFirebaseManager::LogMessage(const std::string& message) {
    constexpr std::size_t LongestLine = 512;
    if (!IsAvailable() || message.empty()) return;
    // The limit counts bytes, and a cut may fall inside a UTF-8 character. If one fills bytes 510
    // to 512, byte 512 is a continuation, so the length steps back from 512 to 510, where the
    // character begins, and leaves it out whole. For a shorter message the loop reads the
    // terminating zero at message[size()], which std::string allows, and stops at once.
    std::size_t length = std::min(message.size(), LongestLine);
    while (length > 0 && (message[length] & 0xC0) == 0x80) --length;  // no half characters
    Telemetry::send(Vendor::CrashReports, "log", {{"message", message.substr(0, length)}});
}
void VimbelFirebaseManager::LogException(const std::string& message) {
    if (IsAvailable()) Telemetry::send(Vendor::CrashReports, "exception", {{"message", message}});
}

// --- the help desk ---

static bool isHelpDeskOpen = false;

void VimbelHelpShift::Init() {
    const VimbelThirdPartyIds& ids = publisherIds();
    if (ids.HelpShiftDomainAndroid.empty()) return VimbelLog::LogError("Helpshift", "Domain name is empty!");
    if (ids.HelpShiftAppIdAndroid.empty()) return VimbelLog::LogError("Helpshift", "AppID is empty!");
    Telemetry::send(Vendor::HelpDesk, "install",
                    {{"app", ids.HelpShiftAppIdAndroid}, {"domain", ids.HelpShiftDomainAndroid}});
    // Set last, so that no page can open before both ids were found and the install message has
    // gone.
    isHelpDeskOpen = true;
}
bool VimbelHelpShift::IsActive() { return isHelpDeskOpen; }

// The people there see at once which player asks, and on what phone.
static void openHelpDesk(const char* page, const char* event) {
    const VimbelCore* core = VimbelCore::Instance();
    // Checked before anything is sent, so a tap without a help desk doesn't count as an event
    // either.
    if (!isHelpDeskOpen || !core) return;
    const int level = MonitoringUtils::Instance().GetCurrentLevel().level;
    Vimbel::Event(event, level);
    Telemetry::send(Vendor::HelpDesk, page,
                    {{"platform", "android"},
                     {"device", Phone::model()},
                     {"user_id", core->userId},
                     {"userJourneyId", core->userId + "|" + core->adjustId},
                     {"app_version", Phone::version()},
                     {"level", level},
                     {"user_tag", RemoteConfig::GetInstance().GetTag()},
                     {"game_id", publisherIds().GameId},
                     {"idfv", Phone::deviceId()},
                     {"ltv", LtvManager::LifeTimeRevenue()},
                     {"buyer", LtvManager::IsBuyer()},
                     {"iap_ltv", LtvManager::IapLifetimeRevenue()}});
    // The only choice is to close the page, so the answer needs no handling.
    Device::ask({.question = "help.page",
                 .title = "Help",
                 .text = publisherIds().HelpShiftDomainAndroid,
                 .choices = {"close"}},
                [](const std::string&) {});
}
void VimbelHelpShift::ShowConversation() { openHelpDesk("conversation", "helpshift_show_conversation"); }
void VimbelHelpShift::ShowFAQs() { openHelpDesk("faq", "helpshift_show_FAQ"); }

// --- messages from afar ---

struct DeviceTokenRequest : BaseData {
    std::string device_token;
    FIELDS(BaseData, device_token)
};

// Takes the token by value because the coroutine may go on after the callback has returned; a
// reference could dangle after the first co_await.
static Task<> registerPhone(std::string token) {
    if (token.empty() || token == "ERROR")
        co_return VimbelLog::Log("SetDeviceToken", "Device token registration failed");
    // The token may come before the core exists or before its SDK is ready, so both are tested.
    // The lines below rely on this and use Instance() without a check.
    co_await Wait::until([] { return VimbelCore::Instance() && VimbelCore::Instance()->sdkIsReady(); });
    DeviceTokenRequest request;
    VimbelCore::Instance()->fill(request);
    request.device_token = token;
    const ServerReply reply =
        co_await signedCall(urlAt(publisherIds().NotificationHost, "/api/v1/register"), request);
    // A failed registration is only logged here; nothing in this coroutine tries again.
    VimbelLog::Log("SendDeviceToken", reply.isSuccess() ? std::to_string(reply.status) : reply.error);
    if (reply.isSuccess())
        Vimbel::Event("vimbel_send_device_token", -1, Params::New().Set("device_token", token));
}

// The phone asks a player once, and the game knows the right moment for that.
static Task<> hearPermission() {
    // While the player hasn't been asked, this goes on waiting and no event is sent.
    co_await Wait::until(NotificationCenter::wasAsked);
    Vimbel::Event("push_notification_permission", -1,
                  Params::New().Set("status", NotificationCenter::isAllowed() ? "granted" : "denied"));
}

void VimbelPushManager::AskPushPermission() {
    const VimbelCore* core = VimbelCore::Instance();
    // Needs a host to register with, a core, and a player older than push_delay_hour, which is 24
    // unless the remote config says otherwise. With that default a player of 10 hours is passed
    // over, and only a later call can register the phone.
    if (publisherIds().NotificationHost.empty() || !core ||
        !core->isOlderThan(RemoteConfig::GetInstance().GetInt("push_delay_hour", 24)))
        return;
    // Not awaited, so the token is asked for without waiting for the player's decision. Each call
    // starts a wait of its own, which ends in an event of its own.
    hearPermission();
    Device::ask("push.token", identityAt("push"), registerPhone);
}

void VimbelPushManager::SendPushNotificationOpenEvent(std::string_view combinedIds) {
    const std::vector<std::string> ids = splitAt(';', combinedIds);
    // "7;8;9;100" gives notification 7, message 8, job 9 and time 100, while "7;8;9" is refused.
    // Parts after the fourth are ignored.
    if (ids.size() < 4) return VimbelLog::Log("SendPushNotificationOpenEvent", "Invalid combinedIds format");
    Vimbel::Event("vimbel_push_notification_open", -1,
                  Params::New()
                      .Set("notification_id", ids[0])
                      .Set("message_id", ids[1])
                      .Set("job_id", ids[2])
                      .Set("scheduled_at", ids[3]));
}
