// Field lists: how a class tells the rest of the house what it holds.
//
//     struct NoAdsPopupView : ModalUiPopup {
//         Ref<UiButton> OkButton;
//         Ref<UiLabel> Title;
//         FIELDS(ModalUiPopup, OkButton, Title)
//     };
//
// That one line makes the class known by its name and lets templates, configurations, saved records, messages
// and remote settings be read and written. A const field is written and never read. The types of the fields
// must be complete where FIELDS stands. What the line stands for is compiled once, in the source file that
// has its header's name, so a header with fields always has one.
//
// Each field comes with a FieldType, a small table that says what the value is and how to reach into it; all
// work on fields is ordinary code over these tables.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/math.h"

class Asset;
class FieldVisitor;
class Json;
class JsonError;
class LifeLink;
class Object;
struct Record;
struct FieldType;
template <class T>
class Ref;
template <class T>
class RefOrNone;
template <class T>
class TemplateOf;

struct Field {
    std::string_view name;
    const FieldType* type;
    std::ptrdiff_t offset;  // from the record that holds it
    bool isConst;

    void* in(const Record& record) const;
};

// A class with a field list, as it registers itself before main(). Two of one name end the program there.
class ClassInfo {
public:
    using Make = Record* (*)();
    using List = void (*)(Record&, FieldVisitor&);

    ClassInfo(std::string_view name, std::string_view baseName, Make make, List list);
    ClassInfo(const ClassInfo&) = delete;

    const std::string_view name;
    const std::string_view baseName;
    const Make make;  // none for abstract classes
    const ClassInfo* base() const { return find(baseName); }

    static const ClassInfo* find(std::string_view name);
    static std::vector<const ClassInfo*> all();

private:
    friend const std::vector<Field>& fieldsOf(const Record& record);
    const List list_;
    mutable std::vector<Field> fields_;
    mutable std::once_flag listed_;
};

// Notes what FIELDS names, the base class first.
class FieldVisitor {
public:
    FieldVisitor(const Record& record, std::vector<Field>& all) : record_(record), all_(all) {}
    template <class... T>
    void operator()(const char* names, T&... values);
    void operator()() {}

private:
    void add(std::string_view& names, const FieldType& type, const void* value, bool isConst);

    const Record& record_;
    std::vector<Field>& all_;
};

// The base of everything with a field list.
struct Record {
    virtual ~Record() = default;
    virtual const ClassInfo& type() const;
    void listFields(FieldVisitor&) {}
};

// All fields, those of base classes first.
const std::vector<Field>& fieldsOf(const Record& record);
const Field* findField(const Record& record, std::string_view name);

inline void* Field::in(const Record& record) const {
    return reinterpret_cast<char*>(const_cast<Record*>(&record)) + offset;
}

enum class FieldKind : std::uint8_t {
    Bool,
    Integer,  // of `size` bytes, signed or not
    Real,     // float or double by `size`
    Text,
    Enum,      // of `size` bytes, with `names` when the enumeration tells them
    Floats,    // a vector, turn, rectangle or box: `size` floats in a row
    Integers,  // the same of 32-bit integers
    Color,
    List,       // and sets: `container`, `element`
    Map,        // `container`, `key`, `element`
    Optional,   // `container` of at most one `element`
    Record,     // a record by value
    Shared,     // std::shared_ptr to a record, perhaps of a derived class
    Asset,      // std::shared_ptr to an asset, written as its address
    Reference,  // Ref to a scene object or behaviour, written as a path; `fits` tells a fitting one
    Template,   // TemplateOf, written as the template's name; `fits` tells what its root must carry
    Json,
    Custom,  // reads and writes itself: T::fromJson, toJson
};

// Any container, seen as a row of keys and values; a list has no keys.
struct ContainerAccess {
    void (*each)(const void* container, const std::function<void(const void* key, const void* value)>&);
    void (*add)(void* container, const std::function<void(void* key, void* value)>& fill);
    void (*clear)(void* container);
};

struct FieldType {
    FieldKind kind;
    std::uint8_t size = 0;
    bool isSigned = false;
    std::string_view name = {};       // the class behind a record, reference or asset; the enumeration
    std::string_view assetKind = {};  // Asset: among which ones it is looked up
    const char* names = nullptr;
    const FieldType* element = nullptr;
    const FieldType* key = nullptr;
    const ContainerAccess* container = nullptr;
    bool isOptional = false;  // RefOrNone
    bool isPlain = true;      // no reference can lie in it
    void (*copy)(void* to, const void* from) = nullptr;
    Record* (*record)(void* value) = nullptr;  // Record, Shared and Asset: what is there
    bool (*assign)(void* value,
                   const std::shared_ptr<Record>&) = nullptr;  // Shared, Asset, Template; false: wrong class
    std::shared_ptr<Record> (*make)() = nullptr;               // Shared: one of the declared class
    bool (*fits)(const Object*) = nullptr;                     // Reference, Template
    void (*fromJson)(void* value, const Json&) = nullptr;      // Custom; throws JsonError
    void (*toJson)(const void* value, Json&) = nullptr;
};

// "Linear, InSine = 4, OutSine" for an enumeration that offers `const char* enumNames(E)` beside itself.
std::string_view enumName(const char* names, std::int64_t value);
std::optional<std::int64_t> enumValue(const char* names, std::string_view name);

// Writes all fields under their exact names, those of base classes first; enumerations as numbers.
Json write(const Record& record);
Json write(const FieldType& type, const void* value);

// Reads values into fields. Unknown members are ignored, absent ones keep what they have, null empties, and
// lists are replaced. Enumerations may be given by name. A value of a wrong kind throws JsonError that names
// the field; read into a new record where half a one would hurt.
class FieldReader {
public:
    virtual ~FieldReader() = default;
    void read(Record& record, const Json& from);
    virtual void read(const FieldType& type, void* value, const Json& from);

protected:
    // What a text can't say by itself. The plain reader loads assets and templates by their address and
    // refuses references, which mean something inside a template only.
    virtual void readReference(const FieldType& type, LifeLink& value, const Json& from);
    virtual std::shared_ptr<Asset> findAsset(const FieldType& type, const Json& address);
    virtual void onUnknownMember(const Record& record, std::string_view name, const Json& value);
    // Goes on with the next field if it returns.
    virtual void onWrongValue(const Record& record, std::string_view name, const JsonError& error);

private:
    void readContainer(const FieldType& type, void* value, const Json& from);
    void readShared(const FieldType& type, void* value, const Json& from);
};

void read(Record& record, const Json& from);

// Copies the fields of a record into another one of its class. Records behind shared pointers are copied too;
// assets stay shared.
class FieldCopier {
public:
    virtual ~FieldCopier() = default;
    void copy(const Record& from, Record& to);

protected:
    // What a copied reference is to point to, when that isn't what the original points to.
    virtual void redirect(LifeLink&) {}

private:
    void copy(const FieldType& type, const void* from, void* to);
};

// --- the machinery behind FIELDS ---

template <class T>
constexpr std::string_view className() {
    const std::string_view text = __PRETTY_FUNCTION__;
    constexpr std::string_view unnamed = "(anonymous namespace)::";
    std::size_t start = text.find("T = ") + 4;
    if (text.substr(start, unnamed.size()) == unnamed) start += unnamed.size();
    return text.substr(start, text.find_first_of(";]", start) - start);
}

template <class T>
constexpr std::string_view assetKind() {
    if constexpr (requires { typename T::AssetKind; }) return className<typename T::AssetKind>();
    return className<T>();
}

// Whether a header belongs to this source file, or is this source file: "ui/ui_label.h",
// "src/ui/ui_label.cpp".
consteval bool isHomeOf(std::string_view header, std::string_view source) {
    const auto stem = [](std::string_view path) {
        path.remove_prefix(path.rfind('/') + 1);
        return path.substr(0, path.rfind('.'));
    };
    return stem(header) == stem(source);
}

// Every file that sees a class knows that there is a classInfo for it...
template <class T>
struct ClassOf {
    friend const ClassInfo& classInfo(ClassOf);
};
template <class T, class Base, bool isHome>
struct Reflection : ClassOf<T> {};

// ...and the source file of its header's name compiles it. Where that file is missing, the linker misses
// classInfo.
template <class T, class Base>
struct Reflection<T, Base, true> : ClassOf<T> {
    static constexpr ClassInfo::Make make() {
        if constexpr (std::is_default_constructible_v<T>) return []() -> Record* { return new T; };
        return nullptr;
    }
    static void list(Record& record, FieldVisitor& visit) { static_cast<T&>(record).listFields(visit); }
    static inline const ClassInfo info{className<T>(), className<Base>(), make(), &list};

    [[gnu::used]] friend const ClassInfo& classInfo(ClassOf<T>) { return info; }
};

#define FIELDS(Base, ...) FIELDS_COMPILED_IF(isHomeOf(__FILE__, __BASE_FILE__), Base, __VA_ARGS__)
// A class template has no home, so whoever uses one compiles its fields.
#define TEMPLATE_FIELDS(Base, ...) FIELDS_COMPILED_IF(true, Base, __VA_ARGS__)
#define FIELDS_COMPILED_IF(isHome, Base, ...)                                               \
    const ClassInfo& type() const override {                                                \
        return classInfo(Reflection<std::remove_cvref_t<decltype(*this)>, Base, isHome>()); \
    }                                                                                       \
    template <class Visitor>                                                                \
    void listFields(Visitor& visit) {                                                       \
        Base::listFields(visit);                                                            \
        visit(__VA_OPT__(#__VA_ARGS__, __VA_ARGS__));                                       \
    }

template <class T>
const FieldType& fieldType();

template <class... T>
void FieldVisitor::operator()(const char* names, T&... values) {
    std::string_view rest = names;
    (add(rest, fieldType<std::remove_const_t<T>>(), &values, std::is_const_v<T>), ...);
}

namespace detail {

template <class T>
struct SharedTo {
    using Type = void;
};
template <class T>
    requires std::is_base_of_v<Record, T>
struct SharedTo<std::shared_ptr<T>> {
    using Type = T;
};
template <class T>
struct RefTo {
    using Type = void;
};
template <class T>
struct RefTo<Ref<T>> {
    using Type = T;
};
template <class T>
struct RefTo<RefOrNone<T>> {
    using Type = T;
};
template <class T>
struct TemplateTo {
    using Type = void;
};
template <class T>
struct TemplateTo<TemplateOf<T>> {
    using Type = T;
};
template <class T>
struct OptionalOf {
    using Type = void;
};
template <class T>
struct OptionalOf<std::optional<T>> {
    using Type = T;
};
// A shared handle on a plain value or a list, as entity components hold them.
template <class T>
    requires(!std::is_base_of_v<Record, T>)
struct OptionalOf<std::shared_ptr<T>> {
    using Type = T;
};

template <class T>
concept MapLike = requires { typename T::mapped_type; };
template <class T>
concept SetLike = !MapLike<T> && requires { typename T::key_type; };
template <class T>
concept ListLike = requires(T list) { list.push_back(typename T::value_type()); };

template <class T>
constexpr ContainerAccess accessTo{
    .each =
        [](const void* container, const std::function<void(const void*, const void*)>& see) {
            const T& all = *static_cast<const T*>(container);
            if constexpr (MapLike<T>) {
                for (const auto& [key, value] : all) see(&key, &value);
            } else if constexpr (SetLike<T> || ListLike<T>) {
                for (const typename T::value_type& value : all) see(nullptr, &value);
            } else if (all) {
                see(nullptr, &*all);
            }
        },
    .add =
        [](void* container, const std::function<void(void*, void*)>& fill) {
            T& all = *static_cast<T*>(container);
            if constexpr (MapLike<T>) {
                typename T::key_type key{};
                typename T::mapped_type value{};
                fill(&key, &value);
                all.insert_or_assign(std::move(key), std::move(value));
            } else if constexpr (requires { typename T::element_type; }) {
                all = std::make_shared<typename T::element_type>();
                fill(nullptr, all.get());
            } else {
                typename T::value_type value{};
                fill(nullptr, &value);
                if constexpr (SetLike<T>)
                    all.insert(std::move(value));
                else if constexpr (ListLike<T>)
                    all.push_back(std::move(value));
                else
                    all = std::move(value);
            }
        },
    .clear = [](void* container) { *static_cast<T*>(container) = T{}; },
};

template <class T>
constexpr const char* namesOf() {
    if constexpr (requires(T value) { enumNames(value); }) return enumNames(T{});
    return nullptr;
}

// std::shared_ptr to a record or an asset.
template <class T>
FieldType sharedType() {
    FieldType type{.kind = std::is_base_of_v<Asset, T> ? FieldKind::Asset : FieldKind::Shared,
                   .name = className<T>()};
    if constexpr (std::is_base_of_v<Asset, T>) type.assetKind = assetKind<T>();
    type.record = [](void* value) -> Record* { return static_cast<std::shared_ptr<T>*>(value)->get(); };
    type.assign = [](void* value, const std::shared_ptr<Record>& record) {
        *static_cast<std::shared_ptr<T>*>(value) = std::dynamic_pointer_cast<T>(record);
        return !record || *static_cast<std::shared_ptr<T>*>(value);
    };
    if constexpr (std::is_default_constructible_v<T> && !std::is_base_of_v<Asset, T>) {
        type.make = []() -> std::shared_ptr<Record> { return std::make_shared<T>(); };
    }
    return type;
}

template <class T>
FieldType typeOf() {
    using K = FieldKind;
    using SharedClass = typename SharedTo<T>::Type;
    using Target = typename RefTo<T>::Type;
    using Made = typename TemplateTo<T>::Type;
    using Inner = typename OptionalOf<T>::Type;
    if constexpr (std::is_same_v<T, bool>) {
        return {.kind = K::Bool};
    } else if constexpr (std::is_enum_v<T>) {
        return {.kind = K::Enum,
                .size = sizeof(T),
                .isSigned = true,
                .name = className<T>(),
                .names = namesOf<T>()};
    } else if constexpr (std::is_integral_v<T>) {
        return {.kind = K::Integer, .size = sizeof(T), .isSigned = std::is_signed_v<T>};
    } else if constexpr (std::is_floating_point_v<T>) {
        return {.kind = K::Real, .size = sizeof(T)};
    } else if constexpr (std::is_same_v<T, std::string>) {
        return {.kind = K::Text};
    } else if constexpr (std::is_same_v<T, Color>) {
        return {.kind = K::Color};
    } else if constexpr (std::is_same_v<T, Vector2Int> || std::is_same_v<T, RectInt>) {
        return {.kind = K::Integers, .size = sizeof(T) / sizeof(std::int32_t)};
    } else if constexpr (std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> ||
                         std::is_same_v<T, Quaternion> || std::is_same_v<T, Rect> || std::is_same_v<T, Box>) {
        return {.kind = K::Floats, .size = sizeof(T) / sizeof(float)};
    } else if constexpr (std::is_same_v<T, Json>) {
        return {.kind = K::Json};
    } else if constexpr (!std::is_void_v<SharedClass>) {
        return sharedType<SharedClass>();
    } else if constexpr (!std::is_void_v<Target>) {
        FieldType type{.kind = K::Reference, .name = className<Target>()};
        type.isOptional = std::is_same_v<T, RefOrNone<Target>>;
        type.fits = [](const Object* object) { return dynamic_cast<const Target*>(object) != nullptr; };
        return type;
    } else if constexpr (!std::is_void_v<Made>) {
        FieldType type{.kind = K::Template, .name = className<Made>()};
        type.fits = [](const Object* object) { return dynamic_cast<const Made*>(object) != nullptr; };
        type.assign = [](void* value, const std::shared_ptr<Record>& asset) {
            return static_cast<T*>(value)->assign(asset);
        };
        return type;
    } else if constexpr (!std::is_void_v<Inner>) {
        return {.kind = K::Optional, .element = &fieldType<Inner>(), .container = &accessTo<T>};
    } else if constexpr (std::is_base_of_v<Record, T>) {
        FieldType type{.kind = K::Record, .name = className<T>()};
        type.record = [](void* value) -> Record* { return static_cast<T*>(value); };
        return type;
    } else if constexpr (requires(const Json& json) {
                             { T::fromJson(json) } -> std::same_as<T>;
                         }) {
        FieldType type{.kind = K::Custom, .name = className<T>()};
        type.fromJson = [](void* value, const Json& json) { *static_cast<T*>(value) = T::fromJson(json); };
        type.toJson = [](const void* value, Json& json) { json = static_cast<const T*>(value)->toJson(); };
        return type;
    } else if constexpr (MapLike<T>) {
        return {.kind = K::Map,
                .element = &fieldType<typename T::mapped_type>(),
                .key = &fieldType<typename T::key_type>(),
                .container = &accessTo<T>};
    } else {
        static_assert(SetLike<T> || ListLike<T>, "no field of this type; give it fromJson and toJson");
        return {.kind = K::List, .element = &fieldType<typename T::value_type>(), .container = &accessTo<T>};
    }
}

template <class T>
FieldType describe() {
    FieldType type = typeOf<T>();
    type.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    type.isPlain = type.container ? type.element->isPlain && (!type.key || type.key->isPlain)
                                  : type.kind != FieldKind::Reference && type.kind != FieldKind::Record &&
                                        type.kind != FieldKind::Shared;
    return type;
}

}  // namespace detail

template <class T>
const FieldType& fieldType() {
    static const FieldType type = detail::describe<T>();
    return type;
}
