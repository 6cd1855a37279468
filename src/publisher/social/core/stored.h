// Social records that outlast a run. They are kept as they travel.
#pragma once

#include "framework/saving/stored_record.h"
#include "publisher/social/core/wire.h"

namespace VimbelSocial {

template <class T>
void store(std::string_view key, const T& value) {
    storeJson(key, toWire(value));
}

template <class T>
std::optional<T> stored(std::string_view key) {
    std::optional<T> value;
    const auto read = [&](const Json& record) { value = wireAs<T>(record); };
    loadJson(key, read, "TournamentDataStoreInternalJson");
    return value;
}

}  // namespace VimbelSocial
