// Time: spans, dates, and the one clock that everything reads.
//
// Spans and dates count 100-nanosecond ticks, dates from the first day of year 1. A date says whether it is
// meant in universal time, in the local time of the device, or leaves that open; comparing and subtracting
// look at the ticks alone. The frame's figures stand still during a frame. The scaled delta is never more
// than 0.1 s, so nothing leaps after a hitch; the unscaled one tells the truth, also about time spent away.
#pragma once

#include <compare>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/json.h"

struct TimeSpan {
    std::int64_t ticks = 0;

    static constexpr std::int64_t Second = 10'000'000, Minute = 60 * Second, Hour = 60 * Minute,
                                  Day = 24 * Hour;

    static TimeSpan ofSeconds(double seconds);
    static TimeSpan ofMinutes(double minutes) { return ofSeconds(minutes * 60); }
    static TimeSpan ofHours(double hours) { return ofSeconds(hours * 3600); }
    static TimeSpan ofDays(double days) { return ofSeconds(days * 86400); }

    // The parts of the span, as a countdown shows them; negative in a negative span.
    constexpr int days() const { return int(ticks / Day); }
    constexpr int hours() const { return int(ticks / Hour % 24); }
    constexpr int minutes() const { return int(ticks / Minute % 60); }
    constexpr int seconds() const { return int(ticks / Second % 60); }
    constexpr int milliseconds() const { return int(ticks / (Second / 1000) % 1000); }
    // The whole span in one unit.
    constexpr double totalDays() const { return double(ticks) / Day; }
    constexpr double totalHours() const { return double(ticks) / Hour; }
    constexpr double totalMinutes() const { return double(ticks) / Minute; }
    constexpr double totalSeconds() const { return double(ticks) / Second; }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    constexpr TimeSpan operator-() const { return {-ticks}; }
};
constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.ticks + b.ticks}; }
constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.ticks - b.ticks}; }

enum class DateKind : std::uint8_t { Unspecified, Universal, Local };

class DateTime {
public:
    constexpr DateTime() = default;  // the first instant of year 1
    constexpr explicit DateTime(std::int64_t ticks, DateKind kind = DateKind::Unspecified)
        : ticks_(ticks), kind_(kind) {}
    // Throws std::out_of_range for a day that no calendar has.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0,
             DateKind kind = DateKind::Unspecified);
    static DateTime ofUnixSeconds(double seconds);  // universal
    static int daysInMonth(int year, int month);

    constexpr std::int64_t ticks() const { return ticks_; }
    constexpr DateKind kind() const { return kind_; }
    constexpr DateTime withKind(DateKind kind) const { return DateTime(ticks_, kind); }

    int year() const;
    int month() const;                                                                 // 1 to 12
    int day() const;                                                                   // 1 to 31
    constexpr int dayOfWeek() const { return int((ticks_ / TimeSpan::Day + 1) % 7); }  // 0 is Sunday
    constexpr int hour() const { return timeOfDay().hours(); }
    constexpr int minute() const { return timeOfDay().minutes(); }
    constexpr int second() const { return timeOfDay().seconds(); }
    constexpr int millisecond() const { return timeOfDay().milliseconds(); }
    constexpr TimeSpan timeOfDay() const { return {ticks_ % TimeSpan::Day}; }
    constexpr DateTime date() const { return DateTime(ticks_ - ticks_ % TimeSpan::Day, kind_); }

    DateTime addDays(double days) const { return *this + TimeSpan::ofDays(days); }
    DateTime addMonths(int months) const;  // the last day of a month stays within the month

    // With the device's offset at that very date. An open date counts as local here and as universal there.
    DateTime toUniversal() const;
    DateTime toLocal() const;
    // Seconds since 1970 by the ticks alone; convert a local date first.
    double unixSeconds() const;

    // ISO 8601: "2026-03-01T09:30:00Z"; a local date with its offset, an open one with none.
    std::string text() const;
    static std::optional<DateTime> parse(std::string_view text);
    static DateTime fromJson(const Json& json);
    Json toJson() const;

    // By the ticks alone. Leaving the calendar throws std::out_of_range.
    constexpr bool operator==(const DateTime& other) const { return ticks_ == other.ticks_; }
    constexpr auto operator<=>(const DateTime& other) const { return ticks_ <=> other.ticks_; }
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    constexpr TimeSpan operator-(const DateTime& other) const { return {ticks_ - other.ticks_}; }
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }

private:
    std::int64_t ticks_ = 0;
    DateKind kind_ = DateKind::Unspecified;
};

// Where the clock gets the world's time from: the device, unless a test brings its own.
class ClockSource {
public:
    virtual ~ClockSource() = default;
    virtual double monotonicSeconds() const;  // goes on while the machine sleeps
    virtual DateTime utcNow() const;
    virtual TimeSpan zoneOffset(DateTime universal) const;
    virtual double takeSleep();  // how long the machine has slept since the last call
    virtual void frameTook(double) {}

private:
    static double sleptSinceBoot();
    double slept_ = sleptSinceBoot();
};

// A source that stands still but for the frames, for tests.
class SteppedClock final : public ClockSource {
public:
    explicit SteppedClock(DateTime utc, TimeSpan offset = {}) : utc(utc), offset(offset) {}
    double monotonicSeconds() const override { return seconds; }
    DateTime utcNow() const override { return utc; }
    TimeSpan zoneOffset(DateTime) const override { return offset; }
    void frameTook(double frameSeconds) override {
        seconds += frameSeconds;
        utc += TimeSpan::ofSeconds(frameSeconds);
    }
    void sleep(double sleepSeconds) {
        frameTook(sleepSeconds);
        slept += sleepSeconds;
    }
    double takeSleep() override { return std::exchange(slept, 0); }

    DateTime utc;
    TimeSpan offset;
    double seconds = 0, slept = 0;
};

class Clock {
public:
    // The frame's own figures, in seconds.
    static float delta();  // scaled
    static float unscaledDelta();
    static double time();  // scaled, since the start
    static double unscaledTime();
    static std::int64_t frame();
    static float timeScale();
    static void timeScale(float scale);

    // These go on during a frame.
    static double monotonicSeconds();
    static DateTime utcNow();
    static DateTime now();  // local
    // What local time is ahead of universal time at that date.
    static TimeSpan zoneOffset(DateTime date);

    // None: the device's.
    static void source(std::shared_ptr<ClockSource> source);

    // For the frame: a new one begins, this long after the last one. Time in which the game rested is kept
    // for the next frame's unscaled delta.
    static void beginFrame(double seconds);
    static void rest(double seconds);
    // Whether the machine has slept since the last look. If so, the date is that at which the sleep began,
    // until wakeUp() makes a rest of it.
    static bool lookForSleep();
    static void wakeUp();
    static void restart();  // all figures back to zero, the time scale to one
};
