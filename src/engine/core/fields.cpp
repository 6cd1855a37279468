/*
 * Reads, writes and copies records by a list of their fields instead of code for each class. Every
 * ClassInfo enters itself in one table by name, and the first record of a class that is asked
 * about fills that class's list with names, types and distances from the record's start. Writing,
 * FieldReader and FieldCopier walk this list and choose by the kind of each field, calling
 * themselves again for records, lists and maps within. Constant fields are written, but neither
 * read nor copied.
 */
#include "engine/core/fields.h"

#include <charconv>
#include <cstdlib>
#include <cstring>
#include <iostream>

#include "engine/base/json.h"
#include "engine/core/asset.h"
#include "engine/core/asset_library.h"
#include "engine/core/object.h"

static std::map<std::string_view, const ClassInfo*>& classes() {
    // Made at the first call, so that a ClassInfo set up before main() finds the table ready
    // whatever the order in which source files are initialised.
    static std::map<std::string_view, const ClassInfo*> all;
    return all;
}

ClassInfo::ClassInfo(std::string_view name, std::string_view baseName, Make make, List list)
    : name(name), baseName(baseName), make(make), list_(list) {
    // The table keeps this object's address and a view of its name, so both must last as long as
    // the table is used. A second class of the same name would make find() ambiguous, so the
    // program ends here.
    if (classes().emplace(name, this).second) return;
    std::cerr << "Two classes with fields are both named " << name << "\n";
    std::abort();
}

const ClassInfo* ClassInfo::find(std::string_view name) {
    const auto found = classes().find(name);
    return found == classes().end() ? nullptr : found->second;
}

std::vector<const ClassInfo*> ClassInfo::all() {
    std::vector<const ClassInfo*> result;
    for (const auto& [name, info] : classes()) result.push_back(info);
    return result;
}

const ClassInfo& Record::type() const {
    // Without a maker, a plain Record can't be created by its name in content, and FieldCopier
    // shares it rather than making a second one.
    static const ClassInfo info("Record", "", nullptr, [](Record&, FieldVisitor&) {});
    return info;
}

// Takes the next name from a list as the preprocessor wrote it: "OkButton, Title". The underscore behind a
// private field's name is not part of it.
static std::string_view nextName(std::string_view& names) {
    // The result is a view into the list, not a copy, so that text must outlive it. Without a
    // comma the rest is taken whole, and the cut below stops at the end: "OkButton, Title" gives
    // "OkButton" and leaves " Title", whose space goes in the next call.
    const std::size_t end = std::min(names.find(','), names.size());
    std::string_view name = names.substr(0, end);
    names.remove_prefix(std::min(end + 1, names.size()));
    while (name.starts_with(' ')) name.remove_prefix(1);
    while (name.ends_with(' ') || name.ends_with('_')) name.remove_suffix(1);
    return name;
}

void FieldVisitor::add(std::string_view& names, const FieldType& type, const void* value, bool isConst) {
    const auto* start = reinterpret_cast<const char*>(&record_);
    // Names are taken one for each call, so fields must be added in the order in which the list
    // names them. The distance counts from the Record part of the object, the same place from
    // which it is applied later.
    all_.push_back({nextName(names), &type, static_cast<const char*>(value) - start, isConst});
}

// All objects of a class hold their fields at the same distances, so one list serves them all.
const std::vector<Field>& fieldsOf(const Record& record) {
    const ClassInfo& info = record.type();
    // The first object serves as the model for its class, and only its layout is used, not its
    // values. Several threads may ask at once: one fills the list while the others wait. It isn't
    // changed here afterwards, so pointers from findField() stay good.
    std::call_once(info.listed_, [&] {
        FieldVisitor visitor(record, info.fields_);
        info.list_(const_cast<Record&>(record), visitor);
    });
    return info.fields_;
}

const Field* findField(const Record& record, std::string_view name) {
    for (const Field& field : fieldsOf(record)) {
        if (field.name == name) return &field;
    }
    return nullptr;
}

namespace {

// Calls `see(name, value)` for each member of an enumeration until it returns true.
template <class F>
void eachEnumerator(const char* names, F&& see) {
    std::string_view rest = names ? names : "";
    // Counts as the language does: "A, B = 5, C" gives 0, 5 and 6, since a written value replaces
    // the counter and the next name goes on from there. A null list has no members.
    for (std::int64_t value = 0; !rest.empty(); ++value) {
        std::string_view name = nextName(rest);
        if (const std::size_t equals = name.find(" = "); equals != std::string_view::npos) {
            std::from_chars(name.data() + equals + 3, name.data() + name.size(), value);
            name = name.substr(0, equals);
        }
        if (see(name, value)) return;
    }
}

std::int64_t loadInteger(const FieldType& type, const void* value) {
    std::uint64_t bits = 0;
    // The bytes land at the low end of the number, which takes a little-endian machine. For a
    // signed type the shifts below then spread its top bit: one byte 0xFF goes up by 56 bits and
    // comes back as -1, while unsigned it stays 255.
    std::memcpy(&bits, value, type.size);
    const int unused = 64 - type.size * 8;
    return type.isSigned ? std::int64_t(bits << unused) >> unused : std::int64_t(bits);
}

void storeInteger(const FieldType& type, void* value, std::int64_t number) {
    // Copies the low bytes only, the counterpart of loadInteger(), so just the field's own bytes
    // are touched.
    std::memcpy(value, &number, type.size);
}

[[noreturn]] void wrongKind(const char* wanted, const Json& from) {
    // The text is cut to 40 characters, since a wrong value may be a whole object.
    throw JsonError(std::string(wanted) + " was expected, not " + from.text().substr(0, 40), from.line());
}

Json writeColor(const Color& color) { return Json::list({color.r, color.g, color.b, color.a}); }

// "#rrggbb", "#rrggbbaa" or [r, g, b] with an optional alpha.
Color readColor(const Json& from) {
    if (from.isList() && from.size() >= 3) {
        // The fallback of 1 makes a colour opaque when its fourth part is left out.
        const auto part = [&](std::size_t i) { return float(from[i].asNumber(1)); };
        return {part(0), part(1), part(2), part(3)};
    }
    const std::string& text = from.asText();
    std::uint32_t code = 0;
    const char* end = text.data() + text.size();
    // The number must reach the end of the text, so "#12345g" is refused although its start can be
    // read.
    const bool isHex = (text.size() == 7 || text.size() == 9) && text[0] == '#' &&
                       std::from_chars(text.data() + 1, end, code, 16).ptr == end;
    if (!isHex) wrongKind("a colour", from);
    // With eight digits the last two are the alpha: "#ff000080" splits into 0xff0000 and 128 /
    // 255, about a half.
    return text.size() == 7 ? Color::hex(code) : Color::hex(code >> 8, float(code & 255) / 255);
}

std::string keyText(const FieldType& type, const void* key) {
    // Names in a JSON object are texts, so a key of another kind is stored as its JSON text: the
    // number 12 becomes "12". keyValue() turns it back.
    const Json value = write(type, key);
    return value.isText() ? value.asText() : value.text();
}

Json keyValue(const FieldType& type, const std::string& text) {
    if (type.kind == FieldKind::Text) return Json(text);
    // An enumeration's key may be a member's name or, as write() leaves it, a number. The name is
    // tried first, because a bare word can't be parsed as JSON.
    if (type.kind == FieldKind::Enum && enumValue(type.names, text)) return Json(text);
    return Json::parse(text);
}

}  // namespace

std::string_view enumName(const char* names, std::int64_t value) {
    std::string_view result;
    // Stops at the first match, so of two members with one value the earlier name is given. The
    // result is empty when none has it.
    eachEnumerator(
        names, [&](std::string_view name, std::int64_t at) { return at == value && (result = name, true); });
    return result;
}

std::optional<std::int64_t> enumValue(const char* names, std::string_view name) {
    std::optional<std::int64_t> result;
    // No value is given for an unknown name, which keeps it apart from a member whose value is 0.
    eachEnumerator(
        names, [&](std::string_view at, std::int64_t value) { return at == name && (result = value, true); });
    return result;
}

Json write(const Record& record) {
    Json result = Json::object();
    for (const Field& field : fieldsOf(record)) {
        result.set(field.name, write(*field.type, field.in(record)));
    }
    return result;
}

Json write(const FieldType& type, const void* value) {
    switch (type.kind) {
        case FieldKind::Bool: return Json(*static_cast<const bool*>(value));
        case FieldKind::Integer:
        case FieldKind::Enum: return Json(loadInteger(type, value));
        case FieldKind::Real:
            return type.size == sizeof(float) ? Json(*static_cast<const float*>(value))
                                              : Json(*static_cast<const double*>(value));
        case FieldKind::Text: return Json(*static_cast<const std::string*>(value));
        case FieldKind::Color: return writeColor(*static_cast<const Color*>(value));
        case FieldKind::Json: return *static_cast<const Json*>(value);
        case FieldKind::Floats:
        case FieldKind::Integers: {
            Json list = Json::list();
            for (int i = 0; i < type.size; ++i) {
                if (type.kind == FieldKind::Floats)
                    list.append(static_cast<const float*>(value)[i]);
                else
                    list.append(static_cast<const std::int32_t*>(value)[i]);
            }
            return list;
        }
        case FieldKind::List: {
            Json list = Json::list();
            // The container hides how items are stored; each() gives a key and an item, and for
            // lists the key isn't used.
            type.container->each(
                value, [&](const void*, const void* item) { list.append(write(*type.element, item)); });
            return list;
        }
        case FieldKind::Map: {
            Json map = Json::object();
            type.container->each(value, [&](const void* key, const void* item) {
                map.set(keyText(*type.key, key), write(*type.element, item));
            });
            return map;
        }
        case FieldKind::Optional: {
            // Stays null when the optional is empty, which readContainer() takes as empty again.
            Json result;
            type.container->each(value,
                                 [&](const void*, const void* item) { result = write(*type.element, item); });
            return result;
        }
        case FieldKind::Record: return write(*type.record(const_cast<void*>(value)));
        case FieldKind::Shared: {
            const Record* record = type.record(const_cast<void*>(value));
            if (!record) return Json();
            Json result = Json::object();
            // The class is named only where it differs from the declared one. readShared() makes
            // the declared class when it finds no name, so both sides must keep to this.
            if (record->type().name != type.name) result.set("type", Json(record->type().name));
            const Json members = write(*record);
            for (const auto& [name, member] : members.members()) result.set(name, member);
            return result;
        }
        case FieldKind::Asset: {
            // An asset is written by its address, not its contents, and is loaded by that address
            // when read.
            const auto* asset = dynamic_cast<const Asset*>(type.record(const_cast<void*>(value)));
            return asset ? Json(asset->address()) : Json();
        }
        case FieldKind::Custom: {
            Json result;
            type.toJson(value, result);
            return result;
        }
        case FieldKind::Reference:
        case FieldKind::Template: return Json();  // mean something where they are read only
    }
    return Json();
}

void FieldReader::read(Record& record, const Json& from) {
    // Goes by the members of the JSON, not by the fields, so a field that isn't mentioned keeps
    // its value.
    if (!from.isObject()) wrongKind("an object", from);
    for (const auto& [name, value] : from.members()) {
        const Field* field = findField(record, name);
        if (!field) {
            onUnknownMember(record, name, value);
        } else if (!field->isConst) {
            try {
                read(*field->type, field->in(record), value);
            } catch (const JsonError& error) {
                // If this returns, reading goes on with the next member. FieldReader's own version
                // throws again with the field's name in front, so an error deep inside gathers its
                // path on the way out, as in "Keys: Time: a number was expected".
                onWrongValue(record, name, error);
            }
        }
    }
}

void FieldReader::read(const FieldType& type, void* value, const Json& from) {
    switch (type.kind) {
        case FieldKind::Bool:
            if (!from.isBool() && !from.isNull()) wrongKind("true or false", from);
            *static_cast<bool*>(value) = from.asBool();
            return;
        case FieldKind::Enum:
            // A known name is stored at once. Other text falls through to the whole numbers and is
            // refused there, while a number is taken even if no member has it.
            if (const auto named = from.isText() ? enumValue(type.names, from.asText()) : std::nullopt) {
                return storeInteger(type, value, *named);
            }
            [[fallthrough]];
        case FieldKind::Integer:
            if (!from.isNumber() && !from.isNull()) wrongKind("a whole number", from);
            return storeInteger(type, value, from.asInteger());
        case FieldKind::Real:
            if (!from.isNumber() && !from.isNull()) wrongKind("a number", from);
            if (type.size == sizeof(float))
                *static_cast<float*>(value) = float(from.asNumber());
            else
                *static_cast<double*>(value) = from.asNumber();
            return;
        case FieldKind::Text:
            if (!from.isText() && !from.isNull()) wrongKind("a text", from);
            *static_cast<std::string*>(value) = from.asText();
            return;
        case FieldKind::Floats:
        case FieldKind::Integers:
            // A row has a fixed length, so a shorter or longer list is refused before anything is
            // stored.
            if (!from.isNull() && from.size() != type.size) wrongKind("a row of numbers", from);
            for (std::size_t i = 0; i < type.size; ++i) {
                if (type.kind == FieldKind::Floats)
                    static_cast<float*>(value)[i] = float(from[i].asNumber());
                else
                    static_cast<std::int32_t*>(value)[i] = std::int32_t(from[i].asInteger());
            }
            return;
        case FieldKind::Color: *static_cast<Color*>(value) = readColor(from); return;
        case FieldKind::Json: *static_cast<Json*>(value) = from; return;
        case FieldKind::List:
        case FieldKind::Map:
        case FieldKind::Optional: return readContainer(type, value, from);
        case FieldKind::Record: return read(*type.record(value), from);
        case FieldKind::Shared: return readShared(type, value, from);
        case FieldKind::Asset:
        case FieldKind::Template: {
            // Null and empty text both mean no asset and skip the lookup.
            const bool isNone = from.isNull() || from.asText("").empty();
            if (!type.assign(value, isNone ? nullptr : findAsset(type, from))) {
                wrongKind(("a " + std::string(type.name)).c_str(), from);
            }
            return;
        }
        case FieldKind::Reference: return readReference(type, *static_cast<LifeLink*>(value), from);
        case FieldKind::Custom: type.fromJson(value, from); return;
    }
}

void FieldReader::readContainer(const FieldType& type, void* value, const Json& from) {
    // Clearing first means that content replaces what was there and isn't added to it, and that
    // null leaves the container empty.
    type.container->clear(value);
    if (from.isNull()) return;
    const auto add = [&](const Json* key, const Json& item) {
        // add() hands over the places for a new key and item, which are filled by the same rules
        // as fields. Lists and optionals come without a key.
        type.container->add(value, [&](void* newKey, void* newItem) {
            if (key) read(*type.key, newKey, *key);
            read(*type.element, newItem, item);
        });
    };
    if (type.kind == FieldKind::Optional) {
        add(nullptr, from);
    } else if (type.kind == FieldKind::Map) {
        if (!from.isObject()) wrongKind("an object", from);
        for (const auto& [name, item] : from.members()) {
            const Json key = keyValue(*type.key, name);
            add(&key, item);
        }
    } else {
        if (!from.isList()) wrongKind("a list", from);
        for (const Json& item : from.items()) add(nullptr, item);
    }
}

void FieldReader::readShared(const FieldType& type, void* value, const Json& from) {
    if (from.isNull()) return void(type.assign(value, nullptr));
    std::shared_ptr<Record> record;
    // "type" chooses a class by its registered name; without it the declared class is made. An
    // unknown name, or a class that has no maker, leaves the record empty and is refused below.
    if (const std::string& name = from["type"].asText(); !name.empty()) {
        const ClassInfo* info = ClassInfo::find(name);
        if (info && info->make) record.reset(info->make());
    } else if (type.make) {
        record = type.make();
    }
    // The field takes the record before its members are read, so a class that doesn't fit is
    // refused first. The local pointer shares ownership, and the members read below reach the
    // field's record as well.
    if (!record || !type.assign(value, record))
        wrongKind(("a kind of " + std::string(type.name)).c_str(), from);
    Json members = from;
    // "type" only chose the class and would otherwise be reported as an unknown member, unless the
    // record has a field of that name.
    if (!findField(*record, "type")) members.remove("type");
    read(*record, members);
}

void FieldReader::readReference(const FieldType&, LifeLink&, const Json& from) {
    // Null leaves the link as it is.
    if (!from.isNull()) wrongKind("nothing (references work inside templates only)", from);
}

std::shared_ptr<Asset> FieldReader::findAsset(const FieldType& type, const Json& address) {
    // Templates all come from one loader, whatever class the field declares; other assets use the
    // loader of their own class.
    return AssetLibrary::load(type.kind == FieldKind::Template ? "Template" : type.assetKind,
                              address.asText());
}

void FieldReader::onUnknownMember(const Record&, std::string_view, const Json&) {}

void FieldReader::onWrongValue(const Record&, std::string_view name, const JsonError& error) {
    throw JsonError(std::string(name) + ": " + error.problem, error.line);
}

void read(Record& record, const Json& from) { FieldReader().read(record, from); }

void FieldCopier::copy(const Record& from, Record& to) {
    // The distances come from the class of `from` and are applied to `to`, so both must be laid
    // out alike. They must also be two objects: containers are cleared before they are filled,
    // which would empty the source.
    for (const Field& field : fieldsOf(from)) {
        if (!field.isConst) copy(*field.type, field.in(from), field.in(to));
    }
}

void FieldCopier::copy(const FieldType& type, const void* from, void* to) {
    if (type.isPlain) return type.copy(to, from);
    if (type.kind == FieldKind::Reference) {
        // The link still points at the source's target after this; redirect() then gets the chance
        // to turn it to another.
        type.copy(to, from);
        redirect(*static_cast<LifeLink*>(to));
    } else if (type.kind == FieldKind::Record) {
        copy(*type.record(const_cast<void*>(from)), *type.record(to));
    } else if (type.kind == FieldKind::Shared) {
        const Record* record = type.record(const_cast<void*>(from));
        // Null, or a record whose class has no maker, is copied as a pointer, so both sides share
        // it. Otherwise the target gets a record of its own, of the source's actual class and not
        // just the declared one.
        if (!record || !record->type().make) return type.copy(to, from);
        const std::shared_ptr<Record> copied(record->type().make());
        copy(*record, *copied);
        type.assign(to, copied);
    } else {
        type.container->clear(to);
        // What is left must have a container. Items are copied one by one through copy(), so that
        // references and shared records inside lists and maps are treated like those in fields.
        type.container->each(from, [&](const void* key, const void* value) {
            type.container->add(to, [&](void* newKey, void* newValue) {
                if (key) copy(*type.key, key, newKey);
                copy(*type.element, value, newValue);
            });
        });
    }
}
