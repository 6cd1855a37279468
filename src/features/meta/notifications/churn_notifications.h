// Reminders for a player who stays away: planned when he first leaves a run, withdrawn at the next start.
#pragma once

#include "ecs/systems.h"

struct ChurnNotificationsInitSystem final : IInitializeSystem {
    void Initialize() override;
};

struct ChurnNotificationsScheduleSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override;
    void TearDown() override;

private:
    void OnPauseChanged(bool);

    bool isPlanned_ = false;
};

class NotificationsFeature final : public Feature {
public:
    NotificationsFeature() {
        Add<ChurnNotificationsInitSystem>();
        Add<ChurnNotificationsScheduleSystem>();
    }
};
