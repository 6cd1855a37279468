/*
 * Checks how numbers, time spans and dates are written by pattern, how format() fills places in a
 * text, and how numbers and colours are read back. The expected texts fix the rounding, the
 * default forms and what happens to input that doesn't fit.
 */
#include "engine/base/format.h"

namespace {

const TimeSpan Span{1 * TimeSpan::Day + 2 * TimeSpan::Hour + 5 * TimeSpan::Minute + 9 * TimeSpan::Second};
const DateTime Date(2026, 3, 7, 15, 4, 5, 60);

struct Case {
    FormatArgument value;
    const char* pattern;
    const char* text;
};

}  // namespace

TEST(Format, WritesEachPatternAsExpected) {
    // Halves round away from zero: 2.5 gives 3 and -2.5 gives -3. The section after the semicolon
    // is chosen by the rounded value, so -0.4 becomes "+0". Two commas divide by a million,
    // turning 12345678 into 12.3. An empty pattern asks for the default form.
    const Case cases[] = {
        {7.5, "00.000", "07.500"},
        {1500, "# ###", "1 500"},
        {999, "# ###", " 999"},
        {1234567, "# ###", "1234 567"},
        {5, "+0;-#", "+5"},
        {-5, "+0;-#", "-5"},
        {0, "+0;-#", "+0"},
        {-0.4, "+0;-#", "+0"},
        {1234567.891, "#,##0.##", "1,234,567.89"},
        {0.5, "#.##", ".5"},
        {12.3, ".00", "12.30"},
        {2.5, "0", "3"},
        {-2.5, "0", "-3"},
        {999.995, "0.00", "1000.00"},
        {0.125f, "0%", "13%"},
        {12345678, "0,,.0 'M'", "12.3 M"},
        {42, "\\#0 \"pts\"", "#42 pts"},
        {0.0001234, "0.0E+00", "1.2E-04"},
        {-7, "D3", "-007"},
        {1234.5, "N0", "1,235"},
        {3.14159, "n2", "3.14"},
        {255, "X4", "00FF"},
        {0.1f, "", "0.1"},
        {1e21, "", "1E+21"},
        {1e15, "G", "1E+15"},
        {INT64_MIN, "", "-9223372036854775808"},
        {-0.0, "", "0"},
        {Span, "", "1.02:05:09"},
        {Span, "hh\\:mm\\:ss", "02:05:09"},
        {Span, "%d", "1"},
        {-Span, "mm\\:ss", "05:09"},
        {Date, "", "2026-03-07T15:04:05.06"},
        {Date, "MMMM dd", "March 07"},
        {Date, "ddd d MMM yy, h:mm tt", "Sat 7 Mar 26, 3:04 PM"},
        {Date, "yyyyMMddHHmmssfff", "20260307150405060"},
    };
    for (const Case& each : cases) EXPECT_EQ(toText(each.value, each.pattern), each.text) << each.pattern;
}

TEST(Format, ComposesTextsAndLeavesUnknownPlacesAlone) {
    // Doubled braces stand for single ones, so the innermost pair is the place and 3 comes out as
    // {03}.
    EXPECT_EQ(format("{0}/{1} {{{0:00}}}", 3, 12), "3/12 {03}");
    EXPECT_EQ(format("{0:%d}d {0:hh}h", Span), "1d 02h");
    // A positive width aligns to the right and a negative one to the left.
    EXPECT_EQ(format("[{0,5:0.0}|{1,-3}]", 2.25, "a"), "[  2.3|a  ]");
    EXPECT_EQ(format("{1} {x} {0", "a"), "{1} {x} {0");
    // Inserted text isn't searched for places again.
    EXPECT_EQ(format("{0}", "{0}"), "{0}");
}

TEST(Format, ReadsOnlyWhatIsWhollyANumberOrColour) {
    EXPECT_EQ(parseInteger(" +42 "), 42);
    EXPECT_EQ(parseNumber("-1.5e3"), -1500);
    // The last one has too many digits for 64 bits and is refused, not cut down.
    for (const char* wrong : {"", "4 2", "1,5", "+-3", "0x10", "99999999999999999999"}) {
        EXPECT_FALSE(parseInteger(wrong)) << wrong;
    }
    EXPECT_EQ(parseColor("#17465c"), Color::hex(0x17465c));
    // The # may be missing, and each of three digits counts double.
    EXPECT_EQ(parseColor("f00"), Color::hex(0xff0000));
    // An alpha of 0.5 is 127.5 of 255, rounded up to 128, which is 80 in hex.
    EXPECT_EQ(toHex(Color::hex(0x17465c, 0.5f)), "#17465C80");
    EXPECT_FALSE(parseColor("#12345"));
    EXPECT_FALSE(parseColor("#xyzxyz"));
}
