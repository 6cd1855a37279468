/*
 * Checks the arithmetic of regular intervals and of indexes beyond a list's ends. A number outside
 * the sequence has the index -1, and an empty list gives null instead of an entry.
 */
#include "framework/helpers/sequences.h"

TEST(Sequences, ComeEverySoOften) {
    const struct {
        int n, start, interval, index;
    } cases[] = {{10, 4, 3, 2}, {11, 4, 3, -1}, {3, 4, 3, -1},        {4, 4, 0, 0},
                 {5, 4, 0, -1}, {7, 4, 1, 3},   {5, INT32_MIN, 3, -1}};
    for (const auto& [n, start, interval, index] : cases) {
        EXPECT_EQ(GetIndexInIntervalSequence(n, start, interval), index) << n;
        EXPECT_EQ(IsInIntervalSequence(n, start, interval), index >= 0) << n;
    }
    EXPECT_FALSE(IsInIntervalSequence(13, 4, 12, 3));
}

TEST(Sequences, GoRoundOrStopAtTheirEnds) {
    const std::vector<int> list{1, 2, 3};
    EXPECT_EQ(*GetAtIndexWrapped(list, -1), 3);
    EXPECT_EQ(*GetAtIndexWrapped(list, 7), 2);
    EXPECT_EQ(*GetAtIndexClamped(list, -5), 1);
    EXPECT_EQ(*GetAtIndexClamped(list, 99), 3);
    const std::vector<int> none;
    EXPECT_EQ(GetAtIndexWrapped(none, 0), nullptr);
    EXPECT_EQ(GetAtIndexClamped(none, 0), nullptr);
}

TEST(Sequences, RepeatFromTheirMiddle) {
    const std::vector<int> list{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    // Entries 3 to 9 repeat after the first passage, so index 10 gives 3 again and 17, seven
    // later, does too.
    for (const auto& [index, entry] : {std::pair{9, 9}, {10, 3}, {16, 9}, {17, 3}, {-1, 0}, {-4, 3}})
        EXPECT_EQ(*GetAtIndexWrapped(list, index, 3), entry) << index;
}
