#include "ecs/reactive_system.h"

#include <utility>

#include "engine/base/log.h"

std::string CollectingSystem::simpleName() const {
    const std::string& name = systemClass().name();
    const std::size_t colon = name.rfind(':');
    return colon == std::string::npos ? name : name.substr(colon + 1);
}

std::string FilteringSystem::toString() const { return "ReactiveSystem(" + simpleName() + ")"; }

// A pass holds the entities that it works on, and lets go of them however it ends. Work may lead to another
// pass of the same system, which then sees what changed meanwhile.
struct FilteringSystem::Pass final : EntityOwner {
    explicit Pass(FilteringSystem& system) : system(system), entities(std::move(system.buffer_)) {}
    ~Pass() {
        for (Entity* entity : entities) guarded("ReactiveSystem", [&] { entity->Release(*this); });
        entities.clear();
        system.buffer_ = std::move(entities);
    }
    void take(Entity& entity) {
        entity.Retain(*this);
        entities.push_back(&entity);
    }
    std::string toString() const override { return system.toString(); }

    FilteringSystem& system;
    std::vector<Entity*> entities;
};

void FilteringSystem::Execute() {
    if (collector_.count() == 0) return;
    Pass pass(*this);
    const std::vector<Entity*>& collected = collector_.collectedEntities();
    for (std::size_t i = 0; i < collected.size(); ++i) {
        if (accepts(*collected[i])) pass.take(*collected[i]);
    }
    collector_.ClearCollectedEntities();
    if (!pass.entities.empty()) work(pass.entities);
}
