#include "features/flow/popups/snakes_left.h"

#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/limits_left.h"
#include "framework/text/localization.h"

static std::int32_t snakesLeft() { return SnakeService::GetRemainingSnakesGroup().count(); }

bool hasFreedAny() { return board().GetGroup(CoilvaneMatcher::Snake()).count() > snakesLeft(); }

// A level with gems is won with the last of them, whoever else is left.
std::string snakesLeftInWords() {
    const std::int32_t gems = board().GetGroup(CoilvaneMatcher::Gem()).count();
    if (gems == 1) return Localization::LevelLostOneGemLeft();
    if (gems > 1) return Localization::LevelLostGemsLeft(toText(gems));
    return snakesLeft() == 1 ? Localization::LevelLostOneSnakeLeft()
                             : Localization::LevelLostSnakesLeft(toText(snakesLeft()));
}

// Where going on brings no moves, the player must know when those that are left can't win.
std::string chanceInWords(bool bringsMoves) {
    constexpr std::int32_t Few = 3;
    const std::int32_t moves = movesLeft().value_or(0);
    if (!bringsMoves && moves > 0 && moves < snakesLeft())
        return format(Localization::find("Challenge.FailPopup.TooFewMoves"), moves, snakesLeft());
    return snakesLeft() <= Few ? Localization::ChallengeFailPopupDescription() : snakesLeftInWords();
}

std::int32_t enoughMoves(std::int32_t least) { return std::max(least, snakesLeft()); }
