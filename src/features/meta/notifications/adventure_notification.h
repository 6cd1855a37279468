// The reminder that the running adventure ends soon. It is planned anew whenever the player leaves or comes
// back.
#pragma once

#include "ecs/system.h"

struct AdventureExpireNotificationSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override;
    void TearDown() override;

private:
    void OnPauseChanged(bool isPaused);
};
