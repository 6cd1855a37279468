// What the game's reminders say, and when those come that invite a player back.
#pragma once

#include "engine/base/clock.h"
#include "framework/config/config_catalog.h"

// The phone knows a reminder by its number, reports by its name.
enum class NotificationIds : std::int32_t {
    TestNotification = 0,
    Continue = 900,
    ComeBack,
    EarlyChurn,
    Churn,
    LateChurn,
    AdventureExpire = 1000
};
inline const char* enumNames(NotificationIds) {
    return "TestNotification, Continue = 900, ComeBack, EarlyChurn, Churn, LateChurn, AdventureExpire = 1000";
}

struct NotificationConfig : Record {
    NotificationIds NotificationId = NotificationIds::TestNotification;
    std::string LocaliseTitle, LocaliseSubtitle;  // keys of texts
    bool ShouldAutoCancel = true;
    FIELDS(Record, NotificationId, LocaliseTitle, LocaliseSubtitle, ShouldAutoCancel)

    void ScheduleNotification(DateTime deliveryTime) const;  // local
    void CancelNotification() const;
};

struct ChurnNotificationConfig : NotificationConfig {
    std::int32_t DaysUntilNotification = 1;          // from the day on which the player left
    std::int32_t Hour = 19, Minute = 0, Second = 0;  // by the player's clock
    FIELDS(NotificationConfig, DaysUntilNotification, Hour, Minute, Second)

    DateTime deliveryAfter(DateTime left) const;
};

struct ScriptableNotificationsConfig : Config {
    bool AllowLocalNotifications = true, AllowLocalChurnNotifications = true;
    std::vector<ChurnNotificationConfig> ChurnNotifications;

    bool AllowAdventureNotifications = true;
    NotificationConfig ExpireAdventureNotification;

    bool DebugTestNotification = false;  // in builds for developers
    NotificationConfig TestNotificationConfig;

    FIELDS(Config, AllowLocalNotifications, AllowLocalChurnNotifications, ChurnNotifications,
           AllowAdventureNotifications, ExpireAdventureNotification, DebugTestNotification,
           TestNotificationConfig)
    const char* remote() const override {
        return "AllowAdventureNotifications, AllowLocalNotifications, AllowLocalChurnNotifications";
    }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableNotificationsConfig> Notifications{};
}
