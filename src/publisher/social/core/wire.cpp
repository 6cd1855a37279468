/*
 * Reads the server's JSON into records and writes records as JSON, guided by the field
 * descriptions that each record carries. Incoming bytes pass through parseWire, which bounds and
 * repairs them, and then through fromWire, which calls itself for list items, optionals and nested
 * records; toWire walks the same kinds the other way. Both directions take member names from one
 * table per class, so a field is looked for under the name it is written with. A value of the
 * wrong kind ends the reading with JsonError, and the fields read before it keep their new values.
 */
#include "publisher/social/core/wire.h"

#include <strings.h>

#include <cmath>
#include <utility>

#include "engine/base/format.h"
#include "framework/helpers/text_helpers.h"
#include "framework/helpers/text_list.h"

namespace VimbelSocial {

// In UTF-8 every byte after a character's first has the form 10xxxxxx.
static bool isFollower(char byte) { return (byte & 0xC0) == 0x80; }

// The length of the character at the front; 0 for one that is cut off, overlong, half a pair or too high.
static std::size_t characterLength(std::string_view bytes) {
    const auto first = static_cast<unsigned char>(bytes[0]);
    if (first < 0x80) return 1;
    // 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only begin overlong ones, and
    // anything above 0xF4 would pass 0x10FFFF.
    if (first < 0xC2 || first > 0xF4) return 0;
    const std::size_t length = first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    if (bytes.size() < length) return 0;
    // The mask strips the length marker. For E2 82 AC the length is 3 and the mask 0x0F, so the
    // code grows from 0x2 to 0x82 and then to 0x20AC.
    char32_t code = first & (0x7F >> length);
    for (std::size_t i = 1; i < length; ++i) {
        if (!isFollower(bytes[i])) return 0;
        code = code << 6 | (bytes[i] & 0x3F);
    }
    // Indexed by length: the lowest code that needs so many bytes. E0 80 80 gives 0, below 0x800,
    // and is refused as overlong.
    constexpr char32_t Lowest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isValid = code >= Lowest[length] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
    return isValid ? length : 0;
}

std::string validUtf8(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size());
    while (!bytes.empty()) {
        const std::size_t length = characterLength(bytes);
        // After a fault only one byte is given up, so a good character right behind a stray byte
        // survives.
        text += length ? bytes.substr(0, length) : "\xEF\xBF\xBD";
        bytes.remove_prefix(length ? length : 1);
    }
    return text;
}

// Counts first bytes only, so the cut never splits a character. With a limit of 5, "abcdefg" has
// its cut noted at index 2, and the sixth character ends the loop with "ab...". The limit must be
// at least 3, the room the dots take.
std::string shortened(std::string_view text, std::size_t mostCharacters) {
    std::size_t characters = 0, cut = 0;
    for (std::size_t at = 0; at < text.size(); ++at) {
        if (isFollower(text[at])) continue;
        if (characters + 3 == mostCharacters) cut = at;
        if (++characters > mostCharacters) return std::string(text.substr(0, cut)) + "...";
    }
    return std::string(text);
}

// Builds a cleaned copy. A null in a list stays, so the other items keep their places.
Json withoutNulls(const Json& value) {
    if (!value.isList() && !value.isObject()) return value;
    Json result = value.isList() ? Json::list() : Json::object();
    for (const Json& item : value.items()) result.append(withoutNulls(item));
    for (const auto& [name, member] : value.members()) {
        if (!member.isNull()) result.set(name, withoutNulls(member));
    }
    return result;
}

// Counts opening braces outside quotes without building anything: {"a":"{"} counts as one.
static std::size_t countObjects(std::string_view json) {
    std::size_t count = 0;
    bool isQuoted = false;
    for (std::size_t at = 0; at < json.size(); ++at) {
        // Skips the escaped byte, or \" would seem to end the string.
        if (json[at] == '\\')
            ++at;
        else if (json[at] == '"')
            isQuoted = !isQuoted;
        else if (json[at] == '{' && !isQuoted)
            ++count;
    }
    return count;
}

// Reading happens inside a frame, and the two bytes of an empty object become a whole record.
Json parseWire(std::string_view bytes) {
    // 2 << 20 is 2,097,152 bytes. Both limits are checked before a tree is built, and a text of
    // exactly 10,000 objects still passes.
    constexpr std::size_t Longest = 2 << 20, MostObjects = 10'000;
    if (bytes.size() > Longest) throw JsonError("the text is too long");
    if (countObjects(bytes) > MostObjects) throw JsonError("the text holds too many objects");
    return isBlank(bytes) ? Json() : Json::parse(validUtf8(bytes));
}

// Quotes the offending value in the error, cut to 40 characters because it may be a whole tree.
[[noreturn]] static void wrongKind(const char* wanted, const Json& from) {
    throw JsonError(format("{0} was expected, not {1}", wanted, shortened(from.text(), 40)));
}

const Json::Members& membersOnWire(const Json& from) {
    if (!from.isObject()) wrongKind("an object", from);
    return from.members();
}

static std::string nameOnWire(const Record& record, const Field& field) {
    const auto* wired = dynamic_cast<const WireRecord*>(&record);
    if (!wired) return std::string(field.name);
    // A listed name wins over the derived one: "Message = msg" sends Message as msg.
    for (const std::string_view entry : splitList(wired->wireNames())) {
        const std::vector<std::string_view> names = splitList(entry, "=");
        if (names.front() == field.name) return std::string(names.back());
    }
    return CamelCaseToUnderscoreCase(field.name);
}

// In the order of the fields. Made once for each class: an answer may hold thousands of its records.
static const std::vector<std::string>& namesOnWire(const Record& record) {
    // Entries of a std::map stay where they are when others are added. Readers rely on it: a
    // nested record may add its class while the outer one is still walking its own names.
    static std::map<const ClassInfo*, std::vector<std::string>> known;
    std::vector<std::string>& names = known[&record.type()];
    if (names.empty()) {
        for (const Field& field : fieldsOf(record)) names.push_back(nameOnWire(record, field));
    }
    return names;
}

// --- reading ---

static const Json* find(const Json::Members& members, std::string_view name) {
    // Goes through all members, since an exact match may follow one that differs in case. For
    // "score", {"Score":1,"score":2} gives 2, and {"score":null,"SCORE":4} gives 4.
    const Json *exact = nullptr, *similar = nullptr;
    for (const auto& [key, value] : members) {
        if (value.isNull()) continue;
        if (key == name)
            exact = &value;
        else if (key.size() == name.size() && ::strncasecmp(key.data(), name.data(), name.size()) == 0)
            similar = &value;
    }
    return exact ? exact : similar;
}

static void readRecord(Record& record, const Json& from) {
    const Json::Members& members = membersOnWire(from);
    auto name = namesOnWire(record).begin();
    for (const Field& field : fieldsOf(record)) {
        // The name moves on with every field, found or not, to stay in step. A missing or null
        // member leaves the field's default alone.
        if (const Json* member = find(members, *name++)) fromWire(*field.type, field.in(record), *member);
    }
}

// The bound of 9e18 keeps a floating number within 64 bits, whose greatest value is about 9.22e18.
static std::int64_t wholeNumber(const Json& from) {
    std::optional<std::int64_t> number;
    if (from.isText())
        number = parseInteger(from.asText());
    else if (from.isInteger() || (from.isNumber() && std::abs(from.asNumber()) < 9e18))
        number = from.asInteger();
    if (!number) wrongKind("a whole number", from);
    return *number;
}

void fromWire(const FieldType& type, void* value, const Json& from) {
    const auto add = [&](const Json& item) {
        type.container->add(value, [&](void*, void* added) { fromWire(*type.element, added, item); });
    };
    switch (type.kind) {
        case FieldKind::Bool:
            if (!from.isBool()) wrongKind("true or false", from);
            break;
        case FieldKind::Integer:
        case FieldKind::Enum: {
            const std::int64_t number = wholeNumber(from);
            // Refuses 3000000000 for a 32-bit field instead of letting it wrap.
            if (type.size == 4 && !std::in_range<std::int32_t>(number))
                wrongKind("a number of 32 bits", from);
            return FieldReader().read(type, value, number);
        }
        case FieldKind::Text:
            if (from.isList() || from.isObject()) wrongKind("a text", from);
            return FieldReader().read(type, value, from.isText() ? from : Json(from.text()));
        case FieldKind::Optional: return add(from);
        case FieldKind::List:
            if (!from.isList()) wrongKind("a list", from);
            // The list that came replaces what was there; it isn't added to it.
            type.container->clear(value);
            for (const Json& item : from.items()) {
                if (!item.isNull()) add(item);
            }
            return;
        // The pointer needs an object of its own before record() can give one to fill.
        case FieldKind::Shared: type.assign(value, type.make()); [[fallthrough]];
        case FieldKind::Record: return readRecord(*type.record(value), from);
        default: break;
    }
    FieldReader().read(type, value, from);
}

// --- writing ---

static Json writeRecord(const Record& record) {
    Json written = Json::object();
    auto name = namesOnWire(record).begin();
    for (const Field& field : fieldsOf(record)) {
        written.set(*name++, toWire(*field.type, field.in(record)));
    }
    return written;
}

Json toWire(const FieldType& type, const void* value) {
    // Stays null for an empty optional, so its member is still written, as null.
    Json written;
    switch (type.kind) {
        case FieldKind::List:
            written = Json::list();
            type.container->each(
                value, [&](const void*, const void* item) { written.append(toWire(*type.element, item)); });
            return written;
        case FieldKind::Optional:
            type.container->each(
                value, [&](const void*, const void* item) { written = toWire(*type.element, item); });
            return written;
        case FieldKind::Record:
        case FieldKind::Shared: {
            const Record* record = type.record(const_cast<void*>(value));
            return record ? writeRecord(*record) : Json();
        }
        default: return write(type, value);
    }
}

}  // namespace VimbelSocial
