/*
 * Invites back a player who stays away. One system withdraws the configured reminders at
 * initialization, the other schedules them when the app is paused; both walk the same list in the
 * config.
 */
#include "features/meta/notifications/churn_notifications.h"

#include "engine/platform/phone.h"
#include "features/meta/notifications/notifications_config.h"
#include "framework/services/oskeln_service.h"

namespace {

// Also where reminders aren't allowed any more: those of the last run would still come.
struct ChurnNotificationsInitSystem final : IInitializeSystem {
    void Initialize() override {
        for (const ChurnNotificationConfig& reminder : Configs::Notifications->ChurnNotifications)
            reminder.CancelNotification();
    }
};

struct ChurnNotificationsScheduleSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        // Initialization only subscribes, so nothing is planned until the first pause. TearDown
        // must remove the same pair of object and method.
        OskelnService::Instance().AppPausedService.PauseChanged +=
            {this, &ChurnNotificationsScheduleSystem::OnPauseChanged};
    }
    void TearDown() override {
        OskelnService::Instance().AppPausedService.PauseChanged -=
            {this, &ChurnNotificationsScheduleSystem::OnPauseChanged};
    }

private:
    void OnPauseChanged(bool isPaused) {
        const ScriptableNotificationsConfig& config = *Configs::Notifications;
        // Coming back changes nothing here: reminders that are already planned stay until they are
        // withdrawn at the next start.
        if (!isPaused || !config.AllowLocalNotifications || !config.AllowLocalChurnNotifications) return;
        // Taken once, so the whole series counts from the same moment of leaving.
        const DateTime now = Clock::now();
        for (const ChurnNotificationConfig& reminder : config.ChurnNotifications)
            reminder.ScheduleNotification(reminder.deliveryAfter(now));
        // Debug builds can add a reminder two minutes after leaving, to try out delivery without
        // waiting a day.
        if (Phone::isDebugBuild() && config.DebugTestNotification)
            config.TestNotificationConfig.ScheduleNotification(now + TimeSpan::ofMinutes(2));
    }
};

}  // namespace

NotificationsFeature::NotificationsFeature() {
    Add<ChurnNotificationsInitSystem>();
    Add<ChurnNotificationsScheduleSystem>();
}
