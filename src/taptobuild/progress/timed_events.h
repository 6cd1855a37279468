// Side boards that open for a while, one after the other without end. On them the player earns points instead
// of experience, and each threshold that he passes pays at once.
#pragma once

#include "ecs/systems.h"

namespace TapToBuild {

// Its times follow from the trigger and the settings of the day.
struct TimedEventSaveData : Record {
    std::string BoardSaveKey;
    std::int64_t TriggerTime = 0;
    std::int32_t PointsClaimed = 0;  // rewards are paid up to here
    FIELDS(Record, BoardSaveKey, TriggerTime, PointsClaimed)
};

class TimedEventsFeature final : public Feature {
public:
    TimedEventsFeature();
};

}  // namespace TapToBuild
