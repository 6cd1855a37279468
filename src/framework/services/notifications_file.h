// "notifications.bin": the reminders that are waiting.
//
// Little-endian: the version 1 as one byte, the number of reminders as 4, then each of them:
//
//     1 and the id as 4 bytes, or 0
//     title, body, subtitle, group, and from version 1 on the data, as texts
//     1 and the badge as 4 bytes, or 0
//     the time as 8 bytes: ticks of local time
//
// A text is its length, seven bits a byte with the lowest first and the highest bit set on all but the last,
// and its bytes.
#pragma once

#include <string_view>
#include <vector>

struct NotificationData;

class NotificationsFile {
public:
    static constexpr std::string_view TrackingMark = "ln_";  // the data is this and the tracking id

    // Nothing, with a line in the log, when the file is damaged.
    static std::vector<NotificationData> read();
    static void write(const std::vector<NotificationData>& notifications);
};
