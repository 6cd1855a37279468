// Notifications that the phone shows when their time has come, also while the game isn't running.
//
// Script: "notifications.permission": allow, deny.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"

struct PhoneNotification : Record {
    static constexpr int NoId = -1;  // the phone gives it one
    int id = NoId;
    std::string title, body, data, channel, smallIcon, largeIcon;
    std::optional<int> badge;
    bool goesWhenTapped = true;
    DateTime time;  // local
    FIELDS(Record, id, title, body, data, channel, smallIcon, largeIcon, badge, goesWhenTapped, time)
};

struct NotificationChannel {
    std::string id, name, description;
    int importance = 3, visibility = 1;
    bool bypassesSilence = false, showsBadge = true, hasLights = false, vibrates = true;
    std::vector<std::int64_t> vibrationPattern = {};
};

class NotificationCenter {
public:
    static void addChannel(NotificationChannel channel);
    static const std::vector<NotificationChannel>& channels();

    // Asks once; from then on the answer stands.
    static void askPermission(std::function<void(bool allowed)> hear);
    static bool wasAsked();
    static bool isAllowed();

    static int schedule(PhoneNotification notification);  // replaces a waiting one of the same id
    static void cancel(int id);
    static void cancelAll();
    static void dismiss(int id);  // one that is shown already
    static void dismissAll();
    static const std::vector<PhoneNotification>& waiting();
    static const std::vector<PhoneNotification>& shown();

    // Its time came while the game was running.
    static Event<const PhoneNotification&>& received();
    // The one through which the player came to the game; none after an ordinary start.
    static const PhoneNotification* openedWith();
    // The player taps a shown one. It opens the game at the next start, or right now when the game runs.
    static void tap(int id);

    static void start();
    static void step();
};
