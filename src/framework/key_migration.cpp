/*
 * Renames stored preferences and keeps the kind of each value, which it finds out by reading with
 * telling fallbacks.
 */
#include "framework/key_migration.h"

#include <limits>

#include "engine/preferences.h"

void moveStoredValue(std::string_view oldKey, std::string_view newKey) {
    if (!Preferences::has(oldKey)) return;
    // A value reads back as the kind that it was written as; as any other it gives the fallback.
    constexpr std::int32_t low = std::numeric_limits<std::int32_t>::min(),
                           high = std::numeric_limits<std::int32_t>::max();
    const std::int32_t whole = Preferences::getInt(oldKey, low);
    const float real = Preferences::getFloat(oldKey, std::numeric_limits<float>::quiet_NaN());
    // Two different fallbacks agree only when a whole number is really stored. For a stored text
    // they give low and high, then the float gives NaN, which never equals itself, so the text
    // branch runs.
    if (whole == Preferences::getInt(oldKey, high))
        Preferences::setInt(newKey, whole);
    else if (real == real)
        Preferences::setFloat(newKey, real);
    else
        Preferences::setText(newKey, Preferences::getText(oldKey));
    Preferences::remove(oldKey);
    Preferences::save();
}

void moveStoredValues(std::initializer_list<std::pair<std::string_view, std::string_view>> oldToNew) {
    // Pairs run in order: with a to b and then b to c, the value of a ends under c.
    for (const auto& [oldKey, newKey] : oldToNew) moveStoredValue(oldKey, newKey);
}
