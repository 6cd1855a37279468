/*
 * Keeps a group's membership in step with its entities; the hold that the group has on an entity
 * is the sign that it is a member.
 */
#include "ecs/group.h"

#include "ecs/vesk_exception.h"

void IGroup::RemoveAllEventHandlers() {
    OnEntityAdded.clear();
    OnEntityRemoved.clear();
    OnEntityUpdated.clear();
}

// The event is returned, not raised, so that the caller can bring other groups up to date first. A
// disabled entity can't join, but a member that no longer matches leaves in any case.
const IGroup::Changed* IGroup::HandleEntity(Entity& entity) {
    const EntityHold* hold = entity.findHold(*this);
    if (matcher_.Matches(entity)) {
        if (hold || !entity.isEnabled()) return nullptr;
        entity.Retain(*this, members_.add(entity));
        return &OnEntityAdded;
    }
    if (!hold) return nullptr;
    // The slot comes from the hold, so this must precede the release that ends it.
    members_.remove(hold->slot);
    entity.Release(*this);
    return &OnEntityRemoved;
}

void IGroup::UpdateEntity(Entity& entity, int index, IComponent& previous, IComponent& next) {
    if (!ContainsEntity(entity)) return;
    OnEntityRemoved(*this, entity, index, previous);
    OnEntityAdded(*this, entity, index, next);
    OnEntityUpdated(*this, entity, index, previous, next);
}

Entity* IGroup::single() const {
    if (members_.size() > 1) {
        std::string members;
        members_.each(
            [&](const Entity& entity) { members += (members.empty() ? "" : "\n") + entity.toString(); });
        throw GroupSingleEntityException("Cannot get the single entity from " + toString() +
                                             "!\nGroup contains " + std::to_string(count()) + " entities:",
                                         members);
    }
    Entity* found = nullptr;
    members_.each([&](Entity& entity) { found = &entity; });
    return found;
}

std::string IGroup::toString() const { return "Group(" + matcher_.toString() + ")"; }
