/*
 * Gives members their slots and builds the list of them on demand. Each change drops only the
 * set's own reference to that list, so snapshots taken earlier keep theirs unchanged.
 */
#include "ecs/entity_set.h"

#include "ecs/vesk_exception.h"

void throwNotSingle(std::size_t count) {
    throw SingleEntityException(
        "Expected exactly one entity in collection but found " + std::to_string(count) + "!",
        "Use collection.SingleEntity() only when you are sure that there is exactly one entity.");
}

std::uint32_t EntitySet::add(Entity& entity) {
    list_.reset();
    if (free_.empty()) {
        slots_.push_back(&entity);
        return std::uint32_t(slots_.size() - 1);
    }
    // If slot 1 and then slot 0 were freed, the next member gets 0.
    const std::uint32_t slot = free_.back();
    free_.pop_back();
    slots_[slot] = &entity;
    return slot;
}

void EntitySet::remove(std::uint32_t slot) {
    list_.reset();
    // The slot must be occupied; freeing it twice would hand it to two members.
    slots_[slot] = nullptr;
    free_.push_back(slot);
    if (free_.size() == slots_.size()) {  // an empty set starts over
        slots_.clear();
        free_.clear();
    }
}

const EntityList& EntitySet::list() const {
    if (!list_) {
        auto all = std::make_shared<std::vector<Entity*>>();
        all->reserve(size());
        each([&](Entity& entity) { all->push_back(&entity); });
        list_ = std::move(all);
    }
    return list_;
}
