// Amounts as labels show them: behind a coin, behind the sign of a rewarded video, or with their own sign.
#pragma once

#include "engine/base/format.h"

struct RichTextUtils {
    // Of a text or a number.
    static std::string GetCoinText(const FormatArgument& value) {
        return format("<sprite name=\"coin\"> {0}", value);
    }
    static std::string GetRvText(const FormatArgument& value) {
        return format("<sprite name=\"rv\"> {0}", value);
    }
    // "+12", "+0", "-7"; always a whole number.
    static std::string GetSignedNumber(const FormatArgument& number) { return toText(number, "+0;-#"); }
};
