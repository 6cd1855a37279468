// Systems that handle once a pass what has changed since the last one.
//
//     struct FooSystem final : ReactiveSystem<GameEntity> {
//         FooSystem() : ReactiveSystem(game(), {GameMatcher::Activated().Added()}) {}
//         void Execute(Entities activated) override;
//     };
//
// A system collects from its construction on. What its own work changes comes with the next pass. Entities
// for which the trigger no longer holds by then are passed over, unless the system has a filter of its own.
#pragma once

#include <initializer_list>

#include "ecs/collector.h"
#include "ecs/system.h"

// What all of them share.
class CollectingSystem : public IReactiveSystem {
public:
    void Activate() override { collector_.Activate(); }
    void Deactivate() override { collector_.Deactivate(); }
    void Clear() override { collector_.ClearCollectedEntities(); }
    virtual std::string toString() const = 0;

protected:
    explicit CollectingSystem(std::vector<Collector::Watched> watched) : collector_(std::move(watched)) {}
    std::string simpleName() const;

    template <class E>
    static std::vector<Collector::Watched> watch(Context<E>& context,
                                                 std::initializer_list<TriggerOnEvent<E>> triggers) {
        std::vector<Collector::Watched> watched;
        for (const auto& trigger : triggers)
            watched.push_back({&context.GetGroup(trigger.matcher), trigger.groupEvent});
        return watched;
    }

    Collector collector_;
};

// The pass, for entities of any context.
class FilteringSystem : public CollectingSystem {
public:
    void Execute() final;
    std::string toString() const override;  // "ReactiveSystem(FooSystem)"

protected:
    using CollectingSystem::CollectingSystem;

private:
    struct Pass;
    virtual bool accepts(Entity& entity) = 0;
    virtual void work(const std::vector<Entity*>& entities) = 0;

    std::vector<Entity*> buffer_;  // lent to the pass that runs
};

template <class E>
class ReactiveSystem : public FilteringSystem {
protected:
    using Entities = EntityRange<E>;

    ReactiveSystem(Context<E>& context, std::initializer_list<TriggerOnEvent<E>> triggers)
        : FilteringSystem(watch(context, triggers)) {}

    virtual bool Filter(E& entity) { return collector_.stillHolds(entity); }
    virtual void Execute(Entities entities) = 0;

private:
    bool accepts(Entity& entity) final { return Filter(static_cast<E&>(entity)); }
    void work(const std::vector<Entity*>& entities) final {
        Execute(Entities(entities.data(), entities.size()));
    }
};

// Learns only that something has changed. Changes made by its own Trigger are dropped.
template <class E>
class UnfilteredReactiveSystem : public CollectingSystem {
public:
    void Execute() final {
        if (collector_.count() == 0) return;
        Trigger();
        collector_.ClearCollectedEntities();
    }
    std::string toString() const override { return "UnfilteredReactiveSystem(" + simpleName() + ")"; }

protected:
    UnfilteredReactiveSystem(Context<E>& context, std::initializer_list<TriggerOnEvent<E>> triggers)
        : CollectingSystem(watch(context, triggers)) {}

    virtual void Trigger() = 0;
};
