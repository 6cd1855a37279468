/*
 * Moves entities between three places: living, retained after destruction, and reusable. Changes
 * to an entity's components arrive here and are passed to the groups that care for that index, and
 * from there to the groups' listeners. Listeners may change entities, ask for groups or destroy
 * things in the middle of this, so lists are walked by index and bookkeeping is finished before
 * events are sent.
 */
#include "ecs/context.h"

#include "ecs/in_flight.h"
#include "ecs/vesk_exception.h"

IContext::IContext(int totalComponents, int startCreationIndex, const ContextInfo& info)
    : info_(info),
      pools_(std::size_t(totalComponents)),
      creationIndex_(startCreationIndex),
      groupsOfOne_(std::size_t(totalComponents)),
      groupsFor_(std::size_t(totalComponents)) {
    // Pools and component descriptions are both reached by component index, so their lengths must
    // agree. With 3 expected and 2 described, the exception tells both numbers and lists the two
    // names.
    if (info.components.size() == pools_.size()) return;
    std::string names;
    for (const ComponentType& component : info.components)
        names.append(names.empty() ? "" : "\n").append(component.name);
    throw ContextInfoException("Invalid ContextInfo for '" + toString() + "'!\nExpected " +
                                   std::to_string(totalComponents) + " componentName(s) but got " +
                                   std::to_string(info.components.size()) + ":",
                               names);
}

IContext::~IContext() = default;

void IContext::RemoveAllEventHandlers() {
    OnEntityCreated.clear();
    OnEntityWillBeDestroyed.clear();
    OnEntityDestroyed.clear();
    OnGroupCreated.clear();
}

// --- the life of an entity ---

Entity& IContext::create() {
    if (reusable_.empty()) {
        Entity& made = *entities_.emplace_back(makeEntity());
        made.context_ = this;
        made.slots_ = std::make_unique<IComponent*[]>(pools_.size());
        // One element serves 64 components, rounded up: 64 components need (64 + 63) / 64 = 1
        // element, 65 need 2.
        made.filled_.resize((pools_.size() + 63) / 64);
        // A new entity goes through the reusable list too, so new and reused ones are set up by
        // the same lines below.
        reusable_.push_back(&made);
    }
    Entity& entity = *reusable_.back();
    reusable_.pop_back();
    entity.creationIndex_ = creationIndex_++;
    entity.isEnabled_ = true;
    entity.isListed_ = true;
    entity.place_ = living_.add(entity);
    // This is the context's own hold, given back at the end of `destroy`. It is taken before
    // listeners hear of the entity.
    entity.Retain(*this);
    OnEntityCreated(*this, entity);
    return entity;
}

Entity& IContext::clone(const Entity& source, bool replaceExisting, const std::vector<int>& indices) {
    Entity& entity = create();
    for (const int index : indices.empty() ? source.GetComponentIndices() : indices) {
        const IComponent& original = source.GetComponent(index);
        IComponent& record = entity.CreateComponent(index);
        // The values are copied into a record of the clone's own, so later changes to one entity's
        // record don't reach the other.
        info_.components[std::size_t(index)].copy(original, record);
        if (replaceExisting)
            entity.ReplaceComponent(index, &record);
        else
            entity.AddComponent(index, record);
    }
    return entity;
}

void IContext::destroy(Entity& entity) {
    if (!entity.isListed_) {  // it is being destroyed already
        throw ContextDoesNotContainEntityException("'" + toString() + "' cannot destroy " +
                                                       entity.toString() +
                                                       "!\nContext does not contain entity!",
                                                   "This cannot happen!?!");
    }
    // Unlisting comes first, so a listener that destroys the entity again meets the exception
    // above. The entity's own handlers are cleared after its components are removed, so they are
    // still in place for the removals.
    entity.isListed_ = false;
    living_.remove(entity.place_);
    OnEntityWillBeDestroyed(*this, entity);

    entity.isEnabled_ = false;
    entity.RemoveAllComponents();
    entity.OnComponentAdded.clear();
    entity.OnComponentRemoved.clear();
    entity.OnComponentReplaced.clear();
    entity.OnDestroyEntity.clear();
    OnEntityDestroyed(*this, entity);

    // It must stand among the retained before the release: if that was the last hold, `recycle`
    // takes it out of there by this new place.
    entity.place_ = retained_.add(entity);
    entity.Release(*this);
}

// Nobody holds the entity any more.
void IContext::recycle(Entity& entity) {
    retained_.remove(entity.place_);
    reusable_.push_back(&entity);
    // The handlers are moved out before they are called. The entity is already reusable, so a
    // listener that creates an entity may get this very one, and what it then subscribes must not
    // be lost.
    const Event<Entity&> handlers = std::exchange(entity.OnEntityReleased, {});
    handlers(entity);
}

Entity& IContext::holderOf(int index) {
    Entity* known = group(index).single();
    // The new entity doesn't have the component yet. Until the caller adds it, another call would
    // create one more.
    return known ? *known : create();
}

void IContext::DestroyAllEntities() {
    const EntityList all = living_.list();
    for (Entity* entity : *all) {
        // Entities destroyed along the way can still be asked, since their memory lasts as long as
        // the context.
        if (entity->isEnabled()) entity->Destroy();  // the end of one may have taken others along
    }
    if (retained_.size() == 0) return;

    std::string entities;
    retained_.each([&](const Entity& entity) {
        entities += "\n" + entity.toString() + " - ";
        const char* separator = "";
        for (const EntityHold& hold : entity.holds()) {
            entities += separator + hold.owner->toString();
            separator = ", ";
        }
    });
    throw ContextStillHasRetainedEntitiesException(
        "'" + toString() + "' detected retained entities although all entities got destroyed!",
        "Did you release all entities? Try calling systems.DeactivateReactiveSystems()before calling "
        "context.DestroyAllEntities() to avoid memory leaks.Do not forget to activate them back when "
        "needed." +
            entities);
}

void IContext::Reset() {
    // If this throws because of retained entities, the creation index keeps its value.
    DestroyAllEntities();
    ResetCreationIndex();
}

// --- records ---

IComponent& IContext::makeRecord(int index) {
    return *records_.emplace_back(info_.components[std::size_t(index)].make());
}

void IContext::ClearComponentPools() {
    // The pools hold bare pointers. The records themselves stay in `records_` until the context
    // ends, so this frees none of them.
    for (ComponentPool& pool : pools_) pool.clear();
}

// --- groups ---

IGroup& IContext::group(const IMatcher& matcher) {
    if (const auto known = groupOf_.find(&matcher); known != groupOf_.end()) return *known->second;
    IGroup& group = *groups_.emplace_back(makeGroup(matcher));
    living_.each([&](Entity& entity) { group.HandleEntity(entity); });
    // The key points to the group's own matcher, because the one passed in may be a temporary.
    // Entities already living were sorted in above without telling listeners, and the group is
    // registered before its creation is announced.
    groupOf_.emplace(&group.matcher(), &group);
    for (int index : matcher.indices()) groupsFor_[std::size_t(index)].push_back(&group);
    OnGroupCreated(*this, group);
    return group;
}

// All groups know of the change before anyone else hears of it. Groups that a listener asks for come too
// late.
void IContext::componentChanged(Entity& entity, int index, IComponent& component) {
    const std::vector<IGroup*>& groups = groupsFor_[std::size_t(index)];
    if (groups.empty()) return;
    struct EventsOfThisChange {
        std::vector<GroupEvent>& pending;
        const std::size_t first = pending.size();
        // Cuts the list back even when a listener throws. If an outer change has 2 events pending,
        // a nested one starts at 2, adds its own behind them and leaves 2 again.
        ~EventsOfThisChange() { pending.erase(pending.begin() + std::ptrdiff_t(first), pending.end()); }
    };
    const InFlight change;
    const Entity::ReuseGuard guard(entity);
    const EventsOfThisChange own{pendingEvents_};
    for (IGroup* group : groups) {
        const IGroup::Changed* event = group->HandleEntity(entity);
        if (event && !event->empty()) pendingEvents_.push_back({group, *event});
    }
    // Goes by index with a fixed end, as nested changes may lengthen the list and move its
    // elements in memory.
    for (std::size_t i = own.first, end = pendingEvents_.size(); i < end; ++i)
        pendingEvents_[i].event(*pendingEvents_[i].group, entity, index, component);
}

void IContext::componentReplaced(Entity& entity, int index, IComponent& previous, IComponent& next) {
    const std::vector<IGroup*>& groups = groupsFor_[std::size_t(index)];
    if (groups.empty()) return;
    const InFlight change;
    const Entity::ReuseGuard guard(entity);
    // The number of groups is read once: a listener may ask for a new group, which is appended
    // here but was already filled from the present state.
    for (std::size_t i = 0, end = groups.size(); i < end; ++i)
        groups[i]->UpdateEntity(entity, index, previous, next);
}

// --- indexes ---

void IContext::AddEntityIndex(std::unique_ptr<IEntityIndex> index) {
    // Names are the key by which `GetEntityIndex` searches, so a second index of the same name
    // could not be reached.
    for (const auto& known : entityIndices_) {
        if (known->name() == index->name()) {
            throw ContextEntityIndexDoesAlreadyExistException(
                "Cannot add EntityIndex '" + index->name() + "' to context '" + toString() + "'!",
                "An EntityIndex with this name has already been added.");
        }
    }
    entityIndices_.push_back(std::move(index));
}

IEntityIndex& IContext::GetEntityIndex(std::string_view name) const {
    for (const auto& index : entityIndices_) {
        if (index->name() == name) return *index;
    }
    throw ContextEntityIndexDoesNotExistException(
        "Cannot get EntityIndex '" + std::string(name) + "' from context '" + toString() + "'!",
        "No EntityIndex with this name has been added.");
}
