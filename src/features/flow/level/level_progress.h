// Which level comes next, and how the present one goes.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

enum class ChallengeDifficulty : std::int32_t;
class LevelMetaData;

namespace LevelService {

// --- going on ---
// Each asks for a level; it is there in the same frame or the next.
void StartLevel(std::int32_t level);  // and makes it the one that the player has reached
void StartCurrentLevel();
void StartMainLevel();  // back from another kind of level
void StartNextLevel();  // after a won one
void StartPreviousLevel();
void IncrementLevel();  // counts a won level without starting another; a map does that itself
void CleanUp();         // the last level leaves nothing behind

// --- the level being played ---
// Its figures so far, made anew unless they belong to the same level. Those of a normal level are stored, so
// they outlast a restart of the game, and other kinds of levels in between.
void InitializeMetaData(std::int32_t level, const std::string& type);
void InitializeChallengeMetaData(std::int32_t level, ChallengeDifficulty difficulty);
void LoadMetaData();
void saveMetaData();
void changeMetaData(const std::function<void(LevelMetaData&)>& change);
// Won, or about to be: the last snake or the last gem is on its way out, or rockets fly to all that are left.
// No way out of the level and no limit costs that any more.
bool isAsGoodAsWon();
bool canBeGivenUp();
void loseByLimit();  // moves or time have run out
// Loses the level after a moment of real time, unless it was won, left or gone on with by then.
void failLater(float seconds);
void cancelFail();

}  // namespace LevelService
