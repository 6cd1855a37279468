// The small vocabularies that all of the building mode speaks. Their numbers are stored.
#pragma once

#include "components/types.h"

namespace TapToBuild {

// The numbers are stored, so a new value belongs at the end. The text in enumNames has to follow
// the same order, since it gives no numbers of its own.
enum class BoardType : std::int32_t { World, Event };
inline const char* enumNames(BoardType) { return "World, Event"; }

enum class OrderStatus : std::int32_t { Inactive, Active, Completed, Collected };
inline const char* enumNames(OrderStatus) { return "Inactive, Active, Completed, Collected"; }

enum class PlatformType : std::int32_t { Single, Expandable };
inline const char* enumNames(PlatformType) { return "Single, Expandable"; }

enum class XpAnimationType : std::int32_t { Standard, Multiplied };
enum class PointsAnimationType : std::int32_t { Standard, Multiplied };

// Each state is a bit of its own, so several can be held in one number. A further state takes the
// next power of two, 16.
enum class TutorialState : std::int32_t { Button = 1, Crates = 2, Stacks = 4, Future = 8 };
inline const char* enumNames(TutorialState) { return "Button = 1, Crates = 2, Stacks = 4, Future = 8"; }

// What the board accepts from the player, a bit for each action.
enum class InputState : std::int32_t {
    None = 0,
    SpawnButton = 1,
    ResourceNodes = 2,
    Stacks = 4,
    UnlockButton = 8,
    Drag = 16,
    // All 31 bits below the sign, so an action added later is included.
    All = 2147483647
};
inline const char* enumNames(InputState) {
    return "None = 0, SpawnButton = 1, ResourceNodes = 2, Stacks = 4, UnlockButton = 8, Drag = 16, "
           "All = 2147483647";
}
constexpr InputState operator|(InputState a, InputState b) {
    return InputState(std::int32_t(a) | std::int32_t(b));
}
constexpr bool allows(InputState mask, InputState action) {
    // Stacks | Drag is 20: 20 & 16 is 16, so Drag is allowed, and 20 & 8 is 0, so UnlockButton
    // isn't.
    return (std::int32_t(mask) & std::int32_t(action)) != 0;
}

}  // namespace TapToBuild
