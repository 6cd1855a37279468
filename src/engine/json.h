// A JSON value: what a text says, in the order in which it says it.
//
// Reading never fails half-way: parse() gives a whole value or throws JsonError. Values remember their line,
// so that whoever finds a fault in content can name the place. Looking up what isn't there gives the null
// value, so a reader can walk down an uncertain text without asking at each step.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

class JsonError : public std::runtime_error {
public:
    explicit JsonError(std::string problem, int line = 0);

    const std::string problem;
    const int line;  // 0 when there is none to tell
};

class Json {
public:
    using List = std::vector<Json>;
    using Members = std::vector<std::pair<std::string, Json>>;

    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : value_(value) {}
    Json(int value) : value_(std::int64_t(value)) {}
    Json(unsigned value) : value_(std::int64_t(value)) {}
    Json(std::int64_t value) : value_(value) {}
    Json(std::uint64_t value) : value_(std::int64_t(value)) {}
    Json(long long value) : value_(std::int64_t(value)) {}
    Json(float value);
    Json(double value) : value_(value) {}
    Json(const char* value) : value_(std::string(value)) {}
    Json(std::string_view value) : value_(std::string(value)) {}
    Json(std::string value) : value_(std::move(value)) {}
    Json(List items) : value_(std::move(items)) {}
    Json(Members members) : value_(std::move(members)) {}
    static Json list(std::initializer_list<Json> items = {}) { return Json(List(items)); }
    static Json object(std::initializer_list<std::pair<std::string, Json>> members = {}) {
        return Json(Members(members));
    }

    // Accepts comments in the manner of C++ and a comma after the last item: content is written by hand.
    static Json parse(std::string_view text);
    // Compact by default, as stored and sent; indented for people.
    std::string text(bool indented = false) const;

    bool isNull() const { return value_.index() == 0; }
    bool isBool() const { return std::holds_alternative<bool>(value_); }
    bool isInteger() const { return std::holds_alternative<std::int64_t>(value_); }
    bool isNumber() const { return isInteger() || std::holds_alternative<double>(value_); }
    bool isText() const { return std::holds_alternative<std::string>(value_); }
    bool isList() const { return std::holds_alternative<List>(value_); }
    bool isObject() const { return std::holds_alternative<Members>(value_); }

    // The value as asked for, or the fallback when it is of another kind.
    bool asBool(bool fallback = false) const;
    std::int64_t asInteger(std::int64_t fallback = 0) const;
    double asNumber(double fallback = 0) const;
    const std::string& asText() const;
    std::string_view asText(std::string_view fallback) const;

    const List& items() const;       // empty for anything but a list
    const Members& members() const;  // empty for anything but an object
    std::size_t size() const { return isList() ? items().size() : members().size(); }

    bool has(std::string_view key) const { return find(key) != nullptr; }
    const Json* find(std::string_view key) const;
    const Json& operator[](std::string_view key) const;
    const Json& operator[](std::size_t index) const;
    // Makes the value an object or a list when it is neither.
    Json& set(std::string_view key, Json value);
    Json& append(Json value);
    bool remove(std::string_view key);

    int line() const { return line_; }
    bool operator==(const Json& other) const { return value_ == other.value_; }

private:
    friend class JsonReader;
    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Members> value_;
    int line_ = 0;
};
