// What a player who goes on with a lost level finds changed on its board.
#pragma once

// Whatever killed a snake is gone, and whoever was eaten is back.
void removeWhatHasKilled();
