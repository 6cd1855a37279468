// Amounts of the mode's currencies have no upper limit. Settings write them as decimal texts.
#pragma once

#include "engine/base/big_integer.h"

namespace TapToBuild {

BigInteger AsBigInt(std::string_view text);  // 0 for what is no number
// In fixed point, cut off twice: 10 times 1.5 is 14. Prices and rewards are balanced on these results.
BigInteger Multiply(const BigInteger& value, double factor);
BigInteger Divide(const BigInteger& value, double factor);
std::int32_t AsInt(const BigInteger& value);  // the nearest that fits

}  // namespace TapToBuild
