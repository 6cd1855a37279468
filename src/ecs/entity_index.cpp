#include "ecs/entity_index.h"

std::string keyText(const std::string& key) { return key; }

std::string keyText(Vector2Int key) {
    return "(" + std::to_string(key.x) + ", " + std::to_string(key.y) + ")";
}

void IEntityIndex::Activate() {
    Deactivate();  // whoever activates twice still hears once
    group_.OnEntityAdded += {this, &IEntityIndex::entityAdded};
    group_.OnEntityRemoved += {this, &IEntityIndex::entityRemoved};
    group_.each([this](Entity& entity) { add(entity.GetComponent(component_), entity); });
}

void IEntityIndex::Deactivate() {
    group_.OnEntityAdded -= {this, &IEntityIndex::entityAdded};
    group_.OnEntityRemoved -= {this, &IEntityIndex::entityRemoved};
    clear();
}

// Someone who heard of the change earlier may have changed the entity again, so what counts is what it has
// now.
void IEntityIndex::entityAdded(IGroup&, Entity& entity, int, IComponent&) {
    if (group_.ContainsEntity(entity)) add(entity.GetComponent(component_), entity);
}

// An entity may leave by another component than the one with the key.
void IEntityIndex::entityRemoved(IGroup&, Entity& entity, int index, IComponent& component) {
    remove(index == component_ ? component : entity.GetComponent(component_), entity);
}
