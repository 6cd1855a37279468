#include "ecs/entity_index.h"

std::string keyText(const std::string& key) { return key; }

std::string keyText(Vector2Int key) {
    return "(" + std::to_string(key.x) + ", " + std::to_string(key.y) + ")";
}

void IEntityIndex::Activate() {
    group_.OnEntityAdded += {this, &IEntityIndex::entityAdded};
    group_.OnEntityRemoved += {this, &IEntityIndex::entityRemoved};
    group_.each([this](Entity& entity) {
        if (!entity.findHold(*this)) add(entity.GetComponent(component_), entity);
    });
}

void IEntityIndex::Deactivate() {
    group_.OnEntityAdded -= {this, &IEntityIndex::entityAdded};
    group_.OnEntityRemoved -= {this, &IEntityIndex::entityRemoved};
    clear();
}

// An entity may join or leave by another component than the one with the key.
const IComponent& IEntityIndex::recordOf(const Entity& entity, int index, const IComponent& changed) const {
    return index == component_ ? changed : entity.GetComponent(component_);
}

void IEntityIndex::entityAdded(IGroup&, Entity& entity, int index, IComponent& component) {
    add(recordOf(entity, index, component), entity);
}

void IEntityIndex::entityRemoved(IGroup&, Entity& entity, int index, IComponent& component) {
    remove(recordOf(entity, index, component), entity);
}
