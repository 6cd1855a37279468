// Small things done to names and to lines for the log. Letters are those of ASCII.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/math.h"

// "<color=#00FF00>text</color>", as labels and the debug console show it.
std::string Colorize(std::string_view text, Color color);
struct TextColors {
    static constexpr Color Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1},
        Yellow = Color::hex(0xFFEB04), Magenta{1, 0, 1}, Cyan{0, 1, 1}, White{}, Gray{0.5f, 0.5f, 0.5f},
        Black{0, 0, 0};
};

std::string CamelCaseToUnderscoreCase(std::string_view text);  // "PlayerLevelUp" is "player_level_up"
bool containsIgnoringCase(std::string_view text, std::string_view part);
bool isBlank(std::string_view text);  // nothing but white space, if anything
// Without any of these letters at that end, in whatever order they stand.
std::string_view TrimStart(std::string_view text, std::string_view letters);
std::string_view TrimEnd(std::string_view text, std::string_view letters);
std::string_view trimmed(std::string_view text);  // without white space at either end
std::string lowerCase(std::string text);
// Of a text in UTF-8, with the accented letters of western Europe; scripts without capitals stay as they are.
std::string upperCase(std::string_view text);
