// Texts from numbers, spans and dates, and back; always the same, whatever the device's language.
//
//     format("{0}/{1}", found, all)          "3/12"
//     format("{0:00.000} s", 7.5)            "07.500 s"
//     format("{0:mm\\:ss}", span)            "04:59"
//     toText(12500, "# ###")                 "12 500"
//     toText(change, "+0;-#")                "+5", "-5", "+0"
//
// Number patterns: 0 a digit or a zero, # a digit or nothing, "." the point, "," groups of three, % times a
// hundred, E0 an exponent; after ";" stand the patterns for negative numbers and for zero. \ and quotes keep
// what follows as it is. Short forms: D2, N0, F1, G, P0, X4. Halves round away from zero.
// Spans: d hh mm ss fff; dates: yyyy MM MMM MMMM dd ddd HH hh mm ss fff tt zzz, each alone after a %.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/clock.h"
#include "engine/base/math.h"

class FormatArgument {
public:
    enum Kind : std::uint8_t { None, Integer, Unsigned, Real, ShortReal, Text, Bool, Span, Date };

    FormatArgument() : kind_(None), integer_(0) {}
    FormatArgument(bool value) : kind_(Bool), integer_(value) {}
    FormatArgument(int value) : kind_(Integer), integer_(value) {}
    FormatArgument(long value) : kind_(Integer), integer_(value) {}
    FormatArgument(long long value) : kind_(Integer), integer_(value) {}
    FormatArgument(unsigned value) : kind_(Unsigned), integer_(value) {}
    FormatArgument(unsigned long value) : kind_(Unsigned), integer_(std::int64_t(value)) {}
    FormatArgument(unsigned long long value) : kind_(Unsigned), integer_(std::int64_t(value)) {}
    FormatArgument(float value) : kind_(ShortReal), real_(value) {}
    FormatArgument(double value) : kind_(Real), real_(value) {}
    FormatArgument(const char* value) : kind_(Text), text_(value) {}
    FormatArgument(std::string_view value) : kind_(Text), text_(value) {}
    FormatArgument(const std::string& value) : kind_(Text), text_(value) {}
    FormatArgument(TimeSpan value) : kind_(Span), integer_(value.ticks) {}
    FormatArgument(DateTime value) : kind_(Date), dateKind_(value.kind()), integer_(value.ticks()) {}

    Kind kind() const { return kind_; }
    std::string text(std::string_view pattern) const;

private:
    Kind kind_;
    DateKind dateKind_ = DateKind::Unspecified;
    union {
        std::int64_t integer_;
        double real_;
        std::string_view text_;
    };
};

// A place that names an argument which isn't there stays as it is written; {{ and }} are braces. A width
// after a comma fills up with spaces, on the left or, when negative, on the right: "{0,5:0.0}".
std::string format(std::string_view pattern, const FormatArgument& a = {}, const FormatArgument& b = {},
                   const FormatArgument& c = {}, const FormatArgument& d = {}, const FormatArgument& e = {},
                   const FormatArgument& f = {});
std::string toText(const FormatArgument& value, std::string_view pattern = {});

// The names that MMMM and MMM write, English until the game's language says otherwise.
void monthNames(const std::array<std::string, 12>& full, const std::array<std::string, 12>& brief);

// The whole text, spaces around it allowed; none when it says anything else or doesn't fit.
std::optional<std::int64_t> parseInteger(std::string_view text);
std::optional<double> parseNumber(std::string_view text);

// "#17465C", or "#17465C80" when it isn't opaque. Reading takes 3, 4, 6 or 8 digits, "#" or not.
std::string toHex(const Color& color);
std::optional<Color> parseColor(std::string_view text);
