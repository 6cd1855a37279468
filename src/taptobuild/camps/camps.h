// A finished board leaves a camp that earns soft currency by the hour, up to a cap of its own.
//
// All camps share one clock and are collected together: not before the cooldown has passed, and for no more
// than the collect duration. A camp is an entity without an object, found by its board's camp key.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct CampObjectSaveData : Record {
    std::int32_t Level = 0;
    FIELDS(Record, Level)
};

class CampFeature final : public Feature {
public:
    CampFeature();
};

struct CampService {
    // At its stored level; one that has none comes only when it is unlocked.
    static void TryCreateCampObject(const BoardMapData& board, bool unlock);

    static std::int64_t secondsUntilCollection();
    static bool IsCampCollectionAvailable() { return secondsUntilCollection() <= 0; }
    static bool IsCampCollectionMaxedOut();
    static BigInteger GetCurrentCollectableAmount();

    // An hour's income as that of a minute: "9/min".
    static std::string FormatIncome(const BigInteger& perHour);
    static std::string FormatIncome(double perHour);
};

}  // namespace TapToBuild
