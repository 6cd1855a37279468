// A group is the live set of the entities that match. Its context makes one for each matcher and keeps it
// current; whoever listens hears of a change only when all groups know of it.
#pragma once

#include "ecs/entity.h"
#include "ecs/entity_set.h"
#include "ecs/matcher.h"

// A group of any context: the part that does the work.
class IGroup : public EntityOwner {
public:
    explicit IGroup(const IMatcher& matcher) : matcher_(matcher) {}
    IGroup(const IGroup&) = delete;
    virtual ~IGroup() = default;

    // The component that came or went. A replacement is heard three times: as removed with the old record, as
    // added with the new one, and as updated with both.
    using Changed = Event<IGroup&, Entity&, int, IComponent&>;
    using Updated = Event<IGroup&, Entity&, int, IComponent&, IComponent&>;
    Changed OnEntityAdded;
    Changed OnEntityRemoved;
    Updated OnEntityUpdated;
    void RemoveAllEventHandlers();

    int count() const { return int(members_.size()); }
    const IMatcher& matcher() const { return matcher_; }
    bool ContainsEntity(const Entity& entity) const { return entity.findHold(*this); }
    // Not while members come or go; GetEntities() is there for that.
    template <class F>
    void each(F&& see) const {
        members_.each(see);
    }
    std::string toString() const override;  // "Group(AllOf(ActiveItem))"

protected:
    friend class IContext;
    friend class Collector;

    // Lets the entity join or leave, and tells which event is to be raised for it, if any.
    const Changed* HandleEntity(Entity& entity);
    void UpdateEntity(Entity& entity, int index, IComponent& previous, IComponent& next);
    Entity* single() const;

    const IMatcher matcher_;
    EntitySet members_;
};

template <class E>
class Group final : public IGroup {
public:
    using IGroup::IGroup;

    EntitySnapshot<E> GetEntities() const { return EntitySnapshot<E>(members_.list()); }
    // Refills a list of the caller's, which allocates nothing once the list is large enough.
    void GetEntities(std::vector<E*>& buffer) const {
        buffer.clear();
        members_.each([&](Entity& entity) { buffer.push_back(static_cast<E*>(&entity)); });
    }
    // The only member, or none. More than one are a mistake.
    E* GetSingleEntity() const { return static_cast<E*>(single()); }
};
