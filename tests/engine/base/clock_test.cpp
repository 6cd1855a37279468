/*
 * Checks dates, their text, the change between local and universal time, and the frame clock. The
 * tests put their own time source into Clock, which is shared by the whole program, so the fixture
 * takes it out again after each of them.
 */
#include "engine/base/clock.h"

#include "engine/engine.h"

namespace {

// Two hours ahead from the end of March to the end of October, one hour otherwise.
struct SummerTime final : ClockSource {
    TimeSpan zoneOffset(DateTime utc) const override {
        // Both limits are universal time, the first included and the second not. They hold for
        // 2026 alone; a July date of another year gets one hour.
        const bool isSummer = utc >= DateTime(2026, 3, 29, 1) && utc < DateTime(2026, 10, 25, 1);
        return TimeSpan::ofHours(isSummer ? 2 : 1);
    }
};

struct ClockTest : testing::Test {
    // Runs even when an assertion ended the test early.
    ~ClockTest() override {
        Clock::source(nullptr);
        Clock::restart();
    }
};

}  // namespace

TEST_F(ClockTest, DatesKnowTheCalendar) {
    // The target month has no 29th, so the day is cut back to its last.
    EXPECT_EQ(DateTime(2024, 2, 29).addMonths(12), DateTime(2025, 2, 28));
    EXPECT_EQ(DateTime(2026, 1, 31).addMonths(-2), DateTime(2025, 11, 30));
    EXPECT_EQ(DateTime(2026, 12, 26).dayOfWeek(), 6);
    EXPECT_EQ(DateTime::ofUnixSeconds(0), DateTime(1970, 1, 1));
    EXPECT_EQ(DateTime(1969, 12, 31, 23, 59, 59).day(), 31);
    EXPECT_EQ(DateTime(9999, 12, 31, 23).unixSeconds(), 253402297200);
    EXPECT_THROW(DateTime(2025, 2, 29), std::out_of_range);
    // The default date is the earliest one, so a single step back leaves the range.
    EXPECT_THROW(DateTime() - TimeSpan{1}, std::out_of_range);
    EXPECT_THROW(DateTime(2026, 1, 1) + TimeSpan{INT64_MAX}, std::out_of_range);
}

TEST_F(ClockTest, DatesSurviveTheirText) {
    Clock::source(std::make_shared<SummerTime>());
    // Text ending in Z stays universal. Text with an offset becomes local: 10:00 at +00:00 is
    // 12:00 in July here, and is written with +02:00. Text with neither is written back without a
    // zone.
    const struct {
        const char* text;
        DateTime date;
        const char* again;
    } cases[] = {
        {"2026-07-01T10:00:00Z", DateTime(2026, 7, 1, 10), "2026-07-01T10:00:00Z"},
        {"2026-07-01T10:00:00+00:00", DateTime(2026, 7, 1, 12), "2026-07-01T12:00:00+02:00"},
        {"2026-07-01 10:00:00.25", DateTime(2026, 7, 1, 10, 0, 0, 250), "2026-07-01T10:00:00.25"},
        {"2026-07-01", DateTime(2026, 7, 1), "2026-07-01T00:00:00"},
    };
    for (const auto& each : cases) {
        const auto date = DateTime::parse(each.text);
        // Has to stop the test, since the date is dereferenced next.
        ASSERT_TRUE(date) << each.text;
        EXPECT_EQ(*date, each.date) << each.text;
        EXPECT_EQ(date->text(), each.again);
    }
    for (const char* wrong :
         {"", "2026-13-01", "2026-07-01T25:00:00", "2026-07-01T10:00:00x", "01/07/2026"}) {
        EXPECT_FALSE(DateTime::parse(wrong)) << wrong;
    }
}

TEST_F(ClockTest, TheOffsetIsThatOfTheDate) {
    Clock::source(std::make_shared<SummerTime>());
    const auto local = [](auto... parts) { return DateTime(parts...).withKind(DateKind::Local); };
    EXPECT_EQ(local(2026, 1, 15, 12).toUniversal(), DateTime(2026, 1, 15, 11));
    EXPECT_EQ(local(2026, 7, 15, 12).toUniversal(), DateTime(2026, 7, 15, 10));
    // The first local hour after the jump from 2:00 to 3:00.
    EXPECT_EQ(local(2026, 3, 29, 3).toUniversal(), DateTime(2026, 3, 29, 1));
    // Still summer: two hours back is 23:59 the day before. Taking 1:59 for universal time would
    // pick the winter offset and give 0:59.
    EXPECT_EQ(local(2026, 10, 25, 1, 59).toUniversal(), DateTime(2026, 10, 24, 23, 59));
    EXPECT_EQ(DateTime(2026, 3, 29, 1).toLocal(), DateTime(2026, 3, 29, 3));
}

TEST_F(ClockTest, OnlyTheUnscaledDeltaTellsOfTimeAway) {
    const auto source = std::make_shared<SteppedClock>(DateTime(2026, 1, 1), TimeSpan::ofHours(1));
    Clock::source(source);
    Clock::timeScale(0.5f);
    Clock::beginFrame(0.1);
    EXPECT_FLOAT_EQ(Clock::delta(), 0.05f);
    Clock::rest(60);
    Clock::beginFrame(0.5);
    // Half of 0.5 would be 0.25, so the scaled delta is capped, while the unscaled one counts the
    // whole rest of 60 seconds.
    EXPECT_FLOAT_EQ(Clock::delta(), 0.1f);
    EXPECT_FLOAT_EQ(Clock::unscaledDelta(), 60.5f);
    // One hour of offset, 60 seconds of rest and frames of 0.1 and 0.5 seconds.
    EXPECT_EQ(Clock::now(), DateTime(2026, 1, 1, 1, 1, 0, 600));
}
