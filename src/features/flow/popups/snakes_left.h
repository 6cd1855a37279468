// How much of a lost level is left, for the popups that sell a way to go on with it.
#pragma once

#include <cstdint>
#include <string>

bool hasFreedAny();
std::string leftInWords();
std::string chanceInWords(bool bringsMoves);

// What is sold must be able to win, so it has a move for each of them.
std::int32_t enoughMoves(std::int32_t least);
