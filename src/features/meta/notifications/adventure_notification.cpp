/*
 * Plans a reminder for one day before the running adventure ends. The system listens to the app's
 * pause event between Initialize and TearDown, and each change cancels the old reminder before a
 * new one may be scheduled.
 */
#include "features/meta/notifications/adventure_notification.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/meta/notifications/notifications_config.h"
#include "features/modes/adventure/adventure_service.h"
#include "framework/services/oskeln_service.h"

void AdventureExpireNotificationSystem::Initialize() {
    OskelnService::Instance().AppPausedService.PauseChanged +=
        {this, &AdventureExpireNotificationSystem::OnPauseChanged};
}

void AdventureExpireNotificationSystem::TearDown() {
    // Has to name the same object and method as the subscription, or the event would keep calling
    // this system after its teardown.
    OskelnService::Instance().AppPausedService.PauseChanged -=
        {this, &AdventureExpireNotificationSystem::OnPauseChanged};
}

// A day before the end, so that there is time for the rest of the way.
void AdventureExpireNotificationSystem::OnPauseChanged(bool) {
    const ScriptableNotificationsConfig& config = *Configs::Notifications;
    // Cancelled before the checks, so a reminder planned earlier doesn't survive when
    // notifications or the adventure are switched off.
    config.ExpireAdventureNotification.CancelNotification();
    if (!config.AllowAdventureNotifications || !config.AllowLocalNotifications) return;
    if (!Configs::AdventureMode->IsAdventureModeEnabled || !AdventureModeService::IsAdventureModeUnlocked())
        return;
    const auto left = TimeSpan::ofSeconds(double(AdventureModeService::GetTimeDelta()));
    // Three days left put the reminder two days from now; with 20 hours left the wait is negative
    // and none is planned.
    const TimeSpan wait = left - TimeSpan::ofDays(1);
    if (wait > TimeSpan()) config.ExpireAdventureNotification.ScheduleNotification(Clock::now() + wait);
}
