#include "features/flow/popups/snakes_left.h"

#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/puzzle/snakes/snake_service.h"
#include "framework/text/localization.h"

static std::int32_t snakesLeft() { return SnakeService::GetRemainingSnakesGroup().count(); }

bool hasFreedAny() { return board().GetGroup(CoilvaneMatcher::Snake()).count() > snakesLeft(); }

bool isNearlyWon() {
    constexpr int Few = 3;
    return snakesLeft() <= Few;
}

std::string snakesLeftInWords() {
    return snakesLeft() == 1 ? Localization::LevelLostOneSnakeLeft()
                             : Localization::LevelLostSnakesLeft(toText(snakesLeft()));
}

std::int32_t enoughMoves(std::int32_t least) { return std::max(least, snakesLeft()); }
