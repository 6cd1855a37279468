#include "framework/saving/stored_values.h"

#include "engine/base/preferences.h"

void StoredValues::keep(const Matcher<GameEntity>& component, void (*load)(), void (*save)(GameEntity&)) {
    const auto onChange = [save](IGroup&, Entity& holder, int, IComponent&) {
        save(static_cast<GameEntity&>(holder));
    };
    values_.push_back({&game_.GetGroup(component), load, onChange});
}

void StoredValues::Initialize() {
    for (const Value& value : values_) {
        value.holders->OnEntityAdded += value.save;
        value.load();
    }
}

void StoredValues::TearDown() {
    for (const Value& value : values_) value.holders->OnEntityAdded -= value.save;
}

static void reportDamage(const std::string& key) { logWarning("Saving", key + " is damaged"); }

std::int32_t storedNumber(const std::string& key, std::int32_t fallback, std::int32_t lowest,
                          std::int32_t highest) {
    const std::int32_t number = Preferences::getInt(key, fallback);
    if (number < lowest || number > highest) reportDamage(key);
    return std::clamp(number, lowest, highest);
}

std::optional<std::int32_t> storedCount(const std::string& key, std::int32_t highest) {
    if (!Preferences::has(key)) return {};
    const std::int32_t count = Preferences::getInt(key, -1);
    if (count >= 0 && count <= highest) return count;
    reportDamage(key);
    return {};
}

static std::string textOf(DateTime time, char separator) {
    return toText(time, "yyyy-MM-dd") + separator + toText(time, "HH:mm:ss");
}

std::optional<DateTime> storedLocalTime(const std::string& key, char separator) {
    if (!Preferences::has(key)) return {};
    const std::string text = Preferences::getText(key);
    std::string standard = text;
    std::ranges::replace(standard, separator, 'T');
    const std::optional<DateTime> time = DateTime::parse(standard);
    // A wait that began on a clock far ahead would never end. A journey or a small correction is less.
    const DateTime latest = Clock::now().addDays(7);
    if (time && textOf(*time, separator) == text && time->year() > 1 && *time <= latest)
        return time->withKind(DateKind::Local);
    reportDamage(key);
    return {};
}

void storeLocalTime(const std::string& key, DateTime time, char separator) {
    Preferences::setText(key, textOf(time, separator));
}
