/*
 * Keeps an entity's component slots and its list of holds, and decides when the entity may be
 * reused. The slots and the bits in filled_ always change together, before anyone hears of it.
 * Then the context is told, then the entity's listeners, and only then does a record that was
 * taken out go to the pool. A destroyed entity is recycled once it has no holds and no open
 * ReuseGuard, whichever of the two ends last.
 */
#include "ecs/entity.h"

#include <algorithm>
#include <bit>

#include "ecs/context.h"
#include "ecs/vesk_exception.h"
#include "engine/base/log.h"

int Entity::totalComponents() const { return context_->totalComponents(); }

const ContextInfo& Entity::contextInfo() const { return context_->contextInfo(); }

// --- components ---

bool Entity::HasComponents(const std::vector<int>& indices) const {
    // An empty list gives true here, but false in HasAnyComponent.
    return std::ranges::all_of(indices, [this](int index) { return HasComponent(index); });
}

bool Entity::HasAnyComponent(const std::vector<int>& indices) const {
    return std::ranges::any_of(indices, [this](int index) { return HasComponent(index); });
}

// The first filled slot from there on, or -1.
int Entity::nextIndex(int from) const {
    // With slots 3 and 70 filled, a search from 4 masks out bits 0 to 3 of word 0, finds nothing
    // left there, goes on to word 1 and returns 64 + 6 = 70.
    std::size_t word = std::size_t(from) / 64;
    // Callers pass the last index plus one, which may lie beyond the last word.
    if (word >= filled_.size()) return -1;
    std::uint64_t bits = filled_[word] & (~std::uint64_t(0) << (from % 64));
    while (bits == 0) {
        if (++word == filled_.size()) return -1;
        bits = filled_[word];
    }
    return int(word * 64) + std::countr_zero(bits);
}

std::vector<int> Entity::GetComponentIndices() const {
    std::vector<int> indices;
    for (int index = nextIndex(0); index >= 0; index = nextIndex(index + 1)) indices.push_back(index);
    return indices;
}

std::vector<IComponent*> Entity::GetComponents() const {
    std::vector<IComponent*> components;
    for (int index : GetComponentIndices()) components.push_back(slots_[index]);
    return components;
}

void Entity::AddComponent(int index, IComponent& component) {
    if (!isEnabled_) throwDisabled(describe("add", index, "to"));
    if (slots_[index]) {
        throw EntityAlreadyHasComponentException(
            describe("add", index, "to") + "\nEntity already has a component at index " +
                std::to_string(index) + "!",
            "You should check if an entity already has the component before adding it or use "
            "entity.ReplaceComponent().");
    }
    // Slot and bit are set first, so that the context and the listeners already find the component
    // on the entity.
    slots_[index] = &component;
    filled_[std::size_t(index) / 64] |= std::uint64_t(1) << (index % 64);
    context_->componentChanged(*this, index, component);
    OnComponentAdded(*this, index, component);
}

void Entity::RemoveComponent(int index) {
    if (!isEnabled_) throwDisabled(describe("remove", index, "from"));
    if (!slots_[index])
        throwMissing("remove", index, "You should check if an entity has the component before removing it.");
    take(index);
}

// With neither an old nor a new record nothing happens, and no event is raised.
void Entity::ReplaceComponent(int index, IComponent* component) {
    if (!isEnabled_) throwDisabled(describe("replace", index, "on"));
    IComponent* previous = slots_[index];
    if (!previous) {
        if (component) AddComponent(index, *component);
    } else if (!component) {
        take(index);
    } else {
        slots_[index] = component;
        context_->componentReplaced(*this, index, *previous, *component);
        OnComponentReplaced(*this, index, *previous, *component);
        // Replacing a record by itself is allowed and still raises the event, but the record stays
        // in use and must not reach the pool, where CreateComponent would hand it out again.
        if (previous != component) GetComponentPool(index).push_back(previous);
    }
}

// Listeners may still read the record; it is free for others when they are done.
void Entity::take(int index) {
    // The slot must be filled; callers check that, as an empty one would be dereferenced here.
    IComponent& component = *std::exchange(slots_[index], nullptr);
    filled_[std::size_t(index) / 64] &= ~(std::uint64_t(1) << (index % 64));
    context_->componentChanged(*this, index, component);
    OnComponentRemoved(*this, index, component);
    GetComponentPool(index).push_back(&component);
}

void Entity::RemoveAllComponents() {
    // Searches afresh after each removal, because listeners may change the entity meanwhile. A
    // list made beforehand could name a slot that is empty by now. A component that a listener
    // adds at a higher index is removed too; one at a lower index stays.
    for (int index = nextIndex(0); index >= 0; index = nextIndex(index + 1)) take(index);
}

ComponentPool& Entity::GetComponentPool(int index) { return context_->pools_[index]; }

IComponent& Entity::CreateComponent(int index) {
    ComponentPool& pool = GetComponentPool(index);
    // The record leaves the pool here, so nobody else gets it before it is added and later
    // removed.
    if (pool.empty()) return context_->makeRecord(index);
    IComponent& component = *pool.back();
    pool.pop_back();
    return component;
}

// --- owners ---

void Entity::Retain(const EntityOwner& owner, std::uint32_t slot) {
    // Owners are told apart by address, and each can hold an entity only once.
    if (findHold(owner)) {
        throw EntityIsAlreadyRetainedByOwnerException("'" + owner.toString() + "' cannot retain " +
                                                          toString() +
                                                          "!\nEntity is already retained by this object!",
                                                      "The entity must be released by this object first.");
    }
    holds_.push_back({&owner, slot});
}

void Entity::Release(const EntityOwner& owner) {
    const EntityHold* hold = findHold(owner);
    if (!hold) {
        throw EntityIsNotRetainedByOwnerException(
            "'" + owner.toString() + "' cannot release " + toString() +
                "!\nEntity is not retained by this object!",
            "An entity can only be released from objects that retain it.");
    }
    // The last hold of an enabled entity cannot be given up; Destroy has to come first.
    if (holds_.size() == 1 && isEnabled_) {
        throw EntityIsNotDestroyedException(
            "Cannot release " + toString() + "!\nEntity is not destroyed yet!",
            "Did you manually call entity.Release(context) yourself? If so, please don't :)");
    }
    // The last hold fills the gap, so releasing A from A, B, C leaves C, B. The order of holds
    // means nothing, and pointers from findHold don't survive a release.
    holds_[std::size_t(hold - holds_.data())] = holds_.back();
    holds_.pop_back();
    // With a guard open, recycling is left to the guard's destructor. Otherwise the entity may be
    // reused from here on.
    if (holds_.empty() && reuseGuards_ == 0) context_->recycle(*this);
}

// Called from the destructor of ReuseGuard, where an escaping exception would end the program.
void Entity::becomeFree() {
    guarded("Entity", [this] { context_->recycle(*this); });
}

// --- the end ---

void Entity::Destroy() {
    if (!isEnabled_) throwDisabled("Cannot destroy " + toString() + "!");
    const Event<Entity&> handlers = OnDestroyEntity;  // the context empties the list
    // The context may drop the last hold while it destroys the entity. The guard puts off
    // recycling until the copied handlers have run, so they still see this entity and not its next
    // use.
    const ReuseGuard guard(*this);
    context_->destroy(*this);
    handlers(*this);
}

// --- texts ---

std::string Entity::toString() const {
    std::string text = "Entity_" + std::to_string(creationIndex_) + "(";
    const char* separator = "";
    for (int index : GetComponentIndices()) {
        text.append(separator).append(contextInfo().components[std::size_t(index)].className);
        separator = ", ";
    }
    return text + ")";
}

// Lists the components present at the time of the call, so it has to run before the slots change.
std::string Entity::describe(const char* verb, int index, const char* preposition) const {
    return std::string("Cannot ") + verb + " component '" +
           std::string(contextInfo().components[std::size_t(index)].name) + "' " + preposition + " " +
           toString() + "!";
}

void Entity::throwMissing(const char* verb, int index, const char* hint) const {
    throw EntityDoesNotHaveComponentException(describe(verb, index, "from") +
                                                  "\nEntity does not have a component at index " +
                                                  std::to_string(index) + "!",
                                              hint);
}

// Takes the finished message, because Destroy has no component to name.
void Entity::throwDisabled(const std::string& message) {
    throw EntityIsNotEnabledException(
        message + "\nEntity is not enabled!",
        "The entity has already been destroyed. You cannot modify destroyed entities.");
}
