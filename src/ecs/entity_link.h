// Which entity a scene object shows. The link retains the entity, so that it isn't reused while a view still
// speaks of it; views unlink before they are destroyed or go back to their pool.
#pragma once

#include <memory>

#include "ecs/entity.h"
#include "engine/scene/behaviour.h"

class EntityLink : public Behaviour {
public:
    EntityLink();
    ~EntityLink() override;

    Entity* entity() const { return entity_; }
    void Link(Entity& entity);
    void Unlink();
    std::string toString() const;  // "EntityLink(Snake)"

    FIELDS(Behaviour)

protected:
    void whenDestroyed() override;
    void whenQuitting() override { isQuitting_ = true; }

private:
    struct Owner;
    std::unique_ptr<Owner> owner_;
    Entity* entity_ = nullptr;
    bool isQuitting_ = false;
};

EntityLink* GetEntityLink(const SceneObject& object);
// Gives the object a link when it has none.
EntityLink& Link(SceneObject& object, Entity& entity);
void Unlink(SceneObject& object);
