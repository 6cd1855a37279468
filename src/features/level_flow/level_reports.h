// What analytics learns of levels: when one was first seen, and how it ended.
#pragma once

#include <string>

// The number under which the player sees the level, from 0; reports count from 1.
void reportLevelStart(std::int32_t shownLevel);
// "complete", "skip", "fail", "retry", "quit", or whatever a kind of level calls its own ends.
void reportLevelEnd(const std::string& result);
void reportAllLevelsCompleted();
void reportHint();
