// An entity: a row of component slots, addressed by index, and the list of those who hold it.
//
// Entities live in a context, which hears of every change before anyone else. A destroyed entity is reused as
// soon as its last owner lets it go, so whoever keeps one beyond the moment retains it. The typed layer
// derives one class a context from it, with accessors for each component by name.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ecs/component.h"
#include "engine/core/event.h"

class Entity;
class IContext;

// Whoever retains entities. Entities list their owners, so an owner outlives its last hold.
class EntityOwner {
public:
    virtual std::string toString() const = 0;

protected:
    ~EntityOwner() = default;
};

struct EntityHold {
    const EntityOwner* owner;
    std::uint32_t slot;
};

class Entity {
public:
    virtual ~Entity() = default;
    Entity(const Entity&) = delete;

    // Each has the context's own work behind it; handlers may change this and any other entity.
    Event<Entity&, int, IComponent&> OnComponentAdded;
    Event<Entity&, int, IComponent&> OnComponentRemoved;
    Event<Entity&, int, IComponent&, IComponent&> OnComponentReplaced;  // the old record, the new one
    Event<Entity&> OnEntityReleased;
    Event<Entity&> OnDestroyEntity;

    // Counts the creations of the context; a reused entity gets a new one.
    int creationIndex() const { return creationIndex_; }
    bool isEnabled() const { return isEnabled_; }
    int totalComponents() const;
    const ContextInfo& contextInfo() const;

    bool HasComponent(int index) const { return slots_[index] != nullptr; }
    bool HasComponents(const std::vector<int>& indices) const;
    bool HasAnyComponent(const std::vector<int>& indices) const;
    IComponent& GetComponent(int index) const {
        if (!slots_[index])
            throwMissing("get", index, "You should check if an entity has the component before getting it.");
        return *slots_[index];
    }
    template <class T>
    T& GetComponent(int index) const {
        return static_cast<T&>(GetComponent(index));
    }
    std::vector<IComponent*> GetComponents() const;  // both in ascending order of the index
    std::vector<int> GetComponentIndices() const;

    void AddComponent(int index, IComponent& component);
    void RemoveComponent(int index);
    // Adds when there is none yet; without a record it removes.
    void ReplaceComponent(int index, IComponent* component);
    void RemoveAllComponents();

    // A record to fill and then to add; its fields still hold the values of its last use.
    IComponent& CreateComponent(int index);
    template <class T>
    T& CreateComponent(int index) {
        return static_cast<T&>(CreateComponent(index));
    }
    ComponentPool& GetComponentPool(int index);

    // The owner may leave a number with the entity, such as its place in the owner's set.
    void Retain(const EntityOwner& owner, std::uint32_t slot = 0);
    void Release(const EntityOwner& owner);
    const EntityHold* findHold(const EntityOwner& owner) const {
        for (const EntityHold& hold : holds_) {
            if (hold.owner == &owner) return &hold;
        }
        return nullptr;
    }
    const std::vector<EntityHold>& holds() const { return holds_; }
    int retainCount() const { return int(holds_.size()); }

    void Destroy();

    std::string toString() const;  // "Entity_12(ActiveItemComponent, ViewComponent)"

protected:
    Entity() = default;

private:
    friend class IContext;

    // While listeners hear of an entity it isn't reused, even if the first of them destroyed it.
    class ReuseGuard {
    public:
        explicit ReuseGuard(Entity& entity) : entity_(entity) { ++entity.reuseGuards_; }
        ReuseGuard(const ReuseGuard&) = delete;
        ~ReuseGuard() {
            if (--entity_.reuseGuards_ == 0 && entity_.holds_.empty()) entity_.becomeFree();
        }

    private:
        Entity& entity_;
    };
    void becomeFree();

    void take(int index);
    int nextIndex(int from) const;
    std::string describe(const char* verb, int index, const char* preposition) const;
    [[noreturn]] void throwMissing(const char* verb, int index, const char* hint) const;
    [[noreturn]] static void throwDisabled(const std::string& message);

    std::unique_ptr<IComponent*[]> slots_;
    std::vector<std::uint64_t> filled_;  // a bit for each filled slot
    std::vector<EntityHold> holds_;
    IContext* context_ = nullptr;
    std::uint32_t place_ = 0;  // in the context's set of living or retained entities
    int creationIndex_ = 0;
    int reuseGuards_ = 0;
    bool isEnabled_ = false;
    bool isListed_ = false;  // among the context's living entities
};
