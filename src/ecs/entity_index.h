// Indexes find entities by a value in one of their components, without a search.
//
//     index.GetEntity("golden")   // the snake skin with that id, or none
//
// An index follows a group. Whoever listens to the same group later finds each change in the index already.
#pragma once

#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "ecs/group.h"
#include "ecs/vesk_exception.h"
#include "engine/base/math.h"

class IEntityIndex : public EntityOwner {
public:
    IEntityIndex(const IEntityIndex&) = delete;
    virtual ~IEntityIndex() = default;

    const std::string& name() const { return name_; }
    void Activate();
    void Deactivate();

protected:
    // The key lies in the component of that index, which all members of the group have.
    IEntityIndex(std::string name, IGroup& group, int component)
        : name_(std::move(name)), group_(group), component_(component) {}

    virtual void add(const IComponent& record, Entity& entity) = 0;
    virtual void remove(const IComponent& record, Entity& entity) = 0;
    virtual void clear() = 0;

private:
    void entityAdded(IGroup& group, Entity& entity, int index, IComponent& component);
    void entityRemoved(IGroup& group, Entity& entity, int index, IComponent& component);
    const IComponent& recordOf(const Entity& entity, int index, const IComponent& changed) const;

    const std::string name_;
    IGroup& group_;
    const int component_;
};

// Reads a key from a record: keyOf<&SkinIdComponent::Value>.
template <auto Field>
struct FieldTraits;
template <class Component, class Key, Key Component::* Field>
struct FieldTraits<Field> {
    static const Key& read(const IComponent& record) { return static_cast<const Component&>(record).*Field; }
};
template <auto Field>
constexpr auto keyOf = &FieldTraits<Field>::read;

// How a key reads in a message.
std::string keyText(const std::string& key);
std::string keyText(Vector2Int key);
template <class Key>
std::string keyText(const Key& key) {
    if constexpr (std::is_enum_v<Key>) {
        if constexpr (requires { enumNames(key); })
            return std::string(enumName(enumNames(key), std::int64_t(key)));
        return std::to_string(std::int64_t(key));
    } else if constexpr (std::is_arithmetic_v<Key>) {
        return std::to_string(key);
    } else if constexpr (requires { key.toString(); }) {
        return key.toString();
    } else {
        return std::string(className<Key>());
    }
}

// One entity a key. A second one is refused; the change that caused it has happened all the same.
template <class E, class Key>
class PrimaryEntityIndex : public IEntityIndex {
public:
    using GetKey = std::function<Key(const IComponent& record)>;

    PrimaryEntityIndex(std::string name, Group<E>& group, int component, GetKey getKey)
        : IEntityIndex(std::move(name), group, component), getKey_(std::move(getKey)) {
        Activate();
    }
    ~PrimaryEntityIndex() override { Deactivate(); }

    E* GetEntity(const Key& key) const {
        const auto found = entities_.find(key);
        return found == entities_.end() ? nullptr : static_cast<E*>(found->second);
    }
    std::string toString() const override { return "PrimaryEntityIndex(" + name() + ")"; }

protected:
    void add(const IComponent& record, Entity& entity) override {
        const Key key = getKey_(record);
        if (!entities_.emplace(key, &entity).second) {
            throw EntityIndexException("Entity for key '" + keyText(key) + "' already exists!",
                                       "Only one entity for a primary key is allowed.");
        }
        entity.Retain(*this);
    }
    // The refused entity has no entry here; the key is another one's.
    void remove(const IComponent& record, Entity& entity) override {
        const auto found = entities_.find(getKey_(record));
        if (found == entities_.end() || found->second != &entity) return;
        entities_.erase(found);
        entity.Release(*this);
    }
    void clear() override {
        for (const auto& [key, entity] : std::exchange(entities_, {})) entity->Release(*this);
    }

private:
    const GetKey getKey_;
    std::unordered_map<Key, Entity*> entities_;
};

// Any number of entities a key.
template <class E, class Key>
class EntityIndex : public IEntityIndex {
public:
    using GetKey = std::function<Key(const IComponent& record)>;

    EntityIndex(std::string name, Group<E>& group, int component, GetKey getKey)
        : IEntityIndex(std::move(name), group, component), getKey_(std::move(getKey)) {
        Activate();
    }
    ~EntityIndex() override { Deactivate(); }

    EntitySnapshot<E> GetEntities(const Key& key) const {
        const auto found = entities_.find(key);
        return found == entities_.end() ? EntitySnapshot<E>() : EntitySnapshot<E>(found->second.list());
    }
    std::string toString() const override { return "EntityIndex(" + name() + ")"; }

protected:
    void add(const IComponent& record, Entity& entity) override {
        entity.Retain(*this, entities_[getKey_(record)].add(entity));
    }
    void remove(const IComponent& record, Entity& entity) override {
        const EntityHold* hold = entity.findHold(*this);
        if (!hold) return;
        entities_[getKey_(record)].remove(hold->slot);
        entity.Release(*this);
    }
    void clear() override {
        for (const auto& [key, entities] : std::exchange(entities_, {})) {
            for (Entity* entity : *entities.list()) entity->Release(*this);
        }
    }

private:
    const GetKey getKey_;
    std::unordered_map<Key, EntitySet> entities_;
};
