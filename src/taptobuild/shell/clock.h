// The mode's clock in whole seconds since 1970, and how long it has been played.
//
// The clock moves at most once a second, so that all who watch CurrentTime work no more often than that.
#pragma once

#include "ecs/reactive_system.h"
#include "ecs/systems.h"

namespace TapToBuild {

// What timers store and compare. While the mode is closed it is read from the device.
std::int64_t TotalSeconds();
std::int64_t CalculateTotalSeconds();  // of this very moment
void AdvanceCheatTime();               // by a minute, until the process ends

// For what a new day brings. The phone may keep the mode open over night, so its Trigger looks for one with
// each second.
class NewDaySystem : public UnfilteredReactiveSystem<AppEntity> {
protected:
    NewDaySystem();
};

class TimeFeature final : public Feature {
public:
    TimeFeature();
};

class PlaytimeFeature final : public Feature {
public:
    PlaytimeFeature();
};

}  // namespace TapToBuild
