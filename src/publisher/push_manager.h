// Messages from afar, which the publisher sends to the phone.
#pragma once

#include <string_view>

struct VimbelPushManager {
    // Scripts: "push.token": the token, or ERROR. "push.intent": the ids of the message that was tapped.
    // Asks for the permission once the player has known the game for a while, and registers the phone.
    static void AskPushPermission();
    // "notification;message;job;time", as the message brought it.
    static void SendPushNotificationOpenEvent(std::string_view combinedIds);
};
