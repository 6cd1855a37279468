// Analytics and crash reports. Nothing goes out until their library has been found to work.
#pragma once

#include <functional>
#include <string>

#include "device/telemetry.h"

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
