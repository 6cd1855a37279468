/*
 * Turns a configured reminder into a request to the notification service and works out when a
 * churn reminder is due. Scheduling and cancelling use the same number, NotificationId, so
 * changing it would leave planned reminders out of reach.
 */
#include "features/meta/notifications/notifications_config.h"

#include "framework/services/notification_service.h"
#include "framework/text/localization.h"

void NotificationConfig::ScheduleNotification(DateTime deliveryTime) const {
    const auto id = std::int32_t(NotificationId);
    // A number without an entry in enumNames is tracked as the number itself.
    const std::string_view name = enumName(enumNames(NotificationId), id);
    NotificationService::Instance().ScheduleNotification(
        {.Id = id,
         .Title = Localization::find(LocaliseTitle),
         .Body = Localization::find(LocaliseSubtitle),
         .TrackingId = name.empty() ? toText(id) : std::string(name),
         .ShouldAutoCancel = ShouldAutoCancel,
         .DeliveryTime = deliveryTime});
}

void NotificationConfig::CancelNotification() const {
    NotificationService::Instance().CancelNotification(std::int32_t(NotificationId));
}

DateTime ChurnNotificationConfig::deliveryAfter(DateTime left) const {
    // Counts calendar days, not 24-hour spans: leaving on Monday at 23:50 with 1 day and 19:00
    // gives Tuesday at 19:00.
    return left.date().addDays(DaysUntilNotification) +
           TimeSpan::ofSeconds(Hour * 3600 + Minute * 60 + Second);
}
