// Reminders for a player who stays away: planned when he first leaves a run, withdrawn at the next start.
#pragma once

#include "ecs/systems.h"

class ChurnNotificationsInitSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

class ChurnNotificationsScheduleSystem final : public IInitializeSystem, public ITearDownSystem {
public:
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
