/*
 * Keeps one settings record for each class that is asked for, made at the first request. load()
 * copies the content's values into a new record; enter() lays the server's values over them,
 * registers the record and raises an event. The server's values count only after
 * UpdateRemoteConfigs() was called: it refreshes the records present by then, and later ones get
 * theirs on entering. Records, events and the fetched flag share one State.
 */
#include "framework/config/config_catalog.h"

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/core/asset_library.h"
#include "framework/config/guarded_config.h"
#include "framework/config/remote_config.h"
#include "framework/config/settings_records.h"
#include "framework/helpers/text_list.h"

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
    // Never destroyed, so it can still be used while other static objects are torn down at exit.
    static State& instance = *new State;
    return instance;
}

void updateRemote(Config& config) {
    if (!state().isRemoteFetched || !*config.remote()) return;
    config.Update();
    state().remoteUpdated(config);
}

}  // namespace

std::string Config::feature() const { return featureOf(type()); }

// Pairs each entry of remote() with its key and the field's address in this record, so the result
// is good only as long as the record lives. "Enabled" in ScriptableCoinConfig gets the key
// "Coin_Enabled"; "Enabled = coin_on" would get "coin_on". A name that is no field throws, which
// brings a misspelt one to light.
std::vector<Config::RemoteValue> Config::remoteValues() {
    std::vector<RemoteValue> result;
    for (const std::string_view entry : splitList(remote())) {
        const std::vector<std::string_view> words = splitList(entry, "=");  // the field, and its own key
        const std::string name(words.front());
        const Field* field = findField(*this, name);
        if (!field) throw std::logic_error(std::string(type().name) + " has no field " + name);
        const std::string key = words.size() > 1 ? std::string(words.back()) : feature() + "_" + name;
        result.push_back({key, field->type, field->in(*this)});
    }
    return result;
}

// None when it can't be read as that. "NaN" and "1e99" are numbers, but no price, speed or wait can be one of
// them.
static std::optional<Json> serversValue(const std::string& key, FieldKind kind) {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    switch (kind) {
        case FieldKind::Bool: return remote.truth(key);
        case FieldKind::Text: return remote.text(key);
        case FieldKind::Integer:
        case FieldKind::Enum: return remote.integer(key);
        case FieldKind::Real: {
            const std::optional<double> number = remote.number(key);
            // Comparisons with NaN are false, so it fails here without a test of its own; 1e99
            // fails because a float ends near 3.4e38.
            const bool isUsable = number && std::abs(*number) <= std::numeric_limits<float>::max();
            return isUsable ? number : std::nullopt;
        }
        default: throw std::logic_error(key + " can't be set by the server");
    }
}

void Config::Update() {
    const auto* guarded = dynamic_cast<const GuardedConfig*>(this);
    // Records that aren't guarded count zero faults, so whatever can be read is kept.
    const auto countFaults = [guarded] { return guarded ? guarded->faults().size() : 0; };
    for (const auto& [key, type, value] : remoteValues()) {
        const std::optional<Json> wanted = serversValue(key, type->kind);
        if (wanted) {
            // Saved first, because the new value is written straight into the field and judged
            // there. If the record then has more faults than before, the old value is put back. A
            // record that had one fault and still has one keeps the new value; with two it gets
            // the old one again.
            const Json present = write(*type, value);
            const std::size_t faults = countFaults();
            FieldReader().read(*type, value, *wanted);
            if (countFaults() <= faults) continue;
            FieldReader().read(*type, value, present);
        }
        // Reached when nothing usable came or the value was taken back. An absent key gives the
        // empty default and no warning.
        if (!RemoteConfig::GetInstance().Get(key, "").empty())
            logWarning("Config", "The server's value of " + key + " makes no sense");
    }
}

// A copy of what the content says, so that the content stays as it is whatever the server or the game sets.
static std::shared_ptr<Config> load(const ClassInfo& info) {
    std::shared_ptr<Config> written;
    // Without a colon rfind() gives npos, and npos + 1 wraps round to 0, so the whole name is
    // taken.
    const std::string_view file = info.name.substr(info.name.rfind(':') + 1);  // without a namespace
    if (AssetLibrary::exists("DataAsset", file))
        written = std::dynamic_pointer_cast<Config>(AssetLibrary::load("DataAsset", file));
    // The content may name a more special class than the one asked for, so its own type is made
    // where there is one. What isn't a Config becomes null, which enter() refuses.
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
    for (const ClassInfo* record : settingsRecords()) {
        // Goes through the known classes, not the records in use, so this may load a record and
        // raise ConfigAdded.
        if (featureOf(*record) == feature) return &get(*record);
    }
    return nullptr;
}

Config& ConfigCatalog::enter(const ClassInfo& info, std::shared_ptr<Config> config, Event<Config&>* event) {
    if (!config) throw std::invalid_argument("No " + std::string(info.name) + " was given");
    updateRemote(*config);
    // Puts the new record in place and takes the one it replaces out of the list, so that no class
    // is listed twice. At the first entry the old one is null and nothing is erased. The event
    // follows after that, so a listener that calls get() finds this record.
    std::erase(state().all, std::exchange(state().present[&info], config));
    state().all.push_back(config);
    (*event)(*config);
    return *config;
}

// Lets go of the loaded record too, so the next get() reads the content anew. References from
// earlier calls hold only if somebody else still owns the record.
void ConfigCatalog::remove(const ClassInfo& info) {
    if (const auto entry = state().present.extract(&info)) std::erase(state().all, entry.mapped());
    state().loaded.erase(&info);
}

void ConfigCatalog::UpdateRemoteConfigs() {
    // Set before the loop, since updateRemote() does nothing without it.
    state().isRemoteFetched = true;
    // A copy, because a listener may ask for a further record, which would grow the list during
    // the loop. Such a record has already taken the server's values on entering.
    const auto present = state().all;
    for (const auto& config : present) updateRemote(*config);
}

const std::vector<std::shared_ptr<Config>>& ConfigCatalog::all() { return state().all; }
Event<Config&>& ConfigCatalog::ConfigAdded() { return state().added; }
Event<Config&>& ConfigCatalog::ConfigUpdated() { return state().updated; }
Event<Config&>& ConfigCatalog::RemoteConfigUpdated() { return state().remoteUpdated; }
