// Reminders that the phone shows while the game is away.
//
//     NotificationService::Instance().ScheduleNotification({.Id = 7,
//                                                           .Title = "Your lives are full",
//                                                           .TrackingId = "life_ready",
//                                                           .DeliveryTime = Clock::now() + rest});
//
// While the player is in the game nothing may interrupt him, so reminders wait here. When he leaves, the
// phone gets them all, numbered on the game's icon in the order of their times. When he comes back the phone
// gives them up, and what lies ahead waits here again; a file carries it over a restart.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "framework/helpers/singleton.h"

struct PhoneNotification;

struct NotificationData {
    std::optional<std::int32_t> Id = {};  // a new one replaces an older one of the same id
    std::string Title = {}, Body = {};
    std::string TrackingId = {};
    std::optional<std::int32_t> BadgeNumber = {};  // on the game's icon
    bool ShouldAutoCancel = true;                  // goes when the player taps it
    std::optional<DateTime> DeliveryTime = {};     // local; none: at once
};

// Where reminders wait. The values are flags.
enum class OperatingMode : std::int32_t {
    NoQueue = 0,                  // with the phone, from the first
    Queue = 1,                    // here, until the player leaves
    ClearOnForegrounding = 2,     // the phone gives them up when he comes back,
    RescheduleAfterClearing = 4,  // and what lies ahead is scheduled again
    QueueAndClear = 3,
    QueueClearAndReschedule = 7,
};

class NotificationService : public Singleton<NotificationService> {
public:
    void Init();
    OperatingMode Mode = OperatingMode::QueueClearAndReschedule;
    bool AutoBadging = true;  // numbers the waiting ones when none of them has a badge of its own

    void ScheduleNotification(NotificationData notification);
    void CancelNotification(std::int32_t id);
    void CancelAllNotifications();
    void DismissNotification(std::int32_t id);  // one that is on the screen
    void DismissAllNotifications();
    bool IsEventScheduled(std::int32_t id) const;
    // Its time came while the player was in the game, so it is never shown.
    Event<const NotificationData&> LocalNotificationExpired;
    // The phone showed it while the player was in the game: it hadn't waited here.
    Event<const NotificationData&> LocalNotificationDelivered;

    // "ln_life_ready" when the player came to the game through that reminder; none after an ordinary start.
    std::optional<std::string> lastNotificationTrackingId() const;

    bool HasPermissions() const;
    // Learns what the player allows, and reports it when it is news. He is asked once, and not before the
    // game finds the moment right: who hasn't played yet can't know whether he wants to be reminded.
    Task<> CheckPermission();
    static inline std::function<bool()> IsGoodMomentToAsk;  // none: any

private:
    friend class Singleton<NotificationService>;
    NotificationService();
    void OnFocusChanged(bool isFocused);
    bool does(OperatingMode flag) const { return (int(Mode) & int(flag)) != 0; }
    void takeBack();
    void handOver();
    void showPending();
    void Update();
    void OnReceived(const PhoneNotification& shown);

    std::vector<NotificationData> pending_;
    bool isInForeground_ = true;
};
