// Records, lists and maps among the preferences, each a text of JSON under its key.
//
// One that can't be read counts as absent, and costs nothing else. It is reported once, stays until another
// is stored, and is kept from then on under KEY.Damaged, for whoever mends it.
#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/base/json.h"
#include "engine/core/fields.h"

void storeJson(std::string_view key, const Json& value);
// False when there is none, or none that `read` can take without a JsonError.
bool loadJson(std::string_view key, const std::function<void(const Json&)>& read,
              std::string_view reporter = "Saving");

template <class T>
void storeRecord(std::string_view key, const T& value) {
    storeJson(key, write(fieldType<T>(), &value));
}

template <class T>
std::optional<T> loadRecord(std::string_view key) {
    T value;
    const auto read = [&](const Json& json) { FieldReader().read(fieldType<T>(), &value, json); };
    return loadJson(key, read) ? std::optional<T>(std::move(value)) : std::nullopt;
}
