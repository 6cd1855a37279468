// Social records that outlast a run, as JSON among the preferences.
#pragma once

#include "engine/base/preferences.h"
#include "publisher/social/core/wire.h"
#include "publisher/vimbel_log.h"

namespace VimbelSocial {

template <class T>
void store(std::string_view key, const T& value) {
    Preferences::setText(key, toWire(value).text());
}

// None when nothing is stored, or nothing that can be read.
template <class T>
std::optional<T> stored(std::string_view key) {
    const std::string text = Preferences::getText(key);
    try {
        const Json tree = text.empty() ? Json() : Json::parse(text);
        if (tree.isNull()) return std::nullopt;
        return wireAs<T>(tree);
    } catch (const JsonError& fault) {
        VimbelLog::LogError("TournamentDataStoreInternalJson", fault.what());
        return std::nullopt;
    }
}

}  // namespace VimbelSocial
