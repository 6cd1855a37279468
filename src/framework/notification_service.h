// Reminders that the phone shows while the game is away.
//
//     NotificationService::Instance().ScheduleNotification({.Id = 7,
//                                                           .Title = "Your lives are full",
//                                                           .TrackingId = "life_ready",
//                                                           .DeliveryTime = Clock::now() + rest});
//
// While the player is in the game nothing may interrupt him, so reminders wait here. When he leaves, the
// phone gets them all, numbered on the game's icon in the order of their times, and a file remembers them;
// when he comes back, also after a restart, the phone gives them up and what lies ahead waits here again.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/clock.h"
#include "engine/event.h"
#include "engine/task.h"
#include "framework/singleton.h"

struct NotificationData {
    std::optional<std::int32_t> Id = {};  // a new one replaces an older one of the same id
    std::string Title = {}, Body = {};
    std::string TrackingId = {};
    bool ShouldAutoCancel = true;               // goes when the player taps it
    std::optional<DateTime> DeliveryTime = {};  // local; none: at once
};

class NotificationService : public Singleton<NotificationService> {
public:
    void Init();

    void ScheduleNotification(NotificationData notification);
    void CancelNotification(std::int32_t id);
    void CancelAllNotifications();
    void DismissNotification(std::int32_t id);  // one that is on the screen
    void DismissAllNotifications();
    bool IsEventScheduled(std::int32_t id) const;
    // Its time came while the player was in the game, so it is never shown.
    Event<const NotificationData&> LocalNotificationExpired;

    // "ln_life_ready" when the player came to the game through that reminder; none after an ordinary start.
    std::optional<std::string> LastNotificationTrackingId() const;

    bool HasPermissions() const;
    Task<> CheckPermission();  // asks the player once; a new answer is reported

private:
    friend class Singleton<NotificationService>;
    NotificationService();
    void OnFocusChanged(bool isFocused);
    void takeBack();
    void handOver();
    void Update();

    std::vector<NotificationData> pending_;
    bool isInForeground_ = true;
};
