// A context holds all entities of one kind: it makes, reuses and destroys them, owns their records, and keeps
// the groups current.
//
// An entity is alive, or destroyed but still retained by someone, or free for reuse. None is ever freed
// before its context, and the contexts outlive systems and scene.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "ecs/entity.h"
#include "ecs/entity_index.h"
#include "ecs/entity_set.h"
#include "ecs/group.h"
#include "ecs/matcher.h"

// A context of any kind: the part that does the work.
class IContext : public EntityOwner {
public:
    IContext(const IContext&) = delete;
    virtual ~IContext();

    Event<IContext&, Entity&> OnEntityCreated;
    // The entity has left the context but still has its components.
    Event<IContext&, Entity&> OnEntityWillBeDestroyed;
    Event<IContext&, Entity&> OnEntityDestroyed;
    Event<IContext&, IGroup&> OnGroupCreated;
    void RemoveAllEventHandlers();

    int totalComponents() const { return int(pools_.size()); }
    const ContextInfo& contextInfo() const { return info_; }
    int count() const { return int(living_.size()); }
    int reusableEntitiesCount() const { return int(reusable_.size()); }
    int retainedEntitiesCount() const { return int(retained_.size()); }
    bool HasEntity(const Entity& entity) const { return entity.context_ == this && entity.isListed_; }

    // The one entity with that component, or a new one that may take it.
    Entity& holderOf(int index);

    void DestroyAllEntities();
    void ResetCreationIndex() { creationIndex_ = 0; }
    void Reset();

    // Forgets the unused records of an index.
    void ClearComponentPool(int index) { pools_[index].clear(); }
    void ClearComponentPools();

    void AddEntityIndex(std::unique_ptr<IEntityIndex> index);
    IEntityIndex& GetEntityIndex(std::string_view name) const;

    std::string toString() const override { return std::string(info_.name); }

protected:
    IContext(int totalComponents, int startCreationIndex, const ContextInfo& info);

    Entity& create();
    Entity& clone(const Entity& source, bool replaceExisting, const std::vector<int>& indices);
    IGroup& group(const IMatcher& matcher);
    // The group of all entities with that one component.
    IGroup& group(int index) {
        IGroup*& known = groupsOfOne_[std::size_t(index)];
        if (!known) known = &group(IMatcher(index, info_));
        return *known;
    }
    const EntityList& living() const { return living_.list(); }

private:
    friend class Entity;
    struct ByValue {
        std::size_t operator()(const IMatcher* matcher) const { return matcher->hash(); }
        bool operator()(const IMatcher* a, const IMatcher* b) const { return *a == *b; }
    };

    virtual std::unique_ptr<Entity> makeEntity() const = 0;
    virtual std::unique_ptr<IGroup> makeGroup(const IMatcher& matcher) const = 0;

    // What entities tell.
    void componentChanged(Entity& entity, int index, IComponent& component);
    void componentReplaced(Entity& entity, int index, IComponent& previous, IComponent& next);
    void destroy(Entity& entity);
    void recycle(Entity& entity);
    IComponent& makeRecord(int index);

    const ContextInfo info_;
    std::vector<ComponentPool> pools_;
    std::vector<std::unique_ptr<IComponent>> records_;  // all ever made
    std::vector<std::unique_ptr<Entity>> entities_;     // all ever made
    EntitySet living_, retained_;
    std::vector<Entity*> reusable_;
    int creationIndex_;

    std::vector<std::unique_ptr<IGroup>> groups_;  // all ever asked for
    std::vector<IGroup*> groupsOfOne_;             // by index, for matchers of one component
    std::vector<std::vector<IGroup*>> groupsFor_;  // by index, those that care for it
    std::unordered_map<const IMatcher*, IGroup*, ByValue, ByValue> groupOf_;
    // A listener may make another change, so those of the innermost change stand last.
    struct GroupEvent {
        IGroup* group;
        IGroup::Changed event;
    };
    std::vector<GroupEvent> pendingEvents_;
    std::vector<std::unique_ptr<IEntityIndex>> entityIndices_;
};

template <class E>
class Context : public IContext {
public:
    Context(int totalComponents, int startCreationIndex, const ContextInfo& info)
        : IContext(totalComponents, startCreationIndex, info) {}

    E& CreateEntity() { return static_cast<E&>(create()); }
    // Copies the components with those indices, or all. Components that every new entity is given, such as
    // the tag of its game, are replaced or else refused.
    E& CloneEntity(const E& source, bool replaceExisting = false, const std::vector<int>& indices = {}) {
        return static_cast<E&>(clone(source, replaceExisting, indices));
    }
    EntitySnapshot<E> GetEntities() const { return EntitySnapshot<E>(living()); }
    EntitySnapshot<E> GetEntities(const Matcher<E>& matcher) { return GetGroup(matcher).GetEntities(); }
    Group<E>& GetGroup(const Matcher<E>& matcher) { return static_cast<Group<E>&>(group(matcher)); }
    // The one entity with that component, or none: what unique components are read through.
    E* GetSingleEntity(int index) { return static_cast<Group<E>&>(group(index)).GetSingleEntity(); }

private:
    std::unique_ptr<Entity> makeEntity() const override { return std::make_unique<E>(); }
    std::unique_ptr<IGroup> makeGroup(const IMatcher& matcher) const override {
        return std::make_unique<Group<E>>(matcher);
    }
};
