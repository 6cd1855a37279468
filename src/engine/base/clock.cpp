/*
 * Converts between ticks and calendar dates with std::chrono, reads and writes dates as text, and
 * keeps the figures of the running frame. Date sums pass through inCalendar(), so a result outside
 * the calendar throws instead of being stored. The clock's functions share one record of figures
 * and one replaceable source of time. Rests and sleeps are collected in that record until
 * beginFrame() turns them into the next frame's unscaled delta.
 */
#include "engine/base/clock.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <cmath>
#include <ctime>
#include <stdexcept>

#include "engine/base/format.h"

using std::chrono::sys_days;
using std::chrono::year_month_day;

static constexpr std::int64_t LastTick = 3'155'378'975'999'999'999;  // of the year 9999
// The days from the first day of year 1 to 1970, where std::chrono's sys_days begin. Every step
// between ticks and calendar adds or subtracts it.
static constexpr std::int64_t UnixStart = 719'162 * TimeSpan::Day;

// --- spans ---

TimeSpan TimeSpan::ofSeconds(double seconds) {
    const double ticks = std::round(seconds * double(Second));
    // NaN has to go first: it would fail both comparisons below and reach the cast, which is
    // undefined for it. The limits lie just inside 64 bits, and the lower one is -INT64_MAX so
    // that the span can still be negated.
    if (std::isnan(ticks)) return {};
    return {ticks >= 9.2e18 ? INT64_MAX : ticks <= -9.2e18 ? -INT64_MAX : std::int64_t(ticks)};
}

// The text is read from its front; a number that isn't there is -1.
static int readDigits(std::string_view& text, std::size_t least, std::size_t most) {
    int value = 0;
    std::size_t count = 0;
    while (count < most && count < text.size() && text[count] >= '0' && text[count] <= '9') {
        value = value * 10 + (text[count++] - '0');
    }
    // Too few digits leave the text as it was; only a number that counts is cut off.
    if (count < least) return -1;
    text.remove_prefix(count);
    return value;
}

static bool skip(std::string_view& text, char expected) {
    if (text.empty() || text.front() != expected) return false;
    text.remove_prefix(1);
    return true;
}

static int readAfter(char mark, std::string_view& text) {
    return skip(text, mark) ? readDigits(text, 2, 2) : -1;
}

// Ticks: ".5" are 5,000,000. Digits beyond the seventh don't count.
static int readFraction(std::string_view& text) {
    if (!skip(text, '.')) return 0;
    const std::size_t before = text.size();
    int ticks = readDigits(text, 1, 7);
    // Fills up to seven digits: ".5" has read one, so 5 is multiplied six times by ten. Zero and
    // the -1 of a missing number skip this.
    for (std::size_t count = before - text.size(); ticks > 0 && count < 7; ++count) ticks *= 10;
    while (ticks >= 0 && readDigits(text, 1, 1) >= 0) continue;
    return ticks;
}

// --- dates ---

static year_month_day calendar(std::int64_t ticks) {
    // Division rounds towards zero, so a time before 1970 with a part of a day left needs one day
    // less. One tick before 1970 gives 0 - 1 = -1, the last day of 1969.
    return sys_days(
        std::chrono::days((ticks - UnixStart) / TimeSpan::Day - ((ticks - UnixStart) % TimeSpan::Day < 0)));
}

static std::int64_t inCalendar(std::int64_t ticks) {
    if (ticks < 0 || ticks > LastTick) throw std::out_of_range("A date lies outside the years 1 to 9999");
    return ticks;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond,
                   DateKind kind)
    : kind_(kind) {
    const year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                              std::chrono::day(unsigned(day))};
    const auto isIn = [](int value, int end) { return value >= 0 && value < end; };
    // The calendar type holds impossible days such as 30 February until ok() is asked. Years need
    // their own check, as std::chrono also knows those below 1.
    if (!date.ok() || year < 1 || year > 9999 || !isIn(hour, 24) || !isIn(minute, 60) || !isIn(second, 60) ||
        !isIn(millisecond, 1000)) {
        throw std::out_of_range("There is no such date or time of day");
    }
    ticks_ = UnixStart + sys_days(date).time_since_epoch().count() * TimeSpan::Day + hour * TimeSpan::Hour +
             minute * TimeSpan::Minute + second * TimeSpan::Second + millisecond * (TimeSpan::Second / 1000);
}

DateTime DateTime::ofUnixSeconds(double seconds) {
    return DateTime(UnixStart, DateKind::Universal) + TimeSpan::ofSeconds(seconds);
}

int DateTime::daysInMonth(int year, int month) {
    using namespace std::chrono;
    return int(unsigned((std::chrono::year(year) / std::chrono::month(unsigned(month)) / last).day()));
}

int DateTime::year() const { return int(calendar(ticks_).year()); }
int DateTime::month() const { return int(unsigned(calendar(ticks_).month())); }
int DateTime::day() const { return int(unsigned(calendar(ticks_).day())); }

DateTime DateTime::addMonths(int months) const {
    const year_month_day date = calendar(ticks_);
    // Months are counted through from year 0, with January as 0. 31 January 2024 plus one month is
    // 2024 * 12 + 0 + 1 = 24289, which splits into year 2024 and month 2; the day then shrinks
    // from 31 to 29.
    const int count = int(date.year()) * 12 + int(unsigned(date.month())) - 1 + months;
    if (count < 12 || count >= 120'000) throw std::out_of_range("A date lies outside the years 1 to 9999");
    const int year = count / 12, month = count % 12 + 1;
    const int day = std::min(int(unsigned(date.day())), daysInMonth(year, month));
    return DateTime(DateTime(year, month, day).ticks_ + timeOfDay().ticks, kind_);
}

DateTime DateTime::operator+(TimeSpan span) const {
    std::int64_t sum = 0;
    // An overflowing sum becomes -1, which inCalendar() refuses like any other date outside.
    if (__builtin_add_overflow(ticks_, span.ticks, &sum)) sum = -1;
    return DateTime(inCalendar(sum), kind_);
}

DateTime DateTime::toUniversal() const {
    if (kind_ == DateKind::Universal) return *this;
    // An open date is marked as local before the offset is looked up, because zoneOffset() reads
    // the ticks according to their kind. The shift keeps the old kind, so the new one is set last.
    return (*this - Clock::zoneOffset(withKind(DateKind::Local))).withKind(DateKind::Universal);
}

DateTime DateTime::toLocal() const {
    if (kind_ == DateKind::Local) return *this;
    return (*this + Clock::zoneOffset(withKind(DateKind::Universal))).withKind(DateKind::Local);
}

double DateTime::unixSeconds() const { return double(ticks_ - UnixStart) / TimeSpan::Second; }

std::string DateTime::text() const {
    std::string text = toText(*this, "yyyy-MM-dd'T'HH:mm:ss");
    if (ticks_ % TimeSpan::Second) {
        // Seven digits are written and the zeros at the end cut: half a second becomes ".5". Some
        // digit other than zero remains, as the remainder isn't zero.
        text += toText(*this, "'.'fffffff");
        text.erase(text.find_last_not_of('0') + 1);
    }
    if (kind_ == DateKind::Universal) text += 'Z';
    if (kind_ == DateKind::Local) text += toText(*this, "zzz");
    return text;
}

// Numbers that are missing make a date that no calendar has.
std::optional<DateTime> DateTime::parse(std::string_view text) try {
    // Each of these calls cuts its part off the text, so their order matters; declarations in one
    // line run from left to right.
    const int year = readDigits(text, 4, 4), month = readAfter('-', text), day = readAfter('-', text);
    if (text.empty()) return DateTime(year, month, day);
    if (!skip(text, 'T') && !skip(text, ' ')) return {};
    const int hour = readDigits(text, 2, 2), minute = readAfter(':', text);
    // Seconds may be left out, but a colon without two digits after it gives -1, and the
    // constructor throws.
    const int second = text.starts_with(':') ? readAfter(':', text) : 0;
    const int fraction = readFraction(text);
    const DateTime date = DateTime(year, month, day, hour, minute, second) + TimeSpan{fraction};
    if (fraction < 0) return {};
    if (text.empty()) return date;
    if (text == "Z" || text == "z") return date.withKind(DateKind::Universal);

    // "+02:00", "+0200" and "+02" are all read. Without a sign the text is refused below.
    const int sign = skip(text, '+') ? 1 : skip(text, '-') ? -1 : 0;
    const int hours = readDigits(text, 2, 2);
    skip(text, ':');
    const int minutes = text.empty() ? 0 : readDigits(text, 2, 2);
    if (!sign || hours < 0 || minutes < 0 || !text.empty()) return {};
    const TimeSpan offset{sign * (hours * TimeSpan::Hour + minutes * TimeSpan::Minute)};
    // An offset says how far the written time is ahead, so it is subtracted: 09:30 at +02:00 is
    // 07:30 universal. The result is then told in the device's own zone, and the written offset
    // isn't kept.
    return (date - offset).withKind(DateKind::Universal).toLocal();
} catch (const std::out_of_range&) {
    return {};
}

DateTime DateTime::fromJson(const Json& json) {
    // Null becomes the first instant of year 1, the same as a default date.
    if (json.isNull()) return {};
    if (const auto date = parse(json.asText())) return *date;
    throw JsonError("\"" + json.asText() + "\" is no date");
}
Json DateTime::toJson() const { return text(); }

// --- the device's time ---

static double secondsOf(clockid_t clock) {
    std::timespec time{};
    ::clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

double ClockSource::monotonicSeconds() const { return secondsOf(CLOCK_BOOTTIME); }

// A machine that sleeps stops the second of these clocks. A changed date moves neither.
double ClockSource::sleptSinceBoot() { return secondsOf(CLOCK_BOOTTIME) - secondsOf(CLOCK_MONOTONIC); }

double ClockSource::takeSleep() {
    constexpr double Shortest = 1;  // some time passes between the two looks, too
    const double slept = sleptSinceBoot() - slept_;
    // A shorter difference isn't added to slept_, so it stays open: two sleeps of 0.6 s are
    // reported together as 1.2 s.
    if (slept < Shortest) return 0;
    slept_ += slept;
    return slept;
}

DateTime ClockSource::utcNow() const {
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, TimeSpan::Second>>;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return DateTime(UnixStart + std::chrono::duration_cast<Ticks>(now).count(), DateKind::Universal);
}

TimeSpan ClockSource::zoneOffset(DateTime universal) const {
    const std::time_t seconds = (universal.ticks() - UnixStart) / TimeSpan::Second;
    std::tm local{};
    // The offset is the one in force at that instant, summer time included. If the conversion
    // fails, it is zero.
    if (!localtime_r(&seconds, &local)) return {};
    return {local.tm_gmtoff * TimeSpan::Second};
}

// --- the clock ---

namespace {

// rested and asleep are seconds still waiting to be handed on; the others are what the frame
// shows. Sums are doubles, so that small deltas still count after a long run.
struct Figures {
    double time = 0, unscaledTime = 0, rested = 0, asleep = 0;
    float delta = 0, unscaledDelta = 0, scale = 1;
    std::int64_t frame = 0;
} figures;

std::shared_ptr<ClockSource> clockSource = std::make_shared<ClockSource>();

}  // namespace

float Clock::delta() { return figures.delta; }
float Clock::unscaledDelta() { return figures.unscaledDelta; }
double Clock::time() { return figures.time; }
double Clock::unscaledTime() { return figures.unscaledTime; }
std::int64_t Clock::frame() { return figures.frame; }
float Clock::timeScale() { return figures.scale; }
void Clock::timeScale(float scale) { figures.scale = std::max(scale, 0.f); }

double Clock::monotonicSeconds() { return clockSource->monotonicSeconds(); }
// While a sleep is pending its length is taken off, which holds the date at the moment the sleep
// began.
DateTime Clock::utcNow() { return clockSource->utcNow() - TimeSpan::ofSeconds(figures.asleep); }
DateTime Clock::now() { return utcNow().toLocal(); }

// A local time that the clocks skip in spring, or pass twice in autumn, counts with the smaller offset.
TimeSpan Clock::zoneOffset(DateTime date) {
    if (date.kind() == DateKind::Universal) return clockSource->zoneOffset(date);
    const TimeSpan before =
        clockSource->zoneOffset(DateTime(std::max<std::int64_t>(0, date.ticks() - TimeSpan::Day)));
    const TimeSpan after =
        clockSource->zoneOffset(DateTime(std::min(LastTick, date.ticks() + TimeSpan::Day)));
    // An offset fits if the universal time it leads to really has that offset. With +1 h before
    // and +2 h after a spring change at 02:00, 12:00 that day fits only +2 h. The skipped 02:30
    // fits neither, and a 02:30 passed twice in autumn fits both; these take the smaller.
    const auto fits = [&](TimeSpan offset) {
        return clockSource->zoneOffset(
                   DateTime(std::clamp<std::int64_t>(date.ticks() - offset.ticks, 0, LastTick))) == offset;
    };
    const TimeSpan smaller = std::min(before, after), larger = std::max(before, after);
    return fits(smaller) || !fits(larger) ? smaller : larger;
}

void Clock::source(std::shared_ptr<ClockSource> source) {
    clockSource = source ? std::move(source) : std::make_shared<ClockSource>();
}

void Clock::beginFrame(double seconds) {
    clockSource->frameTook(seconds);
    // Rested time is used up here, so it counts in one frame only. A negative length counts as
    // zero.
    seconds = std::max(0., seconds + std::exchange(figures.rested, 0));
    figures.unscaledDelta = float(seconds);
    // The cap comes after scaling: a frame of 0.5 s at scale 1 has an unscaled delta of 0.5 and a
    // delta of 0.1. The scaled time grows by the capped value and so stays the sum of the deltas.
    figures.delta = float(std::min(seconds * figures.scale, 0.1));
    figures.unscaledTime += seconds;
    figures.time += figures.delta;
    ++figures.frame;
}

void Clock::rest(double seconds) {
    clockSource->frameTook(seconds);
    figures.rested += seconds;
}

bool Clock::lookForSleep() {
    // The number is replaced, not added to, so wakeUp() has to take a found sleep before the next
    // look.
    figures.asleep = clockSource->takeSleep();
    return figures.asleep > 0;
}

// From here the date jumps to the present, and the sleep reaches the next frame's unscaled delta.
void Clock::wakeUp() { figures.rested += std::exchange(figures.asleep, 0); }

// Pending rest and sleep are dropped too; the source stays.
void Clock::restart() { figures = {}; }
