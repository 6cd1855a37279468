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
    OskelnService::Instance().AppPausedService.PauseChanged -=
        {this, &AdventureExpireNotificationSystem::OnPauseChanged};
}

void AdventureExpireNotificationSystem::OnPauseChanged(bool) {
    const ScriptableNotificationsConfig& config = *Configs::Notifications;
    if (!config.AllowAdventureNotifications || !config.AllowLocalNotifications) return;
    if (!game().isAdventureLoaded()) return;
    config.ExpireAdventureNotification.CancelNotification();
    const std::int64_t seconds = AdventureModeService::GetTimeDelta();
    if (seconds > 0 && Configs::AdventureMode->IsAdventureModeEnabled)
        config.ExpireAdventureNotification.ScheduleNotification(Clock::now() +
                                                                TimeSpan::ofSeconds(double(seconds)));
}
