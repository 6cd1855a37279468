/*
 * Finds the component in which the present kind of level keeps its moves or seconds, and reads or
 * replaces the value there. Getters and setters choose by the same kinds in the same order, so a
 * value goes back to where it was read. The setters don't check that the limit exists; ask the
 * getter first, as spendMoves does.
 */
#include "features/shared/levels/limits_left.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/shared/levels/level_kind.h"

namespace {

// Asked for each component, since some outlast their level.
bool isPlaying(std::string_view kind) { return game().hasLevelType() && game().levelType().Value == kind; }

// These two kinds share one clock, though each has its own component for moves.
bool usesLevelTime() { return isPlaying(LevelKind::Normal) || isPlaying(LevelKind::Adventure); }
bool usesBossLimits() { return isPlaying(LevelKind::Boss) || isPlaying(LevelKind::MonthlyCalendar); }

}  // namespace

std::optional<std::int32_t> movesLeft() {
    if (isPlaying(LevelKind::Normal) && game().hasLevelMoves()) return game().levelMoves().Value;
    if (isPlaying(LevelKind::Adventure) && game().hasAdventureLevelMoves())
        return game().adventureLevelMoves().Value;
    if (usesBossLimits() && game().hasBossMovesAndTime()) return game().bossMovesAndTime().Moves;
    // Past this line only a challenge is left. Other kinds whose component is absent end here with
    // none, and so does having no level at all.
    if (!isPlaying(LevelKind::Challenge)) return {};
    if (game().hasChallengeRemainingMoves()) return game().challengeRemainingMoves().Value;
    if (game().hasChallengeRemainingMovesAndTime()) return game().challengeRemainingMovesAndTime().Moves;
    return {};
}

// Where moves and time share a component it is replaced as a whole, so the present time is read
// and handed back with the new moves. The last branch takes for granted a challenge that has both
// limits.
void setMovesLeft(std::int32_t moves) {
    if (isPlaying(LevelKind::Normal))
        game().ReplaceLevelMoves(moves);
    else if (isPlaying(LevelKind::Adventure))
        game().ReplaceAdventureLevelMoves(moves);
    else if (usesBossLimits())
        game().ReplaceBossMovesAndTime(moves, game().bossMovesAndTime().Time);
    else if (game().hasChallengeRemainingMoves())
        game().ReplaceChallengeRemainingMoves(moves);
    else
        game().ReplaceChallengeRemainingMovesAndTime(moves, game().challengeRemainingMovesAndTime().Time);
}

void spendMoves(std::int32_t count) {
    // With 2 left, spending 3 leaves 0. Where moves aren't counted, nothing is written.
    if (const auto left = movesLeft()) setMovesLeft(std::max(*left - count, 0));
}

std::optional<float> secondsLeft() {
    if (usesLevelTime() && game().hasLevelTime()) return game().levelTime().Value;
    if (usesBossLimits() && game().hasBossMovesAndTime()) return game().bossMovesAndTime().Time;
    if (isPlaying(LevelKind::Bonus) && game().hasBonusTime()) return game().bonusTime().Value;
    if (!isPlaying(LevelKind::Challenge)) return {};
    if (game().hasChallengeRemainingTime()) return game().challengeRemainingTime().Value;
    // A challenge limited by moves alone has neither component and falls through to none.
    if (game().hasChallengeRemainingMovesAndTime()) return game().challengeRemainingMovesAndTime().Time;
    return {};
}

// Mirrors setMovesLeft: in a shared component the moves are carried over unchanged.
void setSecondsLeft(float seconds) {
    if (usesLevelTime())
        game().ReplaceLevelTime(seconds);
    else if (usesBossLimits())
        game().ReplaceBossMovesAndTime(game().bossMovesAndTime().Moves, seconds);
    else if (isPlaying(LevelKind::Bonus))
        game().ReplaceBonusTime(seconds);
    else if (game().hasChallengeRemainingTime())
        game().ReplaceChallengeRemainingTime(seconds);
    else
        game().ReplaceChallengeRemainingMovesAndTime(game().challengeRemainingMovesAndTime().Moves, seconds);
}
