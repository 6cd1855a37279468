/*
 * Turns decimal texts into big integers and scales these by floating-point factors, with Unit, the
 * largest 32-bit integer, as the fixed-point one.
 */
#include "taptobuild/shell/amounts.h"

namespace TapToBuild {

static constexpr std::int32_t Unit = std::numeric_limits<std::int32_t>::max();

BigInteger AsBigInt(std::string_view text) { return BigInteger::parse(text).value_or(0); }

static BigInteger truncated(double number) {
    if (!std::isfinite(number)) return 0;
    BigInteger scale = 1;
    // Halving brings the number into the range of a 64-bit cast, and scale makes up for it.
    for (; std::abs(number) >= 0x1p62; number /= 2) scale = scale * 2;
    return scale * BigInteger(std::int64_t(number));
}

BigInteger Multiply(const BigInteger& value, double factor) {
    return value * truncated(factor * Unit) / Unit;
}

// A factor of 0 gives an infinite reciprocal, which truncated turns into 0, so the result is 0.
BigInteger Divide(const BigInteger& value, double factor) { return Multiply(value, 1 / factor); }

std::int32_t AsInt(const BigInteger& value) {
    return std::int32_t(std::clamp<std::int64_t>(value.asInteger(), -Unit, Unit));
}

}  // namespace TapToBuild
