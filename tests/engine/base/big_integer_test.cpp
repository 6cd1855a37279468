/*
 * Checks arithmetic, order and parsing of integers beyond 64 bits on one value of thirty digits.
 */
#include "engine/base/big_integer.h"

TEST(BigInteger, CountsWithoutLimit) {
    const BigInteger wealth = *BigInteger::parse("123456789012345678901234567890");
    EXPECT_EQ("123456789012345678901234567895", (wealth + 5).text());
    EXPECT_EQ("246913578024691357802469135780", (wealth * 2).text());
    EXPECT_EQ("-41152263004115226300411522630", (-wealth / 3).text());
    EXPECT_EQ(BigInteger(-7), (wealth - wealth) - 7);
    EXPECT_EQ(0, (wealth - wealth).sign());
    EXPECT_LT(-wealth, BigInteger(0));
    EXPECT_GT(wealth, BigInteger(INT64_MAX));
    // Too large for 64 bits, so the result stops at the nearest limit instead of wrapping round.
    EXPECT_EQ(INT64_MAX, wealth.asInteger());
    EXPECT_EQ(INT64_MIN, (-wealth).asInteger());
    EXPECT_EQ(BigInteger(10), BigInteger::parse("0010"));
    // A lone sign, a fraction and a leading blank are refused too.
    for (const char* text : {"", "-", "12a", "1.5", " 1"}) EXPECT_FALSE(BigInteger::parse(text)) << text;
    EXPECT_THROW(wealth / 0, std::overflow_error);
}
