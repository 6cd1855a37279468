// Which snakes are where. Each call gives the same living group.
#pragma once

#include "components/coilvane.h"

struct SnakeService {
    static Group<CoilvaneEntity>& GetRemainingSnakesGroup();  // still on the board, not on their way out
    static Group<CoilvaneEntity>& GetOnScreenMovingSnakes();  // those of them that slide
    static Group<CoilvaneEntity>& getUnfreedSnakes();         // those of them that no rocket will drive off
    static Group<CoilvaneEntity>& GetDeadSnakes();
};
