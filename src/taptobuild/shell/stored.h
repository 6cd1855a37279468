// What the mode remembers from one visit to the next, in the preferences.
//
//     Add<StoredFlag>(game, TapToBuildMatcher::IdleOfferSeen(), "IdleOfferSeen");
//     Add<StoredInt<StoreOfferIndexComponent>>(game, TapToBuildMatcher::StoreOfferIndex(),
//     "StoreOfferIndex");
//
// The unique component is there once its feature is initialized.
#pragma once

#include "components/tap_to_build.h"
#include "ecs/reactive_system.h"
#include "framework/saving/player_prefs.h"

namespace TapToBuild {

// For systems that keep something stored. Trigger() writes at the end of the pass in which anything changed
// it, so that goods reach the disk in the same frame as their price; and for the last changes of a visit.
class SavingSystem : public CollectingSystem, public ICleanupSystem, public ITearDownSystem {
public:
    void Execute() final {}
    void Cleanup() final;
    void TearDown() final { Cleanup(); }
    std::string toString() const final { return simpleName(); }

protected:
    SavingSystem(std::initializer_list<TriggerOnEvent<TapToBuildEntity>> changes)
        : CollectingSystem(watch(mode(), changes)) {}

    virtual void Trigger() = 0;
};

class StoredValue : public SavingSystem, public IInitializeSystem {
public:
    SystemClass systemClass() const override { return SystemClass::named("Stored " + key_); }

protected:
    StoredValue(const Matcher<TapToBuildEntity>& component, std::string key)
        : SavingSystem({component.Added()}), index_(component.indices().front()), key_(std::move(key)) {}

    const int index_;
    const std::string key_;
};

// Stored as 1 when it is set.
struct StoredFlag final : StoredValue {
    StoredFlag(const Matcher<TapToBuildEntity>& flag, std::string key) : StoredValue(flag, std::move(key)) {}
    void Initialize() override;

    void Trigger() override;
};

template <class Component>
struct StoredInt final : StoredValue {
    StoredInt(const Matcher<TapToBuildEntity>& component, std::string key, std::int32_t fallback = 0)
        : StoredValue(component, std::move(key)), fallback_(fallback) {}

    void Initialize() override {
        TapToBuildEntity* holder = mode().GetSingleEntity(index_);
        if (!holder) holder = &mode().CreateEntity();
        auto& component = holder->CreateComponent<Component>(index_);
        component.Value = PlayerPrefs::GetInt(key_, fallback_);
        holder->ReplaceComponent(index_, &component);
    }

    void Trigger() override {
        if (const TapToBuildEntity* holder = mode().GetSingleEntity(index_))
            PlayerPrefs::SetInt(key_, holder->GetComponent<Component>(index_).Value);
    }

private:
    const std::int32_t fallback_;
};

// Records are stored as JSON. A text that can't be read counts as absent: it is logged, and moves to
// KEY.Damaged for whoever wants to mend it.
void storeRecord(const std::string& key, const Record& record);
bool readStoredRecord(const std::string& key, Record& record);
template <class T>
std::optional<T> loadRecord(const std::string& key) {
    T record;
    return readStoredRecord(key, record) ? std::optional<T>(std::move(record)) : std::nullopt;
}

}  // namespace TapToBuild
