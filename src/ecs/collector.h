// A collector remembers which entities changed in the ways that it watches, each once, in the order of their
// first change. It retains them, so a destroyed one isn't reused before someone has seen it.
#pragma once

#include <vector>

#include "ecs/context.h"

class Collector final : public EntityOwner {
public:
    struct Watched {
        IGroup* group;
        GroupEvent event;
    };

    // Collects from the start.
    explicit Collector(std::vector<Watched> watched);
    Collector(const Collector&) = delete;
    ~Collector();

    void Activate();
    void Deactivate();  // and forgets what was collected
    void ClearCollectedEntities();

    int count() const { return int(collected_.size()); }
    const std::vector<Entity*>& collectedEntities() const { return collected_; }
    // Whether the entity still is where one of the watched changes has brought it.
    bool stillHolds(const Entity& entity) const;
    std::string toString() const override;  // "Collector(Group(AllOf(ActiveItem)))"

private:
    void addEntity(IGroup& group, Entity& entity, int index, IComponent& component);

    const std::vector<Watched> watched_;
    std::vector<Entity*> collected_;
};
