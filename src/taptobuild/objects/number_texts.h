// Amounts, times and ranks in the few letters that a board has room for, as the player's language writes
// them.
#pragma once

#include <string>

#include "engine/base/big_integer.h"

namespace TapToBuild {

// "999", "1.5K", "1.9M", and beyond the trillions "2aa", "2ab". Further digits are cut off, never rounded up.
std::string ToAA(const BigInteger& value, int digits = 1);
std::string ToAA(double value, int digits = 1);
std::string toDecimal(double value);  // "12.5", with two decimals at most

std::string ToShortTimer(std::int64_t seconds);       // "01:40", without the hours
std::string ToSecondsTimer(std::int64_t seconds);     // "100s"
std::string ToLongTimer(std::int64_t seconds);        // "01h 01m 01s"; days take the place of the seconds
std::string ToPrettyLongTimer(std::int64_t seconds);  // "1h 1m": only the units that there are

std::string ToRoman(std::int64_t value);  // empty below 1

}  // namespace TapToBuild
