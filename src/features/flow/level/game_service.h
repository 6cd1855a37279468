// A lost level goes on: whoever died is back, and what killed them is gone.
#pragma once

namespace GameService {

// Gives a move or a life where those are what was lacking.
void Revive();

}  // namespace GameService
