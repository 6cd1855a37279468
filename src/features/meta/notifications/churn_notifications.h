// Reminders for a player who stays away: planned anew whenever he leaves, withdrawn at the next start.
#pragma once

#include "ecs/systems.h"

class NotificationsFeature final : public Feature {
public:
    NotificationsFeature();
};
