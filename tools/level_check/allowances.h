// What the tables allow each level, wherever it is played.
#pragma once

#include <string>

// Throws where a table gives the level fewer moves than it takes, or less time than an unhurried player
// needs; and where it spares too few moves for the bumps that set off a bomb.
void checkLimits(const std::string& level, int moves, int bumps);
