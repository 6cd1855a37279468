/*
 * Loads settings records on demand, lays the server's values over them and tells listeners about
 * it. A first request goes from get through load to enter, while an override goes straight to
 * enter. Until UpdateRemoteConfigs is called, records keep their own values; afterwards those in
 * use are updated at once and later ones as they enter. All of this works on one shared State.
 */
#include "framework/config_catalog.h"

#include "engine/asset_library.h"
#include "engine/json.h"
#include "engine/log.h"
#include "framework/settings_records.h"
#include "publisher/remote_config.h"

namespace {

struct State {
    std::vector<std::shared_ptr<Config>> all;
    // By the class that is asked for: the one in use, and the one that was loaded. That one outlives its
    // replacement, since somebody may be reading it just then.
    std::unordered_map<const ClassInfo*, std::shared_ptr<Config>> present, loaded;
    bool isRemoteFetched = false;
    Event<Config&> added, updated, remoteUpdated;
};

State& state() {
    static State& instance = *new State;
    return instance;
}

void updateRemote(Config& config) {
    // A record that names no remote values is passed over and raises no event.
    if (!state().isRemoteFetched || !*config.remote()) return;
    config.Update();
    state().remoteUpdated(config);
}

}  // namespace

std::string Config::feature() const { return featureOf(type()); }

// Reads the list in remote(), where an entry is either "Field" or "Field = key". In the service
// record, "IapStoreCommission" gets the key "Service_IapStoreCommission"; in the app record,
// "AdFreeSkips = AdFreeSkips" gets "AdFreeSkips" without a prefix.
std::vector<Config::RemoteValue> Config::remoteValues() {
    std::vector<RemoteValue> result;
    const std::string prefix = feature() + "_";
    std::string_view rest = remote();
    while (!rest.empty()) {
        const std::size_t end = std::min(rest.find(','), rest.size());
        std::string_view name = rest.substr(0, end);
        // The last entry has no comma, so the step past it is limited to what is left.
        rest.remove_prefix(std::min(end + 1, rest.size()));
        name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
        std::string key;
        if (const std::size_t equals = name.find(" = "); equals != std::string_view::npos) {
            key = name.substr(equals + 3);
            name = name.substr(0, equals);
        }
        const Field* field = findField(*this, name);
        // A misspelt entry in remote() stops here instead of being silently ignored.
        if (!field) throw std::logic_error(std::string(type().name) + " has no field " + std::string(name));
        result.push_back({key.empty() ? prefix + std::string(name) : key, field->type, field->in(*this)});
    }
    return result;
}

void Config::Update() {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    for (const auto& [key, type, value] : remoteValues()) {
        // The present value serves as the fallback, so a key that is absent or unreadable leaves
        // the field as it was.
        const Json present = write(*type, value);
        Json next = present;
        switch (type->kind) {
            case FieldKind::Bool: next = Json(remote.GetBool(key, present.asBool())); break;
            case FieldKind::Text: next = Json(remote.Get(key, present.asText())); break;
            case FieldKind::Real: next = Json(remote.GetDouble(key, present.asNumber())); break;
            case FieldKind::Integer:
            case FieldKind::Enum: next = Json(remote.GetInt(key, std::int32_t(present.asInteger()))); break;
            // Only plain kinds can come from the server; a list or a record named in remote() ends
            // up here.
            default: throw std::logic_error(key + " can't be set by the server");
        }
        FieldReader().read(*type, value, next);
    }
}

// A copy of what the content says, so that the content stays as it is whatever the server or the game sets.
static std::shared_ptr<Config> load(const ClassInfo& info) {
    std::shared_ptr<Config> written;
    if (AssetLibrary::exists("DataAsset", info.name))
        written = std::dynamic_pointer_cast<Config>(AssetLibrary::load("DataAsset", info.name));
    // The asset may be of a derived class, so the copy is made of the asset's own class to hold
    // all its fields. Without an asset, the record keeps the defaults from its class.
    std::shared_ptr<Config> config(dynamic_cast<Config*>((written ? written->type() : info).make()));
    if (written) FieldCopier().copy(*written, *config);
    return config;
}

Config& ConfigCatalog::get(const ClassInfo& info) {
    if (const auto known = state().present.find(&info); known != state().present.end()) return *known->second;
    const std::shared_ptr<Config> config = load(info);
    state().loaded[&info] = config;
    return enter(info, config, &ConfigAdded());
}

Config* ConfigCatalog::find(std::string_view feature) {
    // Finding a record also loads it. If two classes share a feature, the first in the list is
    // taken.
    for (const ClassInfo* record : settingsRecords()) {
        if (featureOf(*record) == feature) return &get(*record);
    }
    return nullptr;
}

Config& ConfigCatalog::enter(const ClassInfo& info, std::shared_ptr<Config> config, Event<Config&>* event) {
    if (!config) throw std::invalid_argument("No " + std::string(info.name) + " was given");
    // Done before the record is entered and announced, so that listeners of the event find the
    // server's values already in it.
    updateRemote(*config);
    // For a class that is new here, the old pointer is null and matches nothing in the list. A
    // replacement takes the old record out, and the new one goes to the end.
    std::erase(state().all, std::exchange(state().present[&info], config));
    state().all.push_back(config);
    (*event)(*config);
    return *config;
}

void ConfigCatalog::remove(const ClassInfo& info) {
    // Both maps let go of the record, so it lives on only if somebody else shares it.
    if (const auto entry = state().present.extract(&info)) std::erase(state().all, entry.mapped());
    state().loaded.erase(&info);
}

void ConfigCatalog::UpdateRemoteConfigs() {
    // Set first, so that a record loaded by a listener during the loop is updated as it enters.
    state().isRemoteFetched = true;
    // A copy, because listeners may load or replace records and so change the list under the loop.
    const auto present = state().all;
    for (const auto& config : present) updateRemote(*config);
}

// Searches only the records in use and loads none, so a key of a record not yet asked for gives
// nothing. The result points into its record.
std::optional<Config::RemoteValue> ConfigCatalog::remoteValue(std::string_view key) {
    for (const auto& config : state().all) {
        for (const auto& value : config->remoteValues()) {
            if (value.key == key) return value;
        }
    }
    return std::nullopt;
}

const std::vector<std::shared_ptr<Config>>& ConfigCatalog::all() { return state().all; }
Event<Config&>& ConfigCatalog::ConfigAdded() { return state().added; }
Event<Config&>& ConfigCatalog::ConfigUpdated() { return state().updated; }
Event<Config&>& ConfigCatalog::RemoteConfigUpdated() { return state().remoteUpdated; }
