/*
 * Flattens each settings record into rows of plain values for the debug console and writes typed
 * changes back into the live record. addSettingsPages registers one page per record class, and
 * settingsPage builds its rows through settingsOf. A row keeps only the feature and the path, so
 * change looks the value up again before writing. ConfigUpdated is raised after a successful
 * change.
 */
#include "framework/config/settings_pages.h"

#include "device/debug_console.h"
#include "engine/base/json.h"
#include "framework/config/config_catalog.h"
#include "framework/config/settings_records.h"
#include "framework/helpers/text_helpers.h"

namespace {

// One plain value, however deep in its record it lies: "Tiers[2].Price".
struct Setting {
    std::string path;
    const FieldType& type;
    // Points into the live record, so a Setting must not outlive it.
    void* value;
};

// Declared ahead because the two overloads call each other: a record collects its fields, and a
// field may hold records.
void collect(const Setting& setting, std::vector<Setting>& all);

void collect(const std::string& prefix, Record& record, std::vector<Setting>& all) {
    for (const Field& field : fieldsOf(record))
        collect({prefix + std::string(field.name), *field.type, field.in(record)}, all);
}

void collect(const Setting& setting, std::vector<Setting>& all) {
    const FieldType& type = setting.type;
    if (type.isPlain) return all.push_back(setting);
    if (type.container) {
        int index = 0;
        // Lists give no key, so their items are counted from 0; maps show the key itself. For
        // "Tiers[2].Price" the field gives "Tiers", the third item adds "[2]", and its record adds
        // "." and "Price".
        type.container->each(setting.value, [&](const void* key, const void* item) {
            const std::string place = key ? write(*type.key, key).text() : toText(index++);
            collect({setting.path + "[" + place + "]", *type.element, const_cast<void*>(item)}, all);
        });
    } else if (Record* record = type.record ? type.record(setting.value) : nullptr) {
        collect(setting.path + ".", *record, all);
    }
}

std::vector<Setting> settingsOf(Config& config) {
    std::vector<Setting> all;
    collect("", config, all);
    return all;
}

bool isSecret(const Config& config, const Setting& setting) {
    // The feature is part of the searched name, so a telling record name covers all its texts.
    // "ServiceAdjustAppToken" contains "token" and is covered; numbers never are.
    const std::string name = config.feature() + setting.path;
    const auto says = [&](const char* word) { return containsIgnoringCase(name, word); };
    return setting.type.kind == FieldKind::Text && (says("secret") || says("token") || says("appkey"));
}

std::string textOf(const Setting& setting) {
    const Json value = write(setting.type, setting.value);
    if (setting.type.kind == FieldKind::Color) return toHex(*static_cast<const Color*>(setting.value));
    if (setting.type.names) {
        // A number without a name in the list falls through and is shown as a number.
        const std::string_view name = enumName(setting.type.names, value.asInteger());
        if (!name.empty()) return std::string(name);
    }
    return value.isText() ? value.asText() : value.text();
}

// Texts and names are typed without quotes.
Json valueOf(const std::string& typed, const FieldType& type) {
    // Typing 5 into a text must give "5" and not a number. For other types, a word such as Bottom
    // isn't JSON and is passed on as text for the reader to interpret.
    if (type.kind == FieldKind::Text) return typed;
    try {
        return Json::parse(typed);
    } catch (const JsonError&) {
        return typed;
    }
}

// By its path, because the record may have been replaced since the page was made.
void change(const std::string& feature, const std::string& path, const std::string& typed) {
    Config& config = *ConfigCatalog::find(feature);
    for (const Setting& setting : settingsOf(config)) {
        if (setting.path != path) continue;
        // Kept because a failed read may already have altered part of the value. It is put back
        // before the error goes on to the caller, and no listener hears of the attempt.
        const Json before = write(setting.type, setting.value);
        try {
            FieldReader().read(setting.type, setting.value, valueOf(typed, setting.type));
        } catch (const JsonError&) {
            FieldReader().read(setting.type, setting.value, before);
            throw;
        }
        return ConfigCatalog::ConfigUpdated()(config);
    }
}

}  // namespace

static std::vector<DebugOption> settingsPage(const std::string& feature) {
    Config& config = *ConfigCatalog::find(feature);
    std::unordered_map<const void*, std::string> remoteKeys;
    // A remote value and its row point at the same field, so the address joins them. Rows without
    // a match get an empty key.
    for (const auto& remote : config.remoteValues()) remoteKeys[remote.value] = remote.key;

    std::vector<DebugOption> rows;
    for (const Setting& setting : settingsOf(config)) {
        DebugOption& row = rows.emplace_back(DebugOption{remoteKeys[setting.value], setting.path});
        const bool isCovered = isSecret(config, setting);
        const std::string text = textOf(setting);
        const auto set = [feature, path = setting.path](const std::string& to) { change(feature, path, to); };
        // The text is the one from when the page was made. An empty secret is shown as empty, so
        // that one can see it isn't set.
        row.read = [shown = isCovered && !text.empty() ? "•••" : text] { return shown; };
        if (setting.type.kind == FieldKind::Bool)
            row.act = [=] { set(text == "true" ? "false" : "true"); };
        else if (!isCovered)
            row.write = set;
    }
    return rows;
}

void addSettingsPages() {
    for (const ClassInfo* record : settingsRecords()) {
        const std::string feature = featureOf(*record);
        DebugConsole::page(feature, [feature] { return settingsPage(feature); });
    }
}
