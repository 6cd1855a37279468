// What the level being played still allows: so many moves and seconds, or any number.
//
// Each kind of level keeps them in components of its own, and is lost in its own way once they are spent: at
// once; at rest, when no snake slides that may yet find its way out; or at rest only if a single snake is
// left. All clocks stand still under a popup and while the game is paused. A revive gives moves; whoever
// sells it adds the time.
//
//                    kept in                         clock runs from  moves spent  time spent    revived
//   Normal           LevelMoves, LevelTime           the first move   at rest      at rest       1 more
//   Adventure        AdventureLevelMoves, LevelTime  the first move   at once      at rest       1 more
//   Challenge        ChallengeRemainingMoves                          at rest                    at least 1
//                    ChallengeRemainingTime          the first sight               at once
//                    ChallengeRemainingMovesAndTime  the first move   at rest      last at rest  at least 1
//   Boss             BossMovesAndTime                the first move   at once      last at rest  at least 1
//   MonthlyCalendar  BossMovesAndTime                the first move   at once      last at rest  at least 1
//   Bonus            BonusTime                       the first move                last at rest
//
// A calendar's moves are more than anybody makes. Levels in space have no limits.
#pragma once

#include <cstdint>
#include <optional>

// None where they aren't counted.
std::optional<std::int32_t> movesLeft();
std::optional<float> secondsLeft();

// For a level that has such a limit.
void setMovesLeft(std::int32_t moves);
void setSecondsLeft(float seconds);

void spendMoves(std::int32_t count);  // never below 0
