// Whole numbers without a limit, for games in which wealth grows without one.
#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Json;

class BigInteger {
public:
    BigInteger() = default;
    BigInteger(std::int64_t value);
    // Decimal digits, with a minus sign in front or not.
    static std::optional<BigInteger> parse(std::string_view text);
    std::string text() const;

    // The nearest value that fits.
    std::int64_t asInteger() const;
    double asNumber() const;
    int sign() const { return isNegative_ ? -1 : digits_.empty() ? 0 : 1; }

    bool operator==(const BigInteger&) const = default;
    std::strong_ordering operator<=>(const BigInteger& other) const;
    BigInteger operator-() const;

    static BigInteger fromJson(const Json& json);  // written as text
    Json toJson() const;

    BigInteger& operator+=(const BigInteger& other);
    BigInteger& operator-=(const BigInteger& other);

private:
    friend struct BigIntegerArithmetic;

    std::vector<std::uint32_t> digits_;  // the lowest first, none for zero
    bool isNegative_ = false;
};

BigInteger operator+(const BigInteger& a, const BigInteger& b);
BigInteger operator-(const BigInteger& a, const BigInteger& b);
BigInteger operator*(const BigInteger& a, const BigInteger& b);
// Towards zero, as with other integers; by zero throws std::overflow_error.
BigInteger operator/(const BigInteger& a, const BigInteger& b);
BigInteger operator%(const BigInteger& a, const BigInteger& b);
