/*
 * Judges which limits of the level in play are used up, and picks the popup's words to match. The
 * threshold passed to below decides how little time counts as none; title and offer then choose
 * among four texts by the two flags.
 */
#include "features/modes/shared/lack.h"

#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/shared/levels/limits_left.h"
#include "framework/text/localization.h"

using L = Localization;

Lack Lack::below(float seconds) {
    const auto moves = movesLeft();
    const auto time = secondsLeft();
    // A limit the level doesn't have is never lacking. With 0.5 seconds left, TooShort reports
    // time as lacking and RunOut doesn't.
    return {moves && *moves <= 0, time && *time <= seconds};
}

std::string Lack::title() const {
    return choose(L::ChallengeFailPopupTitleMoves(), L::ChallengeFailPopupTitleTime(),
                  L::ChallengeFailPopupTitleMovesAndTime(), L::ChallengeFailPopupTitleAccident());
}

std::string Lack::offer(std::int32_t moreMoves, std::int32_t moreSeconds) const {
    const bool isOne = moreMoves == 1;
    const std::string count = toText(moreMoves), seconds = toText(moreSeconds);
    return choose(isOne ? L::LevelFailPopupOneMove() : L::ChallengeFailPopupReviveMovesCustom(count),
                  L::ChallengeFailPopupReviveTimeCustom(seconds),
                  isOne ? format(L::find("Challenge.FailPopup.OneMoveAndTime"), seconds)
                        : L::ChallengeFailPopupReviveMovesAndTimeCustom(count, seconds),
                  L::ChallengeFailPopupRetry());
}

bool hasTrapFired() { return board().GetGroup(CoilvaneMatcher::TrapFired()).count() > 0; }
