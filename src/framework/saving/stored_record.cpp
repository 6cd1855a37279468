/*
 * Writes JSON as text among the preferences and hands it back, parsed, to the caller's function;
 * damaged text is copied to a second key and logged, while the original stays in place.
 */
#include "framework/saving/stored_record.h"

#include "engine/base/log.h"
#include "engine/base/preferences.h"

void storeJson(std::string_view key, const Json& value) {
    Preferences::setText(key, value.text());
    Preferences::save();
}

static void reportDamage(const std::string& key, const std::string& text, const JsonError& fault,
                         std::string_view reporter) {
    const std::string copyKey = key + ".Damaged";
    // The copy is also the mark that this text was reported: the same text stays silent on later
    // loads, while another damaged one replaces the copy and is logged again.
    if (Preferences::getText(copyKey) == text) return;
    Preferences::setText(copyKey, text);
    logError(reporter, "Failed to deserialize " + key + ": " + fault.what() + ")");
}

bool loadJson(std::string_view key, const std::function<void(const Json&)>& read, std::string_view reporter) {
    const std::string text = Preferences::getText(key);
    if (text.empty()) return false;
    try {
        const Json value = Json::parse(text);
        if (value.isNull()) return false;
        // Runs inside the try, so JSON that parses but makes `read` throw a JsonError counts as
        // damaged too. Other exceptions reach the caller.
        read(value);
        return true;
    } catch (const JsonError& fault) {
        reportDamage(std::string(key), text, fault, reporter);
        return false;
    }
}
