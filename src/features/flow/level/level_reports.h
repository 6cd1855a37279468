// What analytics learns of levels: when one was first seen, and how it ended.
#pragma once

#include <optional>
#include <string>

#include "device/telemetry.h"

// The one fact in which the reports of the kinds of levels differ.
struct LevelTrait {
    std::string name = "trait", value = {};
    std::optional<std::string> progression = {};  // instead of the level's kind
};
// Of the level that is being played, for a kind that sends its reports itself.
Telemetry::Parameters levelStartFacts(const LevelTrait& trait);
Telemetry::Parameters levelEndFacts(const std::string& result, std::optional<std::int32_t> movesAllowed,
                                    const LevelTrait& trait);

// The number under which the player sees the level, from 0; reports count from 1.
// Its progression is its kind, unless another one is named.
void reportLevelStart(std::int32_t shownLevel, const std::string& trait = {}, std::string progression = {});
// "complete", "skip", "fail", "retry", "quit", or whatever a kind of level calls its own ends.
void reportLevelEnd(const std::string& result, std::optional<std::int32_t> movesAllowed = {},
                    const std::string& trait = {}, std::string progression = {});
// The start of the next level names it. A level that was quit isn't reported again then.
void rememberEnd(const std::string& result);

void reportAllLevelsCompleted();
void reportHint();
void reportSkip();  // to the log alone: analytics learns of it with the end of the level
