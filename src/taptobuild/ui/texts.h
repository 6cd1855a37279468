// Texts by their key, with one value in the place that the text keeps for it.
#pragma once

#include "framework/text/localization.h"

namespace TapToBuild {

inline std::string filledText(std::string_view key, std::string_view name, const FormatArgument& value) {
    std::string text = Localization::find(key);
    fillPlaceholder(text, name, toText(value));
    return text;
}

}  // namespace TapToBuild
