#include "ecs/in_flight.h"

#include <utility>

// What goes may take more with it.
void InFlight::free() {
    while (!leaving_.empty()) std::exchange(leaving_, {}).clear();
}
