// What the board takes from the player. Its input state allows each kind of action by itself; while there is
// none, nothing is allowed.
#pragma once

#include "taptobuild/shell/kinds.h"

namespace TapToBuild {

bool isAllowed(InputState action);

// Until the next board has loaded, or the beacon has taken its place.
void stopBoardInput();
void resumeBoardInput();

// A held press stops repeating.
void clearSelection();

}  // namespace TapToBuild
