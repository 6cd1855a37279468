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

    Json();
    Json(std::nullptr_t) : Json() {}
    Json(bool value);
    Json(int value) : Json(std::int64_t(value)) {}
    Json(unsigned value) : Json(std::int64_t(value)) {}
    Json(std::int64_t value);
    Json(std::uint64_t value) : Json(std::int64_t(value)) {}
    Json(long long value) : Json(std::int64_t(value)) {}
    Json(float value);
    Json(double value);
    Json(const char* value) : Json(std::string_view(value)) {}
    Json(std::string_view value);
    Json(std::string value);
    Json(List items);
    Json(Members members);
    static Json list(std::initializer_list<Json> items = {});
    static Json object(std::initializer_list<std::pair<std::string, Json>> members = {});
    // All work on values stands in one source file: a thousand others include this page.
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(const Json&);
    Json& operator=(Json&&) noexcept;
    ~Json();

    // Accepts comments in the manner of C++ and a comma after the last item: content is written by hand.
    static Json parse(std::string_view text);
    // Compact by default, as stored and sent; indented for people.
    std::string text(bool indented = false) const;

    bool isNull() const;
    bool isBool() const;
    bool isInteger() const;
    bool isNumber() const;
    bool isText() const;
    bool isList() const;
    bool isObject() const;

    // The value as asked for, or the fallback when it is of another kind.
    bool asBool(bool fallback = false) const;
    std::int64_t asInteger(std::int64_t fallback = 0) const;
    double asNumber(double fallback = 0) const;
    const std::string& asText() const;
    std::string_view asText(std::string_view fallback) const;

    const List& items() const;       // empty for anything but a list
    const Members& members() const;  // empty for anything but an object
    std::size_t size() const;

    bool has(std::string_view key) const;
    const Json* find(std::string_view key) const;
    const Json& operator[](std::string_view key) const;
    const Json& operator[](std::size_t index) const;
    // Makes the value an object or a list when it is neither.
    Json& set(std::string_view key, Json value);
    Json& append(Json value);
    bool remove(std::string_view key);

    int line() const { return line_; }
    bool operator==(const Json& other) const;

private:
    friend class JsonReader;
    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Members> value_;
    int line_ = 0;
};
