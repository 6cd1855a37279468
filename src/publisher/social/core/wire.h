// Social records as JSON. Their members travel under other names than the code's, so each record lists both,
// once, for reading and writing:
//
//     void describe(auto& wire) { wire("social_id", SocialId)("score", Score); }
//
// Reading ignores unknown members and skips nulls, and looks for a name exactly before it ignores case. A
// number may come as a text and a text as a number; any other wrong kind throws JsonError.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/json.h"

namespace VimbelSocial {

std::string validUtf8(std::string_view bytes);  // U+FFFD stands for every byte that is no part of a character
// At most that many characters of a valid text, the last three of them dots when it had more.
std::string shortened(std::string_view text, std::size_t mostCharacters);
Json withoutNulls(const Json& value);  // members, at every level

void fromWire(const Json& from, bool& value);
void fromWire(const Json& from, std::int32_t& value);
void fromWire(const Json& from, std::int64_t& value);
void fromWire(const Json& from, std::string& value);
void fromWire(const Json& from, Json& value);
const Json::List& listOnWire(const Json& from);

template <class T>
void fromWire(const Json& from, T& value);
template <class T>
Json toWire(const T& value);

class WireReader {
public:
    explicit WireReader(const Json& from);

    // Of a name and its alias, the one that stands last holds.
    template <class T>
    WireReader& operator()(std::string_view name, T& value, std::string_view alias = {}) {
        if (const Json* member = find(name, alias)) fromWire(*member, value);
        return *this;
    }

private:
    const Json* find(std::string_view name, std::string_view alias) const;

    const Json& from_;
};

struct WireWriter {
    template <class T>
    WireWriter& operator()(std::string_view name, const T& value, std::string_view = {}) {
        written.set(name, toWire(value));
        return *this;
    }

    Json written = Json::object();
};

template <class T>
void fromWire(const Json& from, T& value) {
    if constexpr (std::is_enum_v<T>) {
        std::int32_t number = 0;
        fromWire(from, number);
        value = T(number);
    } else if constexpr (requires { value.emplace_back(); }) {
        value.clear();
        for (const Json& item : listOnWire(from)) {
            if (!item.isNull()) fromWire(item, value.emplace_back());
        }
    } else if constexpr (requires { value.emplace(); }) {
        fromWire(from, value.emplace());
    } else if constexpr (requires { typename T::element_type; }) {
        value = std::make_shared<typename T::element_type>();
        fromWire(from, *value);
    } else {
        WireReader reader(from);
        value.describe(reader);
    }
}

template <class T>
Json toWire(const T& value) {
    if constexpr (std::is_enum_v<T>) {
        return std::int32_t(value);
    } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string> ||
                         std::is_same_v<T, Json>) {
        return value;
    } else if constexpr (requires { value.size(); }) {
        Json list = Json::list();
        for (const auto& item : value) list.append(toWire(item));
        return list;
    } else if constexpr (requires { *value; }) {
        return value ? toWire(*value) : Json();
    } else {
        WireWriter writer;
        const_cast<T&>(value).describe(writer);  // the writer only looks
        return writer.written;
    }
}

template <class T>
T wireAs(const Json& from) {
    T value{};
    fromWire(from, value);
    return value;
}

// What a server sent: null for an empty text, JsonError also for more than an honest one sends.
Json parseWire(std::string_view bytes);

// None for an empty text and for "null".
template <class T>
std::optional<T> parseWireAs(std::string_view bytes) {
    const Json tree = parseWire(bytes);
    if (tree.isNull()) return std::nullopt;
    return wireAs<T>(tree);
}

}  // namespace VimbelSocial
