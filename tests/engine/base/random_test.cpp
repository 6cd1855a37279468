/*
 * Draws in lockstep from two generators with one seed and compares them, then tries the limits of
 * a range.
 */
#include "engine/base/random.h"

TEST(Random, ASeedGivesOneRowAndTheEndIsExcluded) {
    Random one(7), two(7);
    std::set<int> seen;
    for (int i = 0; i < 1000; ++i) {
        const int value = one.integer(-2, 3);
        EXPECT_EQ(value, two.integer(-2, 3));
        seen.insert(value);
        const float part = one.real();
        EXPECT_TRUE(part >= 0 && part < 1);
        // Both must make the same draws, or the next integers would differ.
        two.real();
    }
    EXPECT_EQ(seen, (std::set{-2, -1, 0, 1, 2}));
    EXPECT_EQ(one.integer(3, 3), 3);
    EXPECT_FALSE(one.chance(0));
    // This range is wider than an int can count.
    EXPECT_GE(Random(1).integer(INT32_MIN, INT32_MAX), INT32_MIN);
}
