#include "ecs/entity_link.h"

#include <stdexcept>

#include "engine/scene/scene_object.h"

// A link that is destroyed while it still shows an entity never lets go of it. So the owner that the entity
// knows is a thing of its own, which can stay behind.
struct EntityLink::Owner final : EntityOwner {
    std::string name;
    std::string toString() const override { return "EntityLink(" + name + ")"; }
};

EntityLink::EntityLink() : owner_(std::make_unique<Owner>()) {}

EntityLink::~EntityLink() {
    static auto& leftBehind = *new std::vector<std::unique_ptr<Owner>>;
    if (entity_) leftBehind.push_back(std::move(owner_));
}

void EntityLink::Link(Entity& entity) {
    if (entity_) throw std::logic_error("EntityLink is already linked to " + entity_->toString() + "!");
    owner_->name = object().name();
    entity.Retain(*owner_);
    entity_ = &entity;
}

void EntityLink::Unlink() {
    if (!entity_) throw std::logic_error("EntityLink is already unlinked!");
    std::exchange(entity_, nullptr)->Release(*owner_);
}

std::string EntityLink::toString() const { return "EntityLink(" + object().name() + ")"; }

void EntityLink::whenDestroyed() {
    if (isQuitting_ || !entity_) return;
    logWarning("EntityLink", "EntityLink got destroyed but is still linked to " + entity_->toString() +
                                 "!\nPlease call gameObject.Unlink() before it is destroyed.");
}

EntityLink* GetEntityLink(const SceneObject& object) { return object.get<EntityLink>(); }

EntityLink& Link(SceneObject& object, Entity& entity) {
    EntityLink* link = GetEntityLink(object);
    if (!link) link = &object.add<EntityLink>();
    link->Link(entity);
    return *link;
}

void Unlink(SceneObject& object) {
    EntityLink* link = GetEntityLink(object);
    if (!link) throw std::logic_error("'" + object.name() + "' has no EntityLink!");
    link->Unlink();
}
