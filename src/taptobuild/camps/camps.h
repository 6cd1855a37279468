// A finished board leaves a camp that earns soft currency by the hour, up to a cap of its own.
//
// All camps share one clock and are collected together: not before the cooldown has passed, and for no more
// than the collect duration. A camp is an entity without an object, found by its board's camp key.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct CampObjectSaveData : Record {
    std::int32_t Level = 0;
    FIELDS(Record, Level)
};

class CampFeature final : public Feature {
public:
    explicit CampFeature(Contexts& contexts);
};

struct CampService {
    // At its stored level; one that has none comes only when it is unlocked.
    static void TryCreateCampObject(TapToBuildContext& game, const BoardMapData& board, bool unlock);

    static std::int64_t secondsUntilCollection(TapToBuildContext& game);
    static bool IsCampCollectionAvailable(TapToBuildContext& game) {
        return secondsUntilCollection(game) <= 0;
    }
    static bool IsCampCollectionMaxedOut(TapToBuildContext& game);
    static BigInteger GetCurrentCollectableAmount(TapToBuildContext& game);

    // An hour's income as that of a minute: "9/min".
    static std::string FormatIncome(const BigInteger& perHour);
    static std::string FormatIncome(double perHour);
};

}  // namespace TapToBuild
