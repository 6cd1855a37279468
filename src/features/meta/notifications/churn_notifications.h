// Reminders for a player who stays away: planned when he first leaves a run, withdrawn at the next start.
#pragma once

#include "ecs/systems.h"

class NotificationsFeature final : public Feature {
public:
    NotificationsFeature();
};
