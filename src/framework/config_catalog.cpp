#include "framework/config_catalog.h"

#include "engine/asset_library.h"
#include "engine/json.h"
#include "engine/log.h"
#include "publisher/remote_config.h"

namespace {

struct State {
    std::vector<std::shared_ptr<Config>> all;
    bool isRemoteFetched = false;
    Event<Config&> added, updated, remoteUpdated;
};

State& state() {
    static State& instance = *new State;
    return instance;
}

void updateRemote(Config& config) {
    if (!state().isRemoteFetched || !*config.remote()) return;
    config.Update();
    state().remoteUpdated(config);
}

}  // namespace

std::string Config::feature() const {
    std::string_view name = type().name;
    name.remove_prefix(std::min(name.rfind(':') + 1, name.size()));
    for (const std::string_view start : {"Scriptable", "Prefab"}) {
        if (name.starts_with(start)) name.remove_prefix(start.size());
    }
    if (name.ends_with("Config")) name.remove_suffix(6);
    return std::string(name);
}

std::vector<Config::RemoteValue> Config::remoteValues() {
    std::vector<RemoteValue> result;
    const std::string prefix = feature() + "_";
    std::string_view rest = remote();
    while (!rest.empty()) {
        const std::size_t end = std::min(rest.find(','), rest.size());
        std::string_view name = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 1, rest.size()));
        name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
        std::string key;
        if (const std::size_t equals = name.find(" = "); equals != std::string_view::npos) {
            key = name.substr(equals + 3);
            name = name.substr(0, equals);
        }
        const Field* field = findField(*this, name);
        if (!field) throw std::logic_error(std::string(type().name) + " has no field " + std::string(name));
        result.push_back({key.empty() ? prefix + std::string(name) : key, field->type, field->in(*this)});
    }
    return result;
}

void Config::Update() {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    for (const auto& [key, type, value] : remoteValues()) {
        const Json present = write(*type, value);
        Json next = present;
        switch (type->kind) {
            case FieldKind::Bool: next = Json(remote.GetBool(key, present.asBool())); break;
            case FieldKind::Text: next = Json(remote.Get(key, present.asText())); break;
            case FieldKind::Real: next = Json(remote.GetDouble(key, present.asNumber())); break;
            case FieldKind::Integer:
            case FieldKind::Enum: next = Json(remote.GetInt(key, std::int32_t(present.asInteger()))); break;
            default: throw std::logic_error(key + " can't be set by the server");
        }
        FieldReader().read(*type, value, next);
    }
}

Config& ConfigCatalog::get(const ClassInfo& info) {
    for (const auto& config : state().all) {
        if (&config->type() == &info) return *config;
    }
    std::shared_ptr<Config> config;
    if (AssetLibrary::exists("DataAsset", info.name)) {
        config = std::dynamic_pointer_cast<Config>(AssetLibrary::load("DataAsset", info.name));
    }
    if (!config) config.reset(dynamic_cast<Config*>(info.make()));
    return enter(info, std::move(config), &ConfigAdded());
}

Config* ConfigCatalog::find(std::string_view feature) {
    for (const std::string kind : {"Scriptable", "Prefab"}) {
        if (const ClassInfo* info = ClassInfo::find(kind + std::string(feature) + "Config")) return &get(*info);
    }
    return nullptr;
}

Config& ConfigCatalog::enter(const ClassInfo& info, std::shared_ptr<Config> config, Event<Config&>* event) {
    if (!config) throw std::invalid_argument("No " + std::string(info.name) + " was given");
    remove(info);
    updateRemote(*config);
    Config& entered = *state().all.emplace_back(std::move(config));
    (*event)(entered);
    return entered;
}

void ConfigCatalog::remove(const ClassInfo& info) {
    std::erase_if(state().all, [&](const auto& config) { return &config->type() == &info; });
}

void ConfigCatalog::UpdateRemoteConfigs() {
    state().isRemoteFetched = true;
    const auto present = state().all;
    for (const auto& config : present) updateRemote(*config);
}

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
