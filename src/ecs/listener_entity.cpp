/*
 * Keeps one shared owner under which listener entities are retained and released.
 */
#include "ecs/listener_entity.h"

const EntityOwner& listenerEntityOwner() {
    struct Owner final : EntityOwner {
        std::string toString() const override { return "Listener"; }
    };
    static const Owner owner;
    return owner;
}
