// The systems that end one-frame components, after all systems of the frame have seen them.
#pragma once

#include "ecs/context.h"
#include "ecs/system.h"

struct CleanupRow {
    std::string_view system;
    int component;
    bool destroysEntity;  // or else removes the component alone
};

template <class E>
class CleanupSystem final : public ICleanupSystem {
public:
    CleanupSystem(Context<E>& context, const CleanupRow& row)
        : row_(row),
          class_(SystemClass::named(row.system)),
          group_(context.GetGroup(Matcher<E>::of(row.component, context.contextInfo()))) {}

    SystemClass systemClass() const override { return class_; }

    void Cleanup() override {
        if (group_.count() == 0) return;
        std::vector<E*> entities = std::move(buffer_);
        group_.GetEntities(entities);
        for (E* entity : entities) {
            // The end of one entity may have taken others along.
            if (!entity->HasComponent(row_.component)) continue;
            if (row_.destroysEntity)
                entity->Destroy();
            else
                entity->RemoveComponent(row_.component);
        }
        buffer_ = std::move(entities);
    }

private:
    const CleanupRow& row_;
    const SystemClass class_;
    const Group<E>& group_;
    std::vector<E*> buffer_;  // lent to the run
};
