/*
 * Keeps the list of coming reminders and moves them between the game and the phone as the focus
 * changes. Init() reads the list from the file; from then on scheduling and cancelling change it
 * and write it back. Losing the focus hands the list to the phone without emptying it, and
 * regaining the focus clears the phone and goes on with what still lies ahead. Mode decides which
 * of these steps happen. While the game runs, Update() takes out the reminders whose time passes
 * and reports them as expired.
 */
#include "framework/services/notification_service.h"

#include "device/debug_console.h"
#include "device/notification_center.h"
#include "engine/platform/phone.h"
#include "framework/reports/tracking.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/notifications_file.h"
#include "framework/services/oskeln_service.h"

static constexpr const char* PermissionKey = "Oskeln.Notification.Permission";
// A reminder that is due this soon after the player left comes too late for the phone.
static constexpr TimeSpan ShortestNotice{2 * TimeSpan::Second};

static std::string channelId() { return std::string(Phone::package()) + ".channel"; }

static void show(const NotificationData& notification, std::optional<int> badge) {
    PhoneNotification shown;
    shown.id = notification.Id.value_or(PhoneNotification::NoId);
    shown.title = notification.Title;
    shown.body = notification.Body;
    // The mark in front is how OnReceived() tells these reminders from other notifications.
    shown.data = std::string(NotificationsFile::TrackingMark) + notification.TrackingId;
    shown.channel = channelId();
    shown.smallIcon = "small";
    shown.largeIcon = "large";
    shown.badge = badge;
    shown.goesWhenTapped = notification.ShouldAutoCancel;
    shown.time = notification.DeliveryTime.value_or(Clock::now());
    NotificationCenter::schedule(std::move(shown));
}

NotificationService::NotificationService() {
    // Hooked to Updating, so nothing expires while the application is paused.
    OskelnService::Instance().Updating += {this, &NotificationService::Update};
    OskelnService::Instance().FocusChanged += {this, &NotificationService::OnFocusChanged};
    NotificationCenter::received() += {this, &NotificationService::OnReceived};
}

void NotificationService::Init() {
    NotificationCenter::addChannel({.id = channelId(),
                                    .name = "Game Channel",
                                    .description = "Game Notifications",
                                    .importance = 4,
                                    .visibility = 1});
    DebugConsole::option({"Notifications", "Remind me in 5 seconds", [this] {
                              ScheduleNotification({.Title = "Title",
                                                    .Body = "Body",
                                                    .TrackingId = "test_notification",
                                                    .DeliveryTime = Clock::now() + TimeSpan::ofSeconds(5)});
                          }});
    PlayerPrefs::SetBool(PermissionKey, HasPermissions());
    // The file replaces the whole list, so reminders are to be scheduled after Init(). The list
    // must be read before the focus call, which drops what became due while the game was closed
    // and takes the rest back from the phone.
    pending_ = NotificationsFile::read();
    OnFocusChanged(true);
}

void NotificationService::OnFocusChanged(bool isFocused) {
    isInForeground_ = isFocused;
    if (isFocused)
        takeBack();
    else
        handOver();
}

void NotificationService::takeBack() {
    // These go without LocalNotificationExpired, unlike those that Update() finds. Each entry in
    // the list has a time, because ScheduleNotification() never keeps one without it and the file
    // gives one to each.
    std::erase_if(pending_, [](const NotificationData& each) { return each.DeliveryTime <= Clock::now(); });
    // QueueClearAndReschedule passes this and leaves at the Queue line below with its list kept.
    // QueueAndClear empties the list. Clearing and rescheduling without Queue reaches the last
    // line and gives the phone everything again. Without ClearOnForegrounding the phone keeps what
    // it has.
    if (!does(OperatingMode::ClearOnForegrounding)) return;
    NotificationCenter::cancelAll();
    if (!does(OperatingMode::RescheduleAfterClearing)) pending_.clear();
    // With a queue the phone gets nothing now; handOver() gives it the list when the player
    // leaves.
    if (does(OperatingMode::Queue)) return;
    for (const NotificationData& each : pending_) show(each, each.BadgeNumber);
}

void NotificationService::handOver() {
    if (does(OperatingMode::Queue)) {
        // When the player leaves at 12:00:00, a reminder for 12:00:01 is dropped and one for
        // 12:00:02 still goes to the phone.
        std::erase_if(pending_, [](const NotificationData& each) {
            return each.DeliveryTime < Clock::now() + ShortestNotice;
        });
        showPending();
    }
    // The entries stay in the list and in the file although the phone has them now; takeBack()
    // needs them to know what lies ahead.
    NotificationsFile::write(pending_);
}

void NotificationService::showPending() {
    // Sorted first, because the badges are counted in this order; equal times keep the order in
    // which they were scheduled.
    std::ranges::stable_sort(pending_, {}, &NotificationData::DeliveryTime);
    const auto hasBadge = [](const NotificationData& each) { return each.BadgeNumber.has_value(); };
    // One badge of its own switches the numbering off for all. Reminders for 10, 9 and 11 o'clock
    // without badges get 2, 1 and 3; if one of them brings a 5, it keeps the 5 and the others have
    // none.
    const bool isNumbered = AutoBadging && std::ranges::none_of(pending_, hasBadge);
    std::int32_t badge = 0;
    for (const NotificationData& each : pending_) show(each, isNumbered ? ++badge : each.BadgeNumber);
}

void NotificationService::Update() {
    // Without a queue the phone shows the reminders itself, so none is reported as expired.
    if (!does(OperatingMode::Queue)) return;
    const auto isOver = [](const NotificationData& each) { return each.DeliveryTime < Clock::now(); };
    // The expired ones leave the list before any handler runs. A handler may schedule or cancel
    // reminders, which changes the list and would break a loop over it.
    std::vector<NotificationData> expired;
    std::copy_if(pending_.begin(), pending_.end(), std::back_inserter(expired), isOver);
    std::erase_if(pending_, isOver);
    for (const NotificationData& each : expired) LocalNotificationExpired(each);
}

void NotificationService::OnReceived(const PhoneNotification& shown) {
    if (!isInForeground_ || !shown.data.starts_with(NotificationsFile::TrackingMark)) return;
    // The id alone isn't enough: if reminder 7 has just been shown but was meanwhile scheduled
    // again for tomorrow, the new entry has to stay.
    std::erase_if(pending_, [&](const NotificationData& each) {
        return each.Id == shown.id && each.DeliveryTime <= Clock::now();
    });
    LocalNotificationDelivered({.Id = shown.id,
                                .Title = shown.title,
                                .Body = shown.body,
                                .TrackingId = shown.data.substr(NotificationsFile::TrackingMark.size()),
                                .BadgeNumber = shown.badge,
                                .ShouldAutoCancel = shown.goesWhenTapped});
}

// The file follows every change, so that a game that is killed neither loses a reminder nor revives one.
void NotificationService::ScheduleNotification(NotificationData notification) {
    // Without a time it goes straight to the phone and never enters the list or the file, so
    // IsEventScheduled() doesn't know it.
    if (!notification.DeliveryTime) return show(notification, notification.BadgeNumber);
    if (!notification.Id) {
        // The id is the delivery time in whole seconds, cut to 31 bits so that it isn't negative.
        // If an entry already has it, the next free number is taken: two reminders for the same
        // second may get 500 and 501.
        std::int32_t id = std::int32_t(notification.DeliveryTime->ticks() / TimeSpan::Second & 0x7FFFFFFF);
        while (IsEventScheduled(id)) id = (id + 1) & 0x7FFFFFFF;
        notification.Id = id;
    }
    // Keeps at most one entry for an id.
    std::erase_if(pending_, [&](const NotificationData& each) { return each.Id == notification.Id; });
    // Has to come before the next line, which moves the reminder's contents away.
    if (!does(OperatingMode::Queue)) show(notification, notification.BadgeNumber);
    pending_.push_back(std::move(notification));
    // When the player is already away, no later loss of focus would bring the reminder to the
    // phone, so the list is handed over again at once. With a queue this also renumbers the
    // badges, and a reminder due in less than two seconds is dropped.
    if (isInForeground_)
        NotificationsFile::write(pending_);
    else
        handOver();
}

void NotificationService::CancelNotification(std::int32_t id) {
    // The phone is told in any case, since it may hold a reminder that isn't in the list, such as
    // one shown at once.
    NotificationCenter::cancel(id);
    if (std::erase_if(pending_, [id](const NotificationData& each) { return each.Id == id; }) > 0)
        NotificationsFile::write(pending_);
}
void NotificationService::CancelAllNotifications() {
    NotificationCenter::cancelAll();
    pending_.clear();
    NotificationsFile::write(pending_);
}
// Takes away only what is on the screen; the list and the file stay as they are.
void NotificationService::DismissNotification(std::int32_t id) { NotificationCenter::dismiss(id); }
void NotificationService::DismissAllNotifications() { NotificationCenter::dismissAll(); }

bool NotificationService::IsEventScheduled(std::int32_t id) const {
    return std::any_of(pending_.begin(), pending_.end(),
                       [id](const NotificationData& each) { return each.Id == id; });
}

std::optional<std::string> NotificationService::lastNotificationTrackingId() const {
    const PhoneNotification* opener = NotificationCenter::openedWith();
    return opener ? std::optional(opener->data) : std::nullopt;
}

bool NotificationService::HasPermissions() const { return PlayerPrefs::GetBool(PermissionKey); }

Task<> NotificationService::CheckPermission() {
    // The wait is skipped when the question was put before or when no condition is set.
    if (IsGoodMomentToAsk && !NotificationCenter::wasAsked()) co_await Wait::until(IsGoodMomentToAsk);
    // The question takes the screen; coming back from it is no new session.
    bool& isChecking = OskelnService::Instance().AppPausedService.IsCheckingNotificationPermissions;
    // Must be set before the question opens and stay set until the answer is there, because the
    // focus may change in between.
    isChecking = true;
    const Completion<bool> answer;
    NotificationCenter::askPermission([answer](bool isAllowed) { answer.set(isAllowed); });
    const bool isAllowed = co_await answer;
    isChecking = false;
    // Compared with the stored answer, so an unchanged one is neither written nor tracked. A
    // refusal while the stored value is false ends here too.
    if (isAllowed == HasPermissions()) co_return;
    PlayerPrefs::SetBool(PermissionKey, isAllowed);
    logDebug("Tracking", format("TrackNotificationPermission({0})", isAllowed));
    track("notification_permission", 1, {{"granted", toText(isAllowed)}});
}
