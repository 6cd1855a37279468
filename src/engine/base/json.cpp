/*
 * Turns text into a tree of values and back. JsonReader walks the text once: value() chooses by
 * the first character, and object() and list() call it again for what they hold, sharing one
 * position and one line count. Faults it finds are thrown by fail(), so no partial tree gets out.
 * Look-ups that find nothing answer with a shared null or an empty container, and writeValue()
 * goes down the tree through the same public functions to make text again.
 */
#include "engine/base/json.h"

#include <charconv>
#include <cmath>
#include <cstring>

// What both look-ups by [] refer to when there is nothing, so that a chain such as json["a"]["b"]
// on an empty object reads this value twice instead of following a bad reference.
static const Json Null;

// The base is built before the members, so the parameter is read for what() before it is moved
// into problem, which keeps the bare words without the line.
JsonError::JsonError(std::string problem, int line)
    : std::runtime_error(line ? "line " + std::to_string(line) + ": " + problem : problem),
      problem(std::move(problem)),
      line(line) {}

// Recursive descent over the text; deeper nesting than any honest text has is refused, not followed.
class JsonReader {
public:
    explicit JsonReader(std::string_view text) : text_(text) {
        if (text_.starts_with("\xEF\xBB\xBF")) at_ = 3;
    }

    Json whole() {
        Json result = value(0);
        // A zero byte within the text also makes peek() return 0, so only the position tells the
        // real end from something after the value.
        if (peek() != '\0' || at_ < text_.size()) fail("something follows the value");
        return result;
    }

private:
    static constexpr int DeepestNesting = 200;

    [[noreturn]] void fail(const std::string& what) const { throw JsonError(what, line_); }

    // The next character that means something, or 0 at the end.
    char peek() {
        // Leaves at_ on the character it returns, so peeking again changes nothing and counts no
        // line twice.
        while (at_ < text_.size()) {
            const char c = text_[at_];
            if (c == '\n') ++line_;
            if (c == ' ' || c == '\t' || c == '\r' || c == '\n') {
                ++at_;
            } else if (text_.substr(at_, 2) == "//") {
                // Stops on the line break, not behind it, so that the next round counts it. A
                // comment in the last line finds none, and std::min turns npos into the end of the
                // text.
                at_ = std::min(text_.find('\n', at_), text_.size());
            } else {
                return c;
            }
        }
        return '\0';
    }

    bool take(char wanted) {
        if (peek() != wanted || at_ >= text_.size()) return false;
        ++at_;
        return true;
    }

    Json value(int depth) {
        // The outermost value has depth 0, so depth 200 is still read and 201 refused. The bound
        // keeps the recursion from using up the stack.
        if (depth > DeepestNesting) fail("nested too deeply");
        const char first = peek();
        const int line = line_;
        Json result;
        if (first == '{')
            result = object(depth);
        else if (first == '[')
            result = list(depth);
        else if (first == '"')
            result = Json(string());
        else if (first == '-' || (first >= '0' && first <= '9'))
            result = number();
        else if (word("true"))
            result = Json(true);
        else if (word("false"))
            result = Json(false);
        else if (!word("null"))
            fail(at_ < text_.size() ? "a value was expected" : "the text ends too early");
        // Set last, since the assignments above replace line_ too. The line was taken before the
        // contents moved it on, so a list says where it opens, not where it closes.
        result.line_ = line;
        return result;
    }

    // Looks at the beginning only: "nullify" passes as null here, and the letters left over are
    // refused by whoever expects a comma, a bracket or the end.
    bool word(std::string_view wanted) {
        if (text_.substr(at_, wanted.size()) != wanted) return false;
        at_ += wanted.size();
        return true;
    }

    Json object(int depth) {
        Json::Members members;
        ++at_;
        // Asking for the brace at the top of each round accepts both {} and a comma before the
        // end. Repeated names are kept side by side; find() then answers with the first.
        while (!take('}')) {
            if (peek() != '"') fail("a member's name was expected");
            std::string name = string();
            if (!take(':')) fail("':' was expected after \"" + name + "\"");
            members.emplace_back(std::move(name), value(depth + 1));
            if (!take(',') && peek() != '}') fail("',' or '}' was expected");
        }
        return Json(std::move(members));
    }

    Json list(int depth) {
        Json::List items;
        ++at_;
        while (!take(']')) {
            items.push_back(value(depth + 1));
            if (!take(',') && peek() != ']') fail("',' or ']' was expected");
        }
        return Json(std::move(items));
    }

    Json number() {
        const char* first = text_.data() + at_;
        const char* last = text_.data() + text_.size();
        std::int64_t whole = 0;
        // Tries a whole number first: 12 stays an integer, while 12.5 stops at the point and is
        // read again as a double. One too large for 64 bits, such as 9223372036854775808, gives an
        // error here and becomes a double too.
        const auto [wholeEnd, wholeFault] = std::from_chars(first, last, whole);
        const bool isWhole =
            wholeFault == std::errc() && (wholeEnd == last || !std::strchr(".eE", *wholeEnd));
        if (isWhole) {
            at_ += std::size_t(wholeEnd - first);
            return Json(whole);
        }
        double real = 0;
        const auto [realEnd, realFault] = std::from_chars(first, last, real);
        if (realFault != std::errc()) fail("a number that can't be read");
        at_ += std::size_t(realEnd - first);
        return Json(real);
    }

    std::string string() {
        std::string result;
        ++at_;
        for (;;) {
            // Copies whole stretches between the characters that matter. As a raw line break is
            // refused, a text can't bring line_ out of step.
            const std::size_t stop = text_.find_first_of("\"\\\n", at_);
            if (stop == std::string_view::npos || text_[stop] == '\n')
                fail("a text without its closing quote");
            result += text_.substr(at_, stop - at_);
            at_ = stop + 1;
            if (text_[stop] == '"') return result;
            escape(result);
        }
    }

    void escape(std::string& result) {
        const char kind = at_ < text_.size() ? text_[at_++] : '\0';
        static constexpr std::string_view names = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
        if (const std::size_t known = names.find(kind); kind && known != std::string_view::npos) {
            result += meanings[known];
        } else if (kind == 'u') {
            unsigned code = hex4();
            if (code >= 0xD800 && code < 0xDC00 && text_.substr(at_, 2) == "\\u") {
                at_ += 2;
                // A character beyond 0xFFFF comes as two escapes of ten bits each: D83D and DE00
                // give 0x10000 + (0x3D << 10) + 0x200 = 0x1F600.
                code = 0x10000 + ((code - 0xD800) << 10) + (hex4() - 0xDC00);
            }
            appendUtf8(result, code);
        } else {
            fail("an unknown escape in a text");
        }
    }

    unsigned hex4() {
        unsigned code = 0;
        const std::string_view digits = text_.substr(std::min(at_, text_.size()), 4);
        const auto [end, fault] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
        // from_chars stops at the first character that is no hexadecimal digit, so 12G4 ends after
        // two and is refused.
        if (digits.size() < 4 || fault != std::errc() || end != digits.data() + 4)
            fail("four digits were expected");
        at_ += 4;
        return code;
    }

    static void appendUtf8(std::string& text, unsigned code) {
        if (code > 0x10FFFF || (code >= 0xD800 && code < 0xE000))
            code = 0xFFFD;  // half of a pair, or nonsense
        // The first byte tells how many follow, and each of those carries six bits: 0x20AC becomes
        // E2 82 AC.
        if (code < 0x80) {
            text += char(code);
        } else if (code < 0x800) {
            text += {char(0xC0 | code >> 6), char(0x80 | (code & 63))};
        } else if (code < 0x10000) {
            text += {char(0xE0 | code >> 12), char(0x80 | (code >> 6 & 63)), char(0x80 | (code & 63))};
        } else {
            text += {char(0xF0 | code >> 18), char(0x80 | (code >> 12 & 63)), char(0x80 | (code >> 6 & 63)),
                     char(0x80 | (code & 63))};
        }
    }

    std::string_view text_;
    std::size_t at_ = 0;
    int line_ = 1;
};

Json Json::parse(std::string_view text) { return JsonReader(text).whole(); }

Json::Json() = default;
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;
Json::Json(bool value) : value_(value) {}
Json::Json(std::int64_t value) : value_(value) {}
Json::Json(double value) : value_(value) {}
Json::Json(std::string_view value) : value_(std::string(value)) {}
Json::Json(std::string value) : value_(std::move(value)) {}
Json::Json(List items) : value_(std::move(items)) {}
Json::Json(Members members) : value_(std::move(members)) {}
Json Json::list(std::initializer_list<Json> items) { return Json(List(items)); }
Json Json::object(std::initializer_list<std::pair<std::string, Json>> members) {
    return Json(Members(members));
}

bool Json::isNull() const { return value_.index() == 0; }
bool Json::isBool() const { return std::holds_alternative<bool>(value_); }
bool Json::isInteger() const { return std::holds_alternative<std::int64_t>(value_); }
bool Json::isNumber() const { return isInteger() || std::holds_alternative<double>(value_); }
bool Json::isText() const { return std::holds_alternative<std::string>(value_); }
bool Json::isList() const { return std::holds_alternative<List>(value_); }
bool Json::isObject() const { return std::holds_alternative<Members>(value_); }
std::size_t Json::size() const { return isList() ? items().size() : members().size(); }
bool Json::has(std::string_view key) const { return find(key) != nullptr; }
// Lines are left out, so equal content from different places is equal. Kind and order count: 1 is
// not 1.0, and the same members in another order differ.
bool Json::operator==(const Json& other) const { return value_ == other.value_; }

// A float keeps its own shortest digits: 0.1f is written 0.1, not 0.10000000149011612.
Json::Json(float value) : value_(double(value)) {
    // An infinity or NaN has no digits to read back; it stays as it is until writeNumber() makes
    // it null.
    if (!std::isfinite(value)) return;
    char digits[32];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    double exact = value;
    std::from_chars(digits, end, exact);
    value_ = exact;
}

static void writeText(std::string& out, std::string_view text) {
    out += '"';
    for (const char c : text) {
        static constexpr std::string_view special = "\"\\\b\f\n\r\t", names = "\"\\bfnrt";
        if (const std::size_t known = special.find(c); known != std::string_view::npos) {
            out += {'\\', names[known]};
        } else if (static_cast<unsigned char>(c) < 0x20) {
            static constexpr char digits[] = "0123456789abcdef";
            out += "\\u00";
            out += {digits[c >> 4], digits[c & 15]};
        } else {
            // Bytes of UTF-8 come here too: the cast above keeps them from looking negative, and
            // so below 0x20, where char is signed.
            out += c;
        }
    }
    out += '"';
}

static void writeNumber(std::string& out, double value) {
    if (!std::isfinite(value)) {
        out += "null";
        return;
    }
    char digits[40];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    const std::string_view text(digits, std::size_t(end - digits));
    out += text;
    // Keeps the kind: a double 3 is written 3.0, since a bare 3 would be read back as an integer.
    if (text.find_first_of(".e") == std::string_view::npos) out += ".0";
}

static void writeValue(std::string& out, const Json& json, int indent) {
    const auto newLine = [&](int depth) {
        if (indent >= 0) out.append("\n").append(std::size_t(depth) * 2, ' ');
    };
    // Compact writing is -1 and handed down unchanged; otherwise indent is the level of the
    // brackets and inner that of their contents.
    const int inner = indent >= 0 ? indent + 1 : -1;
    // Integers are asked for before numbers, because isNumber() holds for both and a double can't
    // keep the last digits of a large integer.
    if (json.isNull())
        out += "null";
    else if (json.isBool())
        out += json.asBool() ? "true" : "false";
    else if (json.isInteger())
        out += std::to_string(json.asInteger());
    else if (json.isNumber())
        writeNumber(out, json.asNumber());
    else if (json.isText())
        writeText(out, json.asText());
    else {
        const bool isList = json.isList();
        out += isList ? '[' : '{';
        for (std::size_t i = 0; i < json.size(); ++i) {
            if (i > 0) out += ',';
            newLine(inner);
            if (!isList) {
                writeText(out, json.members()[i].first);
                out += indent >= 0 ? ": " : ":";
            }
            writeValue(out, isList ? json.items()[i] : json.members()[i].second, inner);
        }
        if (json.size() > 0) newLine(indent);
        out += isList ? ']' : '}';
    }
}

std::string Json::text(bool indented) const {
    std::string out;
    writeValue(out, *this, indented ? 0 : -1);
    return out;
}

bool Json::asBool(bool fallback) const {
    const bool* value = std::get_if<bool>(&value_);
    return value ? *value : fallback;
}

std::int64_t Json::asInteger(std::int64_t fallback) const {
    if (const auto* whole = std::get_if<std::int64_t>(&value_)) return *whole;
    const auto* real = std::get_if<double>(&value_);
    // Cuts off the fraction: 2.9 gives 2 and -2.9 gives -2. The bound lies just under 2^63, beyond
    // which the conversion is undefined; NaN fails the comparison and gives the fallback as well.
    return real && std::abs(*real) < 9.2e18 ? std::int64_t(*real) : fallback;
}

double Json::asNumber(double fallback) const {
    if (const auto* whole = std::get_if<std::int64_t>(&value_)) return double(*whole);
    const auto* real = std::get_if<double>(&value_);
    return real ? *real : fallback;
}

const std::string& Json::asText() const {
    static const std::string none;
    const auto* text = std::get_if<std::string>(&value_);
    return text ? *text : none;
}

std::string_view Json::asText(std::string_view fallback) const { return isText() ? asText() : fallback; }

const Json::List& Json::items() const {
    static const List none;
    const auto* items = std::get_if<List>(&value_);
    return items ? *items : none;
}

const Json::Members& Json::members() const {
    static const Members none;
    const auto* members = std::get_if<Members>(&value_);
    return members ? *members : none;
}

const Json* Json::find(std::string_view key) const {
    for (const auto& [name, value] : members()) {
        if (name == key) return &value;
    }
    return nullptr;
}

const Json& Json::operator[](std::string_view key) const {
    const Json* found = find(key);
    return found ? *found : Null;
}

const Json& Json::operator[](std::size_t index) const {
    return index < items().size() ? items()[index] : Null;
}

// A value of another kind is dropped for an empty object. A known key keeps its place and gets the
// new value; a new one goes to the end, which can move the others and end earlier references.
Json& Json::set(std::string_view key, Json value) {
    if (!isObject()) value_ = Members();
    auto& members = std::get<Members>(value_);
    for (auto& [name, present] : members) {
        if (name == key) return present = std::move(value);
    }
    return members.emplace_back(std::string(key), std::move(value)).second;
}

Json& Json::append(Json value) {
    if (!isList()) value_ = List();
    return std::get<List>(value_).emplace_back(std::move(value));
}

bool Json::remove(std::string_view key) {
    auto* members = std::get_if<Members>(&value_);
    // Takes out each member of that name, not just the one find() sees.
    return members && std::erase_if(*members, [&](const auto& member) { return member.first == key; }) > 0;
}
