/*
 * Hands each calculation to Boost: the stored digits become a cpp_int, Boost works on it, and the
 * result is stored again as 32-bit digits and a sign. Both conversions lie in one friend struct,
 * so the form of the digits is decided there alone. Values aren't changed in place; += and -=
 * build a new number and assign it.
 */
#include "engine/base/big_integer.h"

#include <algorithm>
#include <boost/multiprecision/cpp_int.hpp>

#include "engine/base/json.h"

using boost::multiprecision::cpp_int;

// The library calculates, our own class stores: so no header has to know the library.
struct BigIntegerArithmetic {
    static cpp_int read(const BigInteger& from) {
        cpp_int value;
        // The last argument puts the lowest digit first, and write() has to agree. The digits {5,
        // 1} are 5 + 1 * 4294967296 = 4294967301.
        if (!from.digits_.empty()) import_bits(value, from.digits_.begin(), from.digits_.end(), 32, false);
        return from.isNegative_ ? cpp_int(-value) : value;
    }
    static BigInteger write(const cpp_int& value) {
        BigInteger result;
        // Zero must stay without digits, since sign() knows it by that and the defaulted ==
        // compares the digits. Only the magnitude is exported, so the sign is kept apart.
        if (value != 0) export_bits(value, std::back_inserter(result.digits_), 32, false);
        result.isNegative_ = value < 0;
        return result;
    }
};
static cpp_int read(const BigInteger& from) { return BigIntegerArithmetic::read(from); }
static BigInteger write(const cpp_int& value) { return BigIntegerArithmetic::write(value); }

BigInteger::BigInteger(std::int64_t value) : BigInteger(write(cpp_int(value))) {}

std::optional<BigInteger> BigInteger::parse(std::string_view text) {
    const std::string_view digits = text.substr(text.starts_with('-') ? 1 : 0);
    if (digits.empty() || digits.find_first_not_of("0123456789") != std::string_view::npos) return {};
    // A leading zero would mean an octal number to the library.
    const std::size_t first = std::min(digits.find_first_not_of('0'), digits.size() - 1);
    // "007" leaves "7". In "000" no other digit is found, and the limit of size - 1 keeps one "0".
    const BigInteger value = write(cpp_int(std::string(digits.substr(first))));
    return digits.size() < text.size() ? -value : value;
}

std::string BigInteger::text() const { return read(*this).str(); }

std::int64_t BigInteger::asInteger() const {
    // Clamped while still a cpp_int, before anything can be cut off: 2^63 gives INT64_MAX.
    return std::clamp<cpp_int>(read(*this), INT64_MIN, INT64_MAX).convert_to<std::int64_t>();
}

double BigInteger::asNumber() const { return read(*this).convert_to<double>(); }

std::strong_ordering BigInteger::operator<=>(const BigInteger& other) const {
    return read(*this).compare(read(other)) <=> 0;
}

BigInteger BigInteger::operator-() const { return write(-read(*this)); }

BigInteger BigInteger::fromJson(const Json& json) {
    // Integers in the JSON are taken as well, though toJson() writes text.
    if (json.isInteger()) return json.asInteger();
    const auto value = parse(json.asText());
    if (!value) throw JsonError("not a whole number");
    return *value;
}

Json BigInteger::toJson() const { return text(); }

BigInteger operator+(const BigInteger& a, const BigInteger& b) { return write(read(a) + read(b)); }
BigInteger operator-(const BigInteger& a, const BigInteger& b) { return write(read(a) - read(b)); }
BigInteger operator*(const BigInteger& a, const BigInteger& b) { return write(read(a) * read(b)); }
BigInteger operator/(const BigInteger& a, const BigInteger& b) { return write(read(a) / read(b)); }
// The remainder has the sign of the dividend: -7 / 3 is -2, and -7 % 3 is -1.
BigInteger operator%(const BigInteger& a, const BigInteger& b) { return write(read(a) % read(b)); }
BigInteger& BigInteger::operator+=(const BigInteger& other) { return *this = *this + other; }
BigInteger& BigInteger::operator-=(const BigInteger& other) { return *this = *this - other; }
