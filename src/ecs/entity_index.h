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

// Finds the keys in a record: one as a rule, or a list of them.
template <class Key>
class KeyedIndex : public IEntityIndex {
public:
    using GetKey = std::function<Key(const IComponent& record)>;
    using GetKeys = std::function<std::vector<Key>(const IComponent& record)>;

protected:
    KeyedIndex(std::string name, IGroup& group, int component, GetKey getKey)
        : IEntityIndex(std::move(name), group, component), getKey_(std::move(getKey)) {}
    KeyedIndex(std::string name, IGroup& group, int component, GetKeys getKeys)
        : IEntityIndex(std::move(name), group, component), getKeys_(std::move(getKeys)) {}

    virtual void addUnder(const Key& key, Entity& entity) = 0;
    virtual void removeUnder(const Key& key, Entity& entity) = 0;

private:
    void add(const IComponent& record, Entity& entity) final {
        if (getKey_) return addUnder(getKey_(record), entity);
        for (const Key& key : getKeys_(record)) addUnder(key, entity);
    }
    void remove(const IComponent& record, Entity& entity) final {
        if (getKey_) return removeUnder(getKey_(record), entity);
        for (const Key& key : getKeys_(record)) removeUnder(key, entity);
    }

    const GetKey getKey_;
    const GetKeys getKeys_;
};

// One entity a key. A second one is refused; the change that caused it has happened all the same.
template <class E, class Key>
class PrimaryEntityIndex final : public KeyedIndex<Key> {
public:
    template <class Get>
    PrimaryEntityIndex(std::string name, Group<E>& group, int component, Get getKey)
        : KeyedIndex<Key>(std::move(name), group, component, std::move(getKey)) {
        this->Activate();
    }
    ~PrimaryEntityIndex() override { this->Deactivate(); }

    E* GetEntity(const Key& key) const {
        const auto found = entities_.find(key);
        return found == entities_.end() ? nullptr : static_cast<E*>(found->second);
    }
    std::string toString() const override { return "PrimaryEntityIndex(" + this->name() + ")"; }

private:
    void addUnder(const Key& key, Entity& entity) override {
        if (entities_.emplace(key, &entity).first->second != &entity) {
            throw EntityIndexException("Entity for key '" + keyText(key) + "' already exists!",
                                       "Only one entity for a primary key is allowed.");
        }
        if (!entity.findHold(*this)) entity.Retain(*this);
    }
    // The refused entity has no entry here; the key is another one's.
    void removeUnder(const Key& key, Entity& entity) override {
        const auto found = entities_.find(key);
        if (found == entities_.end() || found->second != &entity) return;
        entities_.erase(found);
        if (entity.findHold(*this)) entity.Release(*this);
    }
    void clear() override {
        for (const auto& [key, entity] : std::exchange(entities_, {})) {
            if (entity->findHold(*this)) entity->Release(*this);
        }
    }

    std::unordered_map<Key, Entity*> entities_;
};

// Any number of entities a key.
template <class E, class Key>
class EntityIndex final : public KeyedIndex<Key> {
public:
    template <class Get>
    EntityIndex(std::string name, Group<E>& group, int component, Get getKey)
        : KeyedIndex<Key>(std::move(name), group, component, std::move(getKey)) {
        this->Activate();
    }
    ~EntityIndex() override { this->Deactivate(); }

    EntitySnapshot<E> GetEntities(const Key& key) const {
        const auto found = sets_.find(key);
        return found == sets_.end() ? EntitySnapshot<E>() : EntitySnapshot<E>(found->second.entities.list());
    }
    std::string toString() const override { return "EntityIndex(" + this->name() + ")"; }

private:
    // Holds its entities itself, since one of them may be in several.
    struct Set final : EntityOwner {
        explicit Set(const EntityIndex& index) : index(index) {}
        std::string toString() const override { return index.toString(); }

        const EntityIndex& index;
        EntitySet entities;
    };

    void addUnder(const Key& key, Entity& entity) override {
        Set& set = sets_.try_emplace(key, *this).first->second;
        if (!entity.findHold(set)) entity.Retain(set, set.entities.add(entity));
    }
    void removeUnder(const Key& key, Entity& entity) override {
        const auto found = sets_.find(key);
        const EntityHold* hold = found == sets_.end() ? nullptr : entity.findHold(found->second);
        if (!hold) return;
        found->second.entities.remove(hold->slot);
        entity.Release(found->second);
    }
    void clear() override {
        for (const auto& [key, set] : std::exchange(sets_, {})) {
            for (Entity* entity : *set.entities.list()) entity->Release(set);
        }
    }

    std::unordered_map<Key, Set> sets_;
};
