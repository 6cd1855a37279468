// Why a snake died.
#pragma once

#include <cstdint>

// Tells what killed a snake; enumNames lists the values in the same order.
enum class DeadCause : std::int32_t { Trap, Bomb, Propeller, SpikeBall, Carnivore };
inline const char* enumNames(DeadCause) { return "Trap, Bomb, Propeller, SpikeBall, Carnivore"; }
