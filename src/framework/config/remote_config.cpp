#include "framework/config/remote_config.h"

#include <algorithm>
#include <limits>

#include "engine/base/format.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "framework/helpers/text_helpers.h"

RemoteConfig& RemoteConfig::GetInstance() {
    static RemoteConfig& instance = *new RemoteConfig;
    return instance;
}

void RemoteConfig::Init(std::string_view json) {
    if (json.empty()) return;
    try {
        const Json document = Json::parse(json);
        if (!document.isObject()) return;
        userTag_ = document["tag"].asText();
        const Json &keys = document["data"]["keys"], &values = document["data"]["values"];
        for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i) {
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

const std::string* RemoteConfig::find(std::string_view key) const {
    const auto found = variables_.find(key);
    return found == variables_.end() ? nullptr : &found->second;
}

std::string RemoteConfig::Get(std::string_view key, std::string_view fallback) const {
    const std::string* text = find(key);
    return text ? *text : std::string(fallback);
}

std::int64_t RemoteConfig::GetLong(std::string_view key, std::int64_t fallback) const {
    const std::string* text = find(key);
    return text ? parseInteger(*text).value_or(fallback) : fallback;
}

std::int32_t RemoteConfig::GetInt(std::string_view key, std::int32_t fallback) const {
    const std::int64_t value = GetLong(key, fallback);
    const bool fits = value >= std::numeric_limits<std::int32_t>::min() &&
                      value <= std::numeric_limits<std::int32_t>::max();
    return fits ? std::int32_t(value) : fallback;
}

bool RemoteConfig::GetBool(std::string_view key, bool fallback) const {
    const std::string* found = find(key);
    if (!found) return fallback;
    const std::string text = lowerCase(std::string(trimmed(*found)));
    return text == "true" || (text != "false" && fallback);
}

// Commas are separators of thousands, wherever they stand.
double RemoteConfig::GetDouble(std::string_view key, double fallback) const {
    const std::string* found = find(key);
    if (!found) return fallback;
    std::string text = *found;
    std::erase(text, ',');
    return parseNumber(text).value_or(fallback);
}

float RemoteConfig::GetFloat(std::string_view key, float fallback) const {
    return float(GetDouble(key, fallback));
}
