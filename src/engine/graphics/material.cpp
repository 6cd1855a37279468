/*
 * Gives each value name a small number on first use, so that finding a value compares numbers
 * instead of text, and turns sets of values into JSON and back. Numbers follow the order in which
 * names first appear, so they may differ between runs, and JSON holds the names instead. During
 * static initialisation the reader of material files registers itself with the asset library.
 */
#include "engine/graphics/material.h"

#include <fstream>
#include <sstream>

#include "engine/base/json.h"
#include "engine/core/asset_library.h"

// Made on first use, because keys may be made by static initialisers that run before this file's
// own, and never destroyed, so keys keep their names while the program ends.
static std::vector<std::string>& keyNames() {
    static auto& names = *new std::vector<std::string>;
    return names;
}

MaterialKey::MaterialKey(std::string_view name) {
    std::vector<std::string>& names = keyNames();
    // For a new name the search ends at names.end(), which gives exactly the index it receives
    // when it is appended below.
    id_ = int(std::ranges::find(names, name) - names.begin());
    if (std::size_t(id_) == names.size()) names.emplace_back(name);
}

const std::string& MaterialKey::name() const { return keyNames()[std::size_t(id_)]; }

const Color* MaterialValues::find(MaterialKey key) const {
    const auto found = std::ranges::find(values_, key, &Value::key);
    return found == values_.end() ? nullptr : &found->value;
}

float MaterialValues::number(MaterialKey key) const {
    const Color* const value = find(key);
    return value ? value->r : 0;
}

Color MaterialValues::color(MaterialKey key) const {
    const Color* const value = find(key);
    return value ? *value : Color{};
}

void MaterialValues::set(MaterialKey key, Color color) {
    if (const Color* const value = find(key)) {
        *const_cast<Color*>(value) = color;
    } else {
        values_.push_back({key, color});
    }
}

MaterialValues MaterialValues::fromJson(const Json& json) {
    MaterialValues result;
    for (const auto& [name, value] : json.members()) {
        // A plain number goes into r, where number() looks for it: 0.5 becomes {0.5, 0, 0, 0}.
        // Everything else is read over this as a colour.
        Color color{float(value.asNumber()), 0, 0, 0};
        if (!value.isNumber()) FieldReader().read(fieldType<Color>(), &color, value);
        result.set(std::string_view(name), color);
    }
    return result;
}

Json MaterialValues::toJson() const {
    Json result = Json::object();
    for (const Value& value : values_) result.set(value.key.name(), write(fieldType<Color>(), &value.value));
    return result;
}

const char* enumNames(Shader) { return "Solid, Flat, Shadow, Particle, Inked"; }

MaterialValues& Material::global() {
    static MaterialValues values;
    return values;
}

static std::shared_ptr<Asset> readMaterial(const std::string& file, std::string_view) {
    auto material = std::make_shared<Material>();
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    read(*material, Json::parse(text.str()));
    return material;
}
[[maybe_unused]] static const bool isKnown =
    (AssetLibrary::add("Material", {"materials", {".json"}, readMaterial}), true);
