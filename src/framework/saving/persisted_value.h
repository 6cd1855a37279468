// A value of the game that outlasts it: a unique component and its place in the player's progress.
//
//     Add<PersistedValue<CompletedLevelsComponent, GameEntity>>(contexts.game,
//     GameMatcher::CompletedLevels(),
//                                                               "Coilvane.CompletedLevels");
//
// The component is there once the feature is initialized, follows progress that arrives later, and is written
// whenever it changes.
#pragma once

#include "ecs/reactive_system.h"
#include "framework/saving/key_migration.h"
#include "framework/saving/user_data.h"

template <class Component, class E>
class PersistedValue final : public ReactiveSystem<E>, public IInitializeSystem, public ITearDownSystem {
public:
    using Value = decltype(Component::Value);

    PersistedValue(Context<E>& context, const Matcher<E>& component, std::string key, Value fallback = {})
        : ReactiveSystem<E>(context, {component.Added()}),
          context_(context),
          index_(component.indices().front()),
          key_(std::move(key)),
          fallback_(std::move(fallback)) {}

    void Initialize() override {
        load();
        UserData::Instance().Loaded += {this, &PersistedValue::load};
    }
    void TearDown() override { UserData::Instance().Loaded -= {this, &PersistedValue::load}; }

protected:
    bool Filter(E& entity) override { return entity.HasComponent(index_); }
    void Execute(EntityRange<E> entities) override {
        for (E& entity : entities) store(entity.template GetComponent<Component>(index_).Value);
    }

private:
    void load() {
        E* holder = context_.GetSingleEntity(index_);
        if (!holder) holder = &context_.CreateEntity();
        auto& component = holder->template CreateComponent<Component>(index_);
        component.Value = stored();
        holder->ReplaceComponent(index_, &component);
    }

    Value stored() const {
        UserData& data = UserData::Instance();
        if constexpr (std::is_same_v<Value, std::int32_t>)
            return data.GetInt(key_, fallback_);
        else if constexpr (std::is_same_v<Value, float>)
            return data.GetFloat(key_, fallback_);
        else
            return data.GetString(key_, fallback_);
    }
    void store(const Value& value) const {
        UserData& data = UserData::Instance();
        if constexpr (std::is_same_v<Value, std::int32_t>)
            data.SetInt(key_, value);
        else if constexpr (std::is_same_v<Value, float>)
            data.SetFloat(key_, value);
        else
            data.SetString(key_, value);
    }

    Context<E>& context_;
    const int index_;
    const std::string key_;
    const Value fallback_;
};

// First of all, what an earlier version kept under other keys moves to where it is looked for now.
class MoveStoredValuesSystem final : public IInitializeSystem {
public:
    using Keys = std::vector<std::pair<std::string, std::string>>;  // old and new
    explicit MoveStoredValuesSystem(Keys keys) : keys_(std::move(keys)) {}
    void Initialize() override {
        for (const auto& [from, to] : keys_) moveStoredValue(from, to);
    }

private:
    const Keys keys_;
};
