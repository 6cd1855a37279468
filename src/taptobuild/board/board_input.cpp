#include "taptobuild/board/board_input.h"

#include "components/input.h"
#include "components/tap_to_build.h"

namespace TapToBuild {

bool isAllowed(InputState action) {
    return input().hasTapToBuildInputState() && allows(input().tapToBuildInputState().Value, action);
}

void stopBoardInput() {
    clearSelection();
    input().ReplaceTapToBuildInputState(InputState::None);
}

void resumeBoardInput() { input().ReplaceTapToBuildInputState(InputState::All); }

// Clearing the flag on the context would destroy the object that bears it.
void clearSelection() {
    if (TapToBuildEntity* selected = mode().inputSelectedEntity()) selected->isInputSelected(false);
}

}  // namespace TapToBuild
