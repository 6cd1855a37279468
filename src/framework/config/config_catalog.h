// All settings, each loaded when it is first asked for and then handed out as the same object until it is
// replaced.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "framework/config/config.h"

class ConfigCatalog {
public:
    template <class T>
    static T& Get() {
        return static_cast<T&>(get(classOf<T>()));
    }
    // By the name of its feature: "Coin" for ScriptableCoinConfig.
    static Config* find(std::string_view feature);
    // Puts another variant in the place of the present one.
    template <class T>
    static void OverrideConfig(std::shared_ptr<T> config) {
        enter(classOf<T>(), std::move(config), &ConfigUpdated());
    }
    // The same by the class that the object has.
    static void OverrideConfig(const std::shared_ptr<Config>& config) {
        enter(config->type(), config, &ConfigUpdated());
    }
    // The next one who asks gets it anew.
    static void RemoveConfig(const Config& config) { remove(config.type()); }
    template <class T>
    static void RemoveConfig() {
        remove(classOf<T>());
    }

    // From now on the server's values count, for what is here and for what comes.
    static void UpdateRemoteConfigs();
    static const std::vector<std::shared_ptr<Config>>& all();  // those in use, in the order of their coming

    static Event<Config&>& ConfigAdded();
    static Event<Config&>& ConfigUpdated();
    static Event<Config&>& RemoteConfigUpdated();

private:
    template <class T>
    static const ClassInfo& classOf() {
        static const ClassInfo& info = *ClassInfo::find(className<T>());
        return info;
    }
    static Config& get(const ClassInfo& info);
    static Config& enter(const ClassInfo& info, std::shared_ptr<Config> config, Event<Config&>* event);
    static void remove(const ClassInfo& info);
};

// The name by which a record's settings are read; it stands beside the record: Configs::Coin->Enabled.
template <class T>
struct ConfigOf {
    T* operator->() const { return &ConfigCatalog::Get<T>(); }
    T& operator*() const { return ConfigCatalog::Get<T>(); }
};
