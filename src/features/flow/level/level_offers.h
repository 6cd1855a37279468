// Now and then a level of another kind is offered before a normal one.
//
// Each kind has a first level and a cadence, and remembers the level before which it was last offered, so
// that it doesn't ask again when that level is tried anew. Levels are numbered as the player sees them.
#pragma once

#include <cstdint>

// Opens the offer that is due before this level, if any. When several are, levels in space go first, then
// bosses, challenges and bonus levels.
void CheckSpecialLevelOffer(std::int32_t level);

// None is made before this level, as when the game has only just started.
void suppressSpecialLevelOffers(std::int32_t level);
