// For the cells of lists and pages, which no entity of their own has asked for.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "engine/scene/behaviour.h"

// Hears of any Game entity's changes for as long as it lives: Listener->AddAnyLevelMovesListener(*this).
class IndependentGameListenerView : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    static Contexts& contexts() { return Contexts::sharedInstance(); }
    void whenCreated() override { Listener.create(contexts().game); }
    void whenDestroyed() override { Listener.destroy(); }

    ListenerEntity<GameEntity> Listener;
};

// A cell that shows one entity after another as its list scrolls.
struct ICell {
    virtual void Setup(Contexts& contexts, GameEntity& entity) = 0;

protected:
    ~ICell() = default;
};

// The entities of such a list, in its order.
struct LoopScrollArrayEntitySource {
    std::vector<GameEntity*> objectsToFill;

    void ProvideData(ICell& cell, std::size_t index) const {
        cell.Setup(Contexts::sharedInstance(), *objectsToFill.at(index));
    }
};
