/*
 * Writes numbers, spans, dates and composed texts by patterns, and reads numbers and colors back.
 * format() finds the places in braces and has FormatArgument::text() fill each one. Numbers first
 * become a Decimal, so rounding works on the digits a reader would see; then shortForm() gets the
 * pattern, and what it declines goes to custom(), which picks a section, measures it with study()
 * and writes it with fill(). Spans and dates share fields(), which hands runs of one letter to a
 * callback. The only state kept between calls is the table of month names.
 */
#include "engine/base/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

namespace {

// --- numbers ---

// A number as people write it: 0.digits times ten to the `point`. No zeros at either end; none at all is 0.
struct Decimal {
    bool isNegative = false;
    // 12.5 is "125" with point 2, and 0.05 is "5" with point -1.
    std::string digits;
    int point = 0;

    bool isZero() const { return digits.empty(); }
    char at(int place) const {  // 0 is the first digit before the point, -1 the first after it
        // For 12.5, place 0 gives index 1, the '2', and place -1 gives index 2, the '5'. Places
        // beyond the digits on either side read as '0', so callers may ask for any.
        const int index = point - 1 - place;
        return index >= 0 && index < int(digits.size()) ? digits[std::size_t(index)] : '0';
    }

    void trim() {
        // With nothing but zeros the search gives npos, and npos + 1 is 0, so the whole text goes.
        digits.erase(digits.find_last_not_of('0') + 1);
        const std::size_t zeros = std::min(digits.find_first_not_of('0'), digits.size());
        digits.erase(0, zeros);
        // Zeros cut in front move the point: "05" with point 3 becomes "5" with point 2, still 50.
        // Zeros cut at the end don't.
        point = digits.empty() ? 0 : point - int(zeros);
    }

    // Halves away from zero.
    void round(int decimals) {
        // How many digits survive. It is 0 when the first digit alone decides, as for 0.05 with
        // one decimal, which gives 0.1; below 0 the number is too small and becomes zero.
        const int kept = point + decimals;
        if (kept >= int(digits.size())) return;
        const bool isUp = kept >= 0 && digits[std::size_t(kept)] >= '5';
        digits.resize(std::size_t(std::max(kept, 0)));
        if (isUp) {
            // The zero in front catches the carry, so the loop below stops inside the text. 9.96
            // with one decimal: "99" becomes "099", then "100" with point 2, which trim() makes
            // "1", the number 10.
            digits.insert(digits.begin(), '0');
            ++point;
            std::size_t i = digits.size() - 1;
            while (digits[i] == '9') digits[i--] = '0';
            ++digits[i];
        }
        trim();
    }
};

// Takes size and sign apart, so the lowest 64-bit integer fits as well. Zero ends up with no
// digits and point 0.
Decimal decimal(std::uint64_t value, bool isNegative) {
    Decimal result{isNegative, std::to_string(value)};
    result.point = int(result.digits.size());
    result.trim();
    return result;
}

// The shortest digits that mean this very number.
template <class Real>
Decimal decimal(Real value) {
    // Needs a finite value, since the text of an infinity or NaN has no exponent to find. 12.5 is
    // written "1.25e+01": the digits are "125", and exponent 1 makes the point 2. The zeros that
    // fill the array end the text for atoi().
    char text[40] = {};
    const auto end =
        std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr;
    const std::string_view all(text, std::size_t(end - text));
    const std::size_t exponent = all.find('e');
    Decimal result{std::signbit(value), std::string(all.substr(0, exponent))};
    std::erase(result.digits, '.');
    result.point = std::atoi(all.data() + exponent + 1) + 1;
    result.trim();
    return result;
}

// With exactly so many decimals.
std::string fixed(Decimal number, int decimals, bool hasGroups = false) {
    number.round(decimals);
    // A number that was rounded to zero loses its minus: -0.04 with one decimal is "0.0".
    std::string text = number.isNegative && !number.isZero() ? "-" : "";
    // Starts at place 0 or higher, so 0.5 keeps the zero before its point. at() supplies zeros for
    // decimals the number doesn't have.
    for (int place = std::max(number.point, 1) - 1; place >= -decimals; --place) {
        if (place == -1) text += '.';
        text += number.at(place);
        if (hasGroups && place > 0 && place % 3 == 0) text += ',';
    }
    return text;
}

std::string exponential(Decimal number, int decimals, std::string_view mark, int exponentDigits,
                        bool hasPlus) {
    // Leaves one digit before the point: 12345 has point 5, so the exponent is 4 and the rest is
    // 1.2345. This comes before rounding because the decimals are counted in that rest.
    const int exponent = number.isZero() ? 0 : number.point - 1;
    number.point -= exponent;
    number.round(decimals);
    std::string text = fixed(number, decimals);
    std::string power = std::to_string(std::abs(exponent));
    power.insert(0, std::size_t(std::max(0, exponentDigits - int(power.size()))), '0');
    return text + std::string(mark) + (exponent < 0 ? "-" : hasPlus ? "+" : "") + power;
}

std::string general(const Decimal& number) {
    const int decimals = std::max(0, int(number.digits.size()) - number.point);
    // 0.00001 has point -4 and is written out, while 0.000001 has point -5 and becomes "1E-06".
    // Upwards, fifteen digits before the point are the limit: ten to the 15th is "1E+15".
    if (number.isZero() || (number.point > -5 && number.point <= 15)) return fixed(number, decimals);
    return exponential(number, int(number.digits.size()) - 1, "E", 2, true);
}

// One of the patterns between semicolons, read before it is filled.
struct NumberPattern {
    std::string_view text;
    int whole = 0, decimals = 0;            // places for digits
    // Counted from the outermost 0 towards the point: "#0#" has three whole places and two least
    // ones, so 5 gives "05".
    int leastWhole = 0, leastDecimals = 0;  // of these, filled with zeros
    int scale = 0;                          // powers of ten
    bool hasGroups = false;
    int exponentDigits = 0;  // none: no exponent
};

// Steps over what is meant as it stands: \x, 'text' and "text". Gives that text, or nothing.
std::optional<std::string_view> literal(std::string_view pattern, std::size_t& i) {
    // Leaves i on the last character it used, so the caller's ++i goes on behind it. An empty pair
    // of quotes still gives a text, an empty one. A quote that isn't closed reaches to the end,
    // and a backslash at the very end counts as an ordinary character.
    const char c = pattern[i];
    if (c == '\\' && i + 1 < pattern.size()) return pattern.substr(++i, 1);
    if (c != '\'' && c != '"') return {};
    const std::size_t start = i + 1;
    i = std::min(pattern.find(c, start), pattern.size());
    return pattern.substr(start, i - start);
}

std::size_t exponentLength(std::string_view pattern, std::size_t i) {
    if (pattern[i] != 'E' && pattern[i] != 'e') return 0;
    std::size_t end = i + 1;
    if (end < pattern.size() && (pattern[end] == '+' || pattern[end] == '-')) ++end;
    const std::size_t digits = end;
    while (end < pattern.size() && pattern[end] == '0') ++end;
    // An E without a zero after it is no exponent but a plain letter.
    return end > digits ? end - i : 0;
}

NumberPattern study(std::string_view text) {
    NumberPattern result{text};
    bool isAfterPoint = false;
    int commas = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // Skipped, so a quoted 0 or % neither counts as a place nor scales.
        if (literal(text, i)) continue;
        if (const std::size_t length = exponentLength(text, i)) {
            result.exponentDigits =
                int(std::count(text.begin() + long(i), text.begin() + long(i + length), '0'));
            i += length - 1;
            continue;
        }
        const char c = text[i];
        if (c == '0' || c == '#') {
            if (isAfterPoint) {
                ++result.decimals;
                if (c == '0') result.leastDecimals = result.decimals;
            } else {
                // A comma means groups only once another digit follows it. Those still pending at
                // the end stand right before the point and scale instead: "0,," shows 12500000 as
                // "13".
                if (commas) result.hasGroups = true;
                commas = 0;
                ++result.whole;
                // After the first 0 each further place counts, even a #, because a zero to its
                // left is already written.
                if (c == '0' || result.leastWhole) ++result.leastWhole;
            }
        } else if (c == ',' && result.whole && !isAfterPoint) {
            ++commas;
        } else if (c == '.') {
            isAfterPoint = true;
        } else if (c == '%') {
            result.scale += 2;
        }
    }
    result.scale -= 3 * commas;  // right before the point they divide by a thousand
    return result;
}

// Expects the number already scaled and rounded for this pattern, and writes no minus of its own.
// It must read literals and commas just as study() did, or the places would no longer match.
std::string fill(const NumberPattern& pattern, const Decimal& number) {
    std::string text;
    const int digits = std::max(number.point, 0);
    int place = pattern.whole;  // of the last digit written
    bool isAfterPoint = false;
    const auto write = [&](int at) {
        text += number.at(at);
        if (pattern.hasGroups && at > 0 && at % 3 == 0) text += ',';
    };
    for (std::size_t i = 0; i < pattern.text.size(); ++i) {
        if (const auto plain = literal(pattern.text, i)) {
            text += *plain;
            continue;
        }
        const char c = pattern.text[i];
        if (c == '0' || c == '#') {
            --place;
            if (isAfterPoint) {
                // A # writes a decimal only while the number has digits left: "0.0##" shows 1.25
                // as "1.25" and 1 as "1.0".
                if (-place <= pattern.leastDecimals || -place <= int(number.digits.size()) - number.point)
                    write(place);
                continue;
            }
            // "# ###" has four places, so for 12500 the first writes the '1' of place 4 and then
            // its own '2', which gives "12 500".
            if (place == pattern.whole - 1) {  // the first place takes all digits that are too many
                for (int at = digits - 1; at > place; --at) write(at);
            }
            if (place < std::max(digits, pattern.leastWhole)) write(place);
        } else if (c == '.') {
            // Without places before the point, the whole digits are written here: ".00" shows 12.5
            // as "12.50".
            for (int at = digits - 1; !pattern.whole && at >= 0; --at) write(at);
            // The point is left out when no decimal follows: "0.##" shows 3 as "3".
            const bool hasDecimals = pattern.leastDecimals > 0 || int(number.digits.size()) > number.point;
            if (!isAfterPoint && pattern.decimals > 0 && hasDecimals) text += '.';
            isAfterPoint = true;
            place = 0;
        } else if (c != ',') {
            text += c;
        }
    }
    return text;
}

std::vector<std::string_view> sections(std::string_view pattern) {
    std::vector<std::string_view> result;
    std::size_t start = 0;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        // literal() runs first and moves past quoted text, so a semicolon in quotes doesn't split.
        // There is at least one section, if only an empty one.
        if (literal(pattern, i) || pattern[i] != ';') continue;
        result.push_back(pattern.substr(start, i - start));
        start = i + 1;
    }
    result.push_back(pattern.substr(start));
    return result;
}

std::string custom(const Decimal& number, std::string_view text) {
    const std::vector<std::string_view> all = sections(text);
    const auto rounded = [&](const NumberPattern& pattern) {
        Decimal result = number;
        // Zero has to keep point 0, because a moved point would count as whole digits.
        if (!result.isZero()) result.point += pattern.scale;
        result.round(pattern.decimals);
        return result;
    };
    // An empty second section doesn't count; the first then serves negative numbers too, with a
    // minus in front.
    const bool hasOwnNegative = number.isNegative && all.size() > 1 && !all[1].empty();
    NumberPattern pattern = study(all[hasOwnNegative ? 1 : 0]);
    // Only the decimals, the letter, the plus and the exponent's digits are taken from such a
    // pattern: "0.00E+00" shows 12345 as "1.23E+04". The number goes in unscaled and unrounded,
    // since exponential() rounds by itself.
    if (pattern.exponentDigits) {
        const std::size_t mark = pattern.text.find_first_of("Ee");
        const bool hasPlus = pattern.text.find('+', mark) == mark + 1;
        return exponential(number, pattern.decimals, pattern.text.substr(mark, 1), pattern.exponentDigits,
                           hasPlus);
    }
    Decimal value = rounded(pattern);
    // Decided after rounding: with "+0;-#", -0.4 rounds to zero by the second section, then is
    // written by the first as "+0", without a minus.
    if (value.isZero()) {  // what rounds to zero is shown as zero
        pattern = study(all[all.size() > 2 && !all[2].empty() ? 2 : 0]);
        return fill(pattern, {});
    }
    // A negative section brings its own sign, so the minus is added only where the first section
    // stands in.
    return (number.isNegative && !hasOwnNegative ? "-" : "") + fill(pattern, value);
}

// A letter with up to two digits: D4, N0, F1.
std::optional<std::string> shortForm(const Decimal& number, std::string_view pattern, std::int64_t bits) {
    // The pattern must not be empty; text() sees to that. Longer ones, and those with anything but
    // digits after the first character, are left to custom().
    if (pattern.size() > 3 ||
        !std::all_of(pattern.begin() + 1, pattern.end(), [](char c) { return c >= '0' && c <= '9'; }))
        return {};
    // -1 tells "F", which has two decimals, from "F0", which has none.
    const int given = pattern.size() > 1 ? std::atoi(std::string(pattern.substr(1)).c_str()) : -1;
    // Clears the bit that separates small letters from capitals in ASCII, so 'd' and 'D' take the
    // same case.
    switch (pattern[0] & ~32) {
        case 'D': {
            std::string text = fixed(number, 0);
            // The zeros go in behind the minus and it doesn't count as a digit: D4 shows -42 as
            // "-0042".
            const std::size_t start = text[0] == '-';
            const int missing = given - int(text.size() - start);
            return text.insert(start, std::size_t(std::max(0, missing)), '0');
        }
        case 'F': return fixed(number, given < 0 ? 2 : given);
        case 'N': return fixed(number, given < 0 ? 2 : given, true);
        case 'P': {
            Decimal hundredfold = number;
            // A zero with its point moved to 2 would be written as "00.00 %".
            if (!hundredfold.isZero()) hundredfold.point += 2;
            return fixed(hundredfold, given < 0 ? 2 : given, true) + " %";
        }
        case 'E': return exponential(number, given < 0 ? 6 : given, pattern.substr(0, 1), 3, true);
        case 'G':
        case 'R': {
            Decimal shorter = number;
            // Turns a count of digits into one of decimals: G3 on 1234.5 has point 4, so it rounds
            // to -1 decimals and gives "1230".
            if (given > 0) shorter.round(given - number.point);
            return general(shorter);
        }
        case 'X': {
            char text[24];
            // Works on the 64 bits and not on the Decimal, so a negative integer appears in two's
            // complement: -1 is sixteen times F. Only here does the letter's case matter to the
            // digits.
            std::snprintf(text, sizeof text, pattern[0] == 'X' ? "%0*llX" : "%0*llx", std::max(given, 1),
                          static_cast<unsigned long long>(bits));
            return text;
        }
        default: return {};
    }
}

// --- spans and dates ---

using Names = std::array<std::string, 12>;

struct MonthNames {
    Names full{"January", "February", "March",     "April",   "May",      "June",
               "July",    "August",   "September", "October", "November", "December"};
    Names brief{"Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
} months;

constexpr std::string_view Days[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                     "Thursday", "Friday", "Saturday"};

// Drops the sign; a caller that needs one writes it itself. The width is a minimum, and longer
// numbers stay whole.
std::string padded(int value, int width) {
    std::string text = std::to_string(std::abs(value));
    return text.insert(0, std::size_t(std::max(0, width - int(text.size()))), '0');
}

// Runs of one letter are fields, all else stands for itself.
template <class Field>
std::string fields(std::string_view pattern, Field&& field) {
    std::string result;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (const auto plain = literal(pattern, i)) {
            result += *plain;
            continue;
        }
        // Skipped without a trace: "%h" and "h" give the same.
        if (pattern[i] == '%') continue;
        const std::size_t end = std::min(pattern.find_first_not_of(pattern[i], i), pattern.size());
        const int count = int(end - i);
        // What the callback declines, such as ':' or a space, is copied as often as it stood
        // there.
        if (!field(result, pattern[i], count)) result.append(std::size_t(count), pattern[i]);
        i = end - 1;
    }
    return result;
}

void addFraction(std::string& text, std::int64_t ticks, int count) {
    // Padding to seven digits first keeps the zeros in front, so a rest of 50 ticks starts with
    // "00000". It is cut and not rounded: 9999999 as fff is "999" and can't spill over into the
    // seconds.
    text += padded(int(std::abs(ticks) % TimeSpan::Second), 7).substr(0, std::size_t(std::min(count, 7)));
}

std::string spanText(TimeSpan span, std::string_view pattern) {
    if (pattern.empty()) {
        const bool hasFraction = span.ticks % TimeSpan::Second != 0;
        // Only this default form writes a sign and sets the days apart, as in "-1.02:03:04". The
        // inner call has a pattern, so it goes no deeper.
        return (span.ticks < 0 ? "-" : "") + (span.days() ? padded(span.days(), 1) + "." : "") +
               spanText(span, hasFraction ? "hh:mm:ss.fffffff" : "hh:mm:ss");
    }
    // A negative span gives the same text here as a positive one, because the parts are written
    // without their sign.
    return fields(pattern, [&](std::string& text, char letter, int count) {
        switch (letter) {
            case 'd': text += padded(span.days(), count); return true;
            case 'h': text += padded(span.hours(), count); return true;
            case 'm': text += padded(span.minutes(), count); return true;
            case 's': text += padded(span.seconds(), count); return true;
            case 'f': addFraction(text, span.ticks, count); return true;
            default: return false;
        }
    });
}

std::string dateText(DateTime date, std::string_view pattern) {
    if (pattern.empty()) return date.text();
    return fields(pattern, [&](std::string& text, char letter, int count) {
        const auto month = [&] { return std::size_t(date.month() - 1); };
        switch (letter) {
            // "yy" takes the last two digits, 2024 as "24"; three or more letters write the whole
            // year.
            case 'y': text += padded(count <= 2 ? date.year() % 100 : date.year(), count); return true;
            case 'M':
                text += count > 3    ? months.full[month()]
                        : count == 3 ? months.brief[month()]
                                     : padded(date.month(), count);
                return true;
            case 'd':
                text += count > 3    ? std::string(Days[date.dayOfWeek()])
                        : count == 3 ? std::string(Days[date.dayOfWeek()].substr(0, 3))
                                     : padded(date.day(), count);
                return true;
            case 'H': text += padded(date.hour(), count); return true;
            // Maps 0 to 12, 12 to 12 and 13 to 1.
            case 'h': text += padded((date.hour() + 11) % 12 + 1, count); return true;
            case 'm': text += padded(date.minute(), count); return true;
            case 's': text += padded(date.second(), count); return true;
            case 'f': addFraction(text, date.ticks(), count); return true;
            case 't':
                text += std::string_view(date.hour() < 12 ? "AM" : "PM").substr(0, count == 1 ? 1 : 2);
                return true;
            case 'z': {
                const TimeSpan offset =
                    date.kind() == DateKind::Universal ? TimeSpan{} : Clock::zoneOffset(date);
                // Written by hand, since spanText() with a pattern leaves the sign out.
                text += offset.ticks < 0 ? '-' : '+';
                text += spanText(offset, count > 2 ? "hh:mm" : "hh");
                return true;
            }
            default: return false;
        }
    });
}

}  // namespace

// Replaces both tables at once; dates written from then on use them.
void monthNames(const Names& full, const Names& brief) { months = {full, brief}; }

std::string FormatArgument::text(std::string_view pattern) const {
    Decimal number;
    switch (kind_) {
        case None: return {};
        // The argument holds only a view, so the text it was made from must still exist here.
        case Text: return std::string(text_);
        case Bool: return integer_ ? "True" : "False";
        case Span: return spanText({integer_}, pattern);
        case Date: return dateText(DateTime(integer_, dateKind_), pattern);
        case Integer:
            number =
                decimal(integer_ < 0 ? 0 - std::uint64_t(integer_) : std::uint64_t(integer_), integer_ < 0);
            break;
        case Unsigned: number = decimal(std::uint64_t(integer_), false); break;
        case ShortReal:
        case Real:
            // These leave before decimal(), which needs a finite number.
            if (std::isnan(real_)) return "NaN";
            if (std::isinf(real_)) return real_ < 0 ? "-Infinity" : "Infinity";
            // Back to float first: 0.1f then gives "0.1", where its double would give
            // "0.10000000149011612".
            number = kind_ == Real ? decimal(real_) : decimal(float(real_));
            break;
    }
    const bool isWhole = kind_ == Integer || kind_ == Unsigned;
    // Integers show all their digits, while general() would change to an exponent beyond fifteen.
    if (pattern.empty()) return isWhole ? fixed(number, 0) : general(number);
    // Asked first, because custom() would take the N of "N0" for a plain letter.
    if (auto text = shortForm(number, pattern, isWhole ? integer_ : std::int64_t(real_))) return *text;
    return custom(number, pattern);
}

std::string toText(const FormatArgument& value, std::string_view pattern) { return value.text(pattern); }

// --- composed texts ---

std::string format(std::string_view pattern, const FormatArgument& a, const FormatArgument& b,
                   const FormatArgument& c, const FormatArgument& d, const FormatArgument& e,
                   const FormatArgument& f) {
    const FormatArgument* all[] = {&a, &b, &c, &d, &e, &f};
    std::string result;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        const char c = pattern[i];
        if (c != '{' && c != '}') {
            result += c;
            continue;
        }
        // A doubled brace is written once and its twin skipped.
        if (i + 1 < pattern.size() && pattern[i + 1] == c) {
            result += pattern[i++];
            continue;
        }
        // A lone closing brace gets an empty place, which parses as no index, so it stays as it
        // is.
        const std::size_t end = c == '{' ? pattern.find('}', i) : std::string_view::npos;
        const std::string_view place =
            end == std::string_view::npos ? "" : pattern.substr(i + 1, end - i - 1);
        const std::size_t colon = std::min(place.find(':'), place.size());
        // Looked for only before the colon: in "{0:#,##0}" the comma belongs to the pattern and is
        // no width.
        const std::size_t comma = std::min(place.substr(0, colon).find(','), colon);
        const auto index = parseInteger(place.substr(0, comma));
        // Only the brace itself is written; the loop then copies what follows it like any other
        // text.
        if (!index || *index < 0 || *index >= 6 || all[*index]->kind() == FormatArgument::None) {
            result += c;
            continue;
        }
        // Without a colon this is the empty end of the place. The result isn't searched for braces
        // again, so an argument may contain some.
        std::string text = all[*index]->text(place.substr(std::min(colon + 1, place.size())));
        if (comma < colon) {
            const int width = int(parseInteger(place.substr(comma + 1, colon - comma - 1)).value_or(0));
            // The width is capped at 100 and measured in bytes. "{0,5:0.0}" with 2.5 has three, so
            // two spaces go in front.
            const int missing = std::min(std::abs(width), 100) - int(text.size());
            if (missing > 0) text.insert(width > 0 ? 0 : text.size(), std::size_t(missing), ' ');
        }
        result += text;
        i = end;
    }
    return result;
}

// --- reading ---

template <class T>
static std::optional<T> parse(std::string_view text) {
    const auto isSpace = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && isSpace(text.front())) text.remove_prefix(1);
    while (!text.empty() && isSpace(text.back())) text.remove_suffix(1);
    // from_chars() accepts no plus, so one is removed. "+-5" keeps it and fails, where it would
    // otherwise pass as -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The end must be reached, so "12a" is refused, and so is a number too large for the type.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

std::optional<std::int64_t> parseInteger(std::string_view text) { return parse<std::int64_t>(text); }
std::optional<double> parseNumber(std::string_view text) { return parse<double>(text); }

std::string toHex(const Color& color) {
    // Clamping keeps each part within 255, so it can't run into its neighbor's bits when they are
    // joined. 0.5 gives 128, which is "80".
    const auto part = [](float value) { return unsigned(std::lround(clamp01(value) * 255)); };
    const std::string text = "#" + toText(part(color.r) << 16 | part(color.g) << 8 | part(color.b), "X6");
    // Judged after rounding, so an alpha just below 1 also counts as opaque.
    return part(color.a) == 255 ? text : text + toText(part(color.a), "X2");
}

std::optional<Color> parseColor(std::string_view text) {
    if (!text.empty() && text.front() == '#') text.remove_prefix(1);
    std::string digits;
    // Short forms double each digit: "1af" becomes "11aaff". One or two digits end up as two or
    // four and fail the length check below.
    for (char c : text) digits.append(text.size() <= 4 ? 2 : 1, c);
    if (digits.size() == 6) digits += "FF";
    std::uint32_t code = 0;
    const char* end = digits.data() + digits.size();
    // The end is compared too, so eight characters with one that is no hex digit are refused.
    if (digits.size() != 8 || std::from_chars(digits.data(), end, code, 16).ptr != end) return {};
    // The upper 24 bits are the color and the lowest eight the alpha, which is 255 when the text
    // gave none.
    return Color::hex(code >> 8, float(code & 255) / 255);
}
