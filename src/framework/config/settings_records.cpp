/*
 * Picks the settings classes out of all registered ones and derives each one's feature name. The
 * list is made once, so classes must be registered before the first call.
 */
#include "framework/config/settings_records.h"

#include "framework/config/config.h"

static bool isSettingsRecord(const ClassInfo* info) {
    // Starting at the base leaves out Config itself; classes that can't be made are dropped too.
    for (const ClassInfo* base = info->base(); base; base = base->base()) {
        if (base->name == className<Config>()) return info->make != nullptr;
    }
    return false;
}

const std::vector<const ClassInfo*>& settingsRecords() {
    static const auto records = [] {
        std::vector<const ClassInfo*> all = ClassInfo::all();
        std::erase_if(all, std::not_fn(&isSettingsRecord));
        return all;
    }();
    return records;
}

std::string featureOf(const ClassInfo& record) {
    std::string_view name = record.name;
    // Cuts off any namespace; without a colon, npos + 1 is 0 and nothing is cut.
    name.remove_prefix(std::min(name.rfind(':') + 1, name.size()));
    for (const std::string_view start : {"Scriptable", "Prefab"}) {
        if (name.starts_with(start)) name.remove_prefix(start.size());
    }
    if (name.ends_with("Config")) name.remove_suffix(6);
    return std::string(name);
}
