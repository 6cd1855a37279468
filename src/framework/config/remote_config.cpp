/*
 * Keeps the server's values as plain texts by key and turns them into numbers or truths only when
 * they are asked for. Init may be called repeatedly, each document being laid over the earlier
 * ones. A text that doesn't fit the wanted type counts as absent, so the caller's fallback
 * applies.
 */
#include "framework/config/remote_config.h"

#include <algorithm>

#include "engine/base/format.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "framework/helpers/text_helpers.h"

static constexpr std::size_t LongestTag = 500;  // it goes with every report

RemoteConfig& RemoteConfig::GetInstance() {
    // Never destroyed, so it can still be read while other statics are being torn down.
    static RemoteConfig& instance = *new RemoteConfig;
    return instance;
}

void RemoteConfig::Init(std::string_view json) {
    if (json.empty()) return;
    try {
        // Parsing comes before any change, so a malformed document leaves the earlier values and
        // tag alone.
        const Json document = Json::parse(json);
        if (!document.isObject()) return;
        userTag_ = document["tag"].asText().substr(0, LongestTag);
        const Json &keys = document["data"]["keys"], &values = document["data"]["values"];
        for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i) {
            // A null takes the key away, which brings the fallback back. Texts are kept without
            // quotes and others as JSON: 5 becomes "5".
            if (values[i].isNull())
                variables_.erase(keys[i].asText());
            else
                variables_[keys[i].asText()] = values[i].isText() ? values[i].asText() : values[i].text();
        }
        if (keys.size() > values.size()) logWarning("RemoteConfig", "The document has more keys than values");
    } catch (const JsonError& error) {
        logWarning("RemoteConfig", std::string("The document can't be read: ") + error.what());
    }
}

std::optional<std::string> RemoteConfig::text(std::string_view key) const {
    const auto found = variables_.find(key);
    if (found == variables_.end()) return {};
    return found->second;
}

std::optional<std::int64_t> RemoteConfig::longInteger(std::string_view key) const {
    return parseInteger(Get(key, ""));
}

std::optional<std::int32_t> RemoteConfig::integer(std::string_view key) const {
    const std::optional<std::int64_t> value = longInteger(key);
    // 3000000000 would turn into -1294967296 in 32 bits, so it is refused rather than wrapped.
    if (!value || *value != std::int32_t(*value)) return {};
    return std::int32_t(*value);
}

std::optional<bool> RemoteConfig::truth(std::string_view key) const {
    const std::string word = lowerCase(std::string(trimmed(Get(key, ""))));
    if (word != "true" && word != "false") return {};
    return word == "true";
}

// Commas are separators of thousands, wherever they stand.
std::optional<double> RemoteConfig::number(std::string_view key) const {
    std::string digits = Get(key, "");
    // "1,234.5" becomes "1234.5", but "1,5" becomes "15".
    std::erase(digits, ',');
    return parseNumber(digits);
}
