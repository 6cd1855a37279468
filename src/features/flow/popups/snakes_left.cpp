#include "features/flow/popups/snakes_left.h"

#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/flow/level/level_progress.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/limits_left.h"
#include "framework/text/localization.h"

static std::int32_t snakesLeft() { return SnakeService::GetRemainingSnakesGroup().count(); }

// A level with gems is won with the last of them, whoever else is left.
static std::int32_t gemsLeft() { return board().GetGroup(CoilvaneMatcher::Gem()).count(); }

bool hasFreedAny() { return board().GetGroup(CoilvaneMatcher::Snake()).count() > snakesLeft(); }

// A snake that is caught after the last gem only delays the win until the player goes on.
std::string leftInWords() {
    if (LevelService::isAsGoodAsWon()) return Localization::ChallengeFailPopupDescription();
    if (gemsLeft() == 1) return Localization::LevelLostOneGemLeft();
    if (gemsLeft() > 1) return Localization::LevelLostGemsLeft(toText(gemsLeft()));
    return snakesLeft() == 1 ? Localization::LevelLostOneSnakeLeft()
                             : Localization::LevelLostSnakesLeft(toText(snakesLeft()));
}

// Where going on brings no moves, the player must know when those that are left can't win.
std::string chanceInWords(bool bringsMoves) {
    constexpr std::int32_t Few = 3;
    if (LevelService::isAsGoodAsWon()) return leftInWords();
    const bool wantsGems = gemsLeft() > 0;
    const std::int32_t moves = movesLeft().value_or(0), left = wantsGems ? gemsLeft() : snakesLeft();
    if (!bringsMoves && moves > 0 && moves < left)
        return format(Localization::find(wantsGems ? "Challenge.FailPopup.TooFewMovesForGems"
                                                   : "Challenge.FailPopup.TooFewMoves"),
                      moves, left);
    return left <= Few ? Localization::ChallengeFailPopupDescription() : leftInWords();
}

std::int32_t enoughMoves(std::int32_t least) { return std::max(least, snakesLeft()); }
