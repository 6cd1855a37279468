// The publisher's partners: attribution, the social network, crash reports and analytics, the help desk, and
// messages from afar. Each gets exactly what is written here.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "device/telemetry.h"

// Tells by which advertisement players came, and what they are worth.
struct VimbelAdjustManager {
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    static constexpr std::string_view IronSourceAdRevenueSource = "ironsource_sdk",
                                      AppLovinMAXRevenueSource = "applovin_max_sdk";

    // Nothing without a key. Scripts: "attribution.network": "network;campaign;group;creative;cost".
    // "attribution.link": the address that the player followed to the store.
    static void InitAdjust();
    static void TrackAdjustEvent(const std::string& token);  // an empty one is no event
    static void TrackPurchaseRevenue(const std::string& token, double revenue, std::string_view currency);
    static void TrackAdRevenue(std::string_view source, double revenue, std::string_view currency,
                               std::string_view network, std::string_view unit, std::string_view placement,
                               std::string_view format, std::string_view adUnitId, const Pairs& extra = {});
    // What partners may know of a European player, and whether they may know of anyone at all.
    static void SetTrackThirdPartySharing(bool isEea, bool adPersonalization = true, bool adUserData = true);
    static void SetTrackThirdPartySharingForCcpa(bool enabled);
    static void GetAdid(std::function<void(const std::string& id)> hear);
    static void AddSessionCallbackParameter(const std::string& key, std::string_view value);
};

struct VimbelFacebookManager {
    static void ActivateFacebook();   // knows nothing of the player yet
    static void AllowDataTracking();  // after the player has agreed
    static void LogAppEvent(std::string name, std::optional<float> valueToSum = {},
                            Telemetry::Parameters parameters = {});
};

// Does nothing until its library has been found to work.
struct VimbelFirebaseManager {
    // Script: "analytics.start": Available, or the name of what is wrong. The caller is told in both cases.
    static void InitializeFirebase(std::function<void()> onInitialized = {});
    static bool IsAvailable();

    static void SetAnalyticsCollectionEnabled(bool enabled);
    static void SetCrashlyticsCollectionEnabled(bool enabled);
    static void GetAnalyticsInstanceId(std::function<void(const std::string& id)> hear);
    static void LogEvent(std::string name, Telemetry::Parameters parameters = {});
    static void SetAnalyticsConsent(bool granted);  // storage, advertisements and their tailoring together
    static void SetCrashlyticsUserId(const std::string& userId);
    static void SetCustomKey(const std::string& key, Json value);
    static void LogMessage(const std::string& message);
    static void LogException(const std::string& message);
};

struct VimbelHelpShift {
    static void Init();  // nothing without its ids
    static bool IsActive();
    static void ShowConversation();
    static void ShowFAQs();
};

struct VimbelPushManager {
    // Scripts: "push.token": the token, or ERROR. "push.intent": the ids of the message that was tapped.
    // Asks for the permission once the player has known the game for a while, and registers the phone.
    static void AskPushPermission();
    // "notification;message;job;time", as the message brought it.
    static void SendPushNotificationOpenEvent(std::string_view combinedIds);
};
