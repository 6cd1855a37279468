/*
 * Keeps colour keys sorted by time and blends linearly between the two around the asked time; keys
 * read from JSON pass through the same sorting constructor.
 */
#include "engine/core/gradient.h"

#include <algorithm>

#include "engine/base/json.h"

Gradient::Gradient(std::vector<GradientKey> keys) : keys_(std::move(keys)) {
    // Stable, so keys of equal Time keep their given order, which decides the colour there.
    std::stable_sort(keys_.begin(), keys_.end(),
                     [](const GradientKey& a, const GradientKey& b) { return a.Time < b.Time; });
}

Color Gradient::operator()(float time) const {
    if (keys_.empty()) return {};
    // The first key strictly later than time, so the divisor below is positive even where keys
    // share a Time.
    const auto after = std::upper_bound(keys_.begin(), keys_.end(), time,
                                        [](float t, const GradientKey& key) { return t < key.Time; });
    if (after == keys_.begin()) return keys_.front().Value;
    if (after == keys_.end()) return keys_.back().Value;
    const GradientKey& before = after[-1];
    return lerp(before.Value, after->Value, (time - before.Time) / (after->Time - before.Time));
}

Gradient Gradient::fromJson(const Json& json) {
    if (!json.isList() && !json.isNull()) throw JsonError("\"" + json.text() + "\" is no gradient");
    std::vector<GradientKey> keys;
    // At least 1, so a lone colour lands on 0; three colours get 0, 0.5 and 1.
    const float last = std::max(1.f, float(json.size()) - 1);
    for (const Json& item : json.items()) {
        GradientKey& key = keys.emplace_back();
        if (item.isObject()) {
            read(key, item);
        } else {
            FieldReader().read(fieldType<Color>(), &key.Value, item);
            key.Time = float(keys.size() - 1) / last;
        }
    }
    return Gradient(std::move(keys));
}

Json Gradient::toJson() const {
    Json::List list;
    for (const GradientKey& key : keys_) list.push_back(write(key));
    return list;
}
