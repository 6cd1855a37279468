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
    const bool isOfAnotherKind = Preferences::has(key) && number != Preferences::getInt(key, ~fallback);
    if (isOfAnotherKind || number < lowest || number > highest) reportDamage(key);
    return std::clamp(number, lowest, highest);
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
    // Near the ends of the calendar nothing could be reckoned from it.
    if (time && textOf(*time, separator) == text && time->year() > 1 && time->year() < 9000)
        return time->withKind(DateKind::Local);
    reportDamage(key);
    return {};
}

void storeLocalTime(const std::string& key, DateTime time, char separator) {
    Preferences::setText(key, textOf(time, separator));
}
