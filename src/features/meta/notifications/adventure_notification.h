// The reminder that the running adventure's time is up. It is planned anew whenever the player leaves or
// comes back.
#pragma once

#include "ecs/system.h"

class AdventureExpireNotificationSystem final : public IInitializeSystem, public ITearDownSystem {
public:
    void Initialize() override;
    void TearDown() override;

private:
    void OnPauseChanged(bool isPaused);
};
