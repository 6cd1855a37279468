/*
 * Moves a stored value by looking up its entry for the kind, writing the value under the new key
 * with the setter of that kind, and then removing the old key.
 */
#include "framework/saving/key_migration.h"

#include "engine/base/preferences.h"

void moveStoredValue(std::string_view oldKey, std::string_view newKey) {
    // Equal keys must end here, or the value would be written onto itself and then removed below.
    if (oldKey == newKey || !Preferences::has(oldKey)) return;
    for (const Preferences::Entry& entry : Preferences::all()) {
        if (entry.key != oldKey) continue;
        switch (entry.kind) {
            case Preferences::Entry::Integer: Preferences::setInt(newKey, Preferences::getInt(oldKey)); break;
            case Preferences::Entry::Float:
                Preferences::setFloat(newKey, Preferences::getFloat(oldKey));
                break;
            case Preferences::Entry::Text: Preferences::setText(newKey, entry.text); break;
        }
    }
    Preferences::remove(oldKey);
    Preferences::save();
}

// Pairs run in the given order, so {a, b} followed by {b, c} carries the value of a on to c.
void moveStoredValues(std::initializer_list<std::pair<std::string_view, std::string_view>> oldToNew) {
    for (const auto& [oldKey, newKey] : oldToNew) moveStoredValue(oldKey, newKey);
}
