// Social records as JSON. A field travels under its own name, in small letters and with underscores:
//
//     struct ScoreUpdate : WireRecord {
//         std::string SocialId;
//         std::int32_t Score = 0;
//         FIELDS(WireRecord, SocialId, Score)
//     };
//
// is {"social_id":"p1","score":3}. The fields of a plain Record are spelled as they stand.
//
// Reading ignores unknown members and skips nulls, and looks for a name exactly before it ignores case. A
// number may come as a text and a text as a number; any other wrong kind throws JsonError.
#pragma once

#include "engine/base/json.h"
#include "engine/core/fields.h"

namespace VimbelSocial {

struct WireRecord : Record {
    // The fields that travel under another name: "Message = msg".
    virtual const char* wireNames() const { return ""; }
    FIELDS(Record)
};

std::string validUtf8(std::string_view bytes);  // U+FFFD stands for every byte that is no part of a character
// At most that many characters of a valid text, the last three of them dots when it had more.
std::string shortened(std::string_view text, std::size_t mostCharacters);
Json withoutNulls(const Json& value);  // members, at every level

void fromWire(const FieldType& type, void* value, const Json& from);
Json toWire(const FieldType& type, const void* value);
const Json::Members& membersOnWire(const Json& from);  // JsonError for anything but an object

template <class T>
Json toWire(const T& value) {
    return toWire(fieldType<T>(), &value);
}

template <class T>
T wireAs(const Json& from) {
    T value{};
    fromWire(fieldType<T>(), &value, from);
    return value;
}

// What a server sent: null for a blank text, JsonError also for more than an honest one sends.
Json parseWire(std::string_view bytes);

// None for a blank text and for "null".
template <class T>
std::optional<T> parseWireAs(std::string_view bytes) {
    const Json tree = parseWire(bytes);
    if (tree.isNull()) return std::nullopt;
    return wireAs<T>(tree);
}

}  // namespace VimbelSocial
