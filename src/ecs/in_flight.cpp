#include "ecs/in_flight.h"

#include <utility>

// Destroying an entity may destroy others.
void InFlight::free() {
    while (!leaving_.empty()) std::exchange(leaving_, {}).clear();
}
