// A board's quest: its beacon waits under the clouds, and once found it orders objects that must stand on the
// board together. They aren't used up. Collecting the order finishes the board.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/shell/kinds.h"

namespace TapToBuild {

struct OrderData : Record {
    OrderStatus Status = OrderStatus::Inactive;
    std::vector<std::string> Completed;
    FIELDS(Record, Status, Completed)
};

// None between two boards and on an event's board.
TapToBuildEntity* orderOfLoadedBoard();
TapToBuildEntity* findBeacon();
void setOrderStatus(TapToBuildEntity& order, OrderStatus status);
void storeOrder(const TapToBuildEntity& order);

class BeaconOrderFeature final : public Feature {
public:
    BeaconOrderFeature();
};

}  // namespace TapToBuild
