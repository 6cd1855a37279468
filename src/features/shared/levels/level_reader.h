// Levels from their files: content/levels/12.json, or 12_3.json for a variant.
#pragma once

#include <memory>
#include <string_view>

#include "features/shared/levels/level_config.h"

// The level that a text describes. Throws JsonError, which says what is wrong and in which line: for a text
// that is cut off or holds something else, for values of a wrong kind, and for numbers that no board can
// have.
std::shared_ptr<LevelConfig> readLevel(std::string_view text);

// The level of that name, "12" or "12_3", with its bounds measured. None, with a line in the log, when there
// is no such level or its file can't be read.
std::shared_ptr<LevelConfig> loadLevel(std::string_view name);
