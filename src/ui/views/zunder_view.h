// What an entity looks like: a view is a scene object that shows exactly one entity of the game.
//
// Nobody makes views by hand. An entity that asks for an asset has its view in the same frame (see
// opening_views.h); whatever was added to the entity until then, the view finds in Link. When the entity is
// flagged as destroyed, its view cleans up: it goes back to its pool or is destroyed, and until it shows
// another entity it has none.
//
//     void CoinView::Link(Contexts& contexts, GameEntity& entity) {
//         ZunderView::Link(contexts, entity);      // first, always
//         entity.AddCoinsListener(*this);
//     }
#pragma once

#include "components/game_listeners.h"
#include "ecs/contexts.h"
#include "engine/scene/behaviour.h"

class IView {
public:
    virtual ~IView() = default;
    virtual SceneObject& object() const = 0;
    virtual void Link(Contexts& contexts, GameEntity& entity) = 0;
    virtual void Unlink() = 0;
};

// Shows the same entity as the view in whose template it stands.
class ZunderChildView : public Behaviour, public IView {
public:
    SceneObject& object() const final { return Behaviour::object(); }
    GameEntity* LinkedEntity() const { return linkedEntity_; }
    void Link(Contexts& contexts, GameEntity& entity) override;
    void Unlink() override { linkedEntity_ = nullptr; }

    FIELDS(Behaviour)

protected:
    Contexts& contexts() const { return *contexts_; }

private:
    Contexts* contexts_ = nullptr;
    GameEntity* linkedEntity_ = nullptr;
};

class ZunderView : public Behaviour, public IView, public IGameDestroyedListener {
public:
    std::vector<Ref<ZunderChildView>> ChildViews;

    SceneObject& object() const final { return Behaviour::object(); }
    GameEntity* LinkedEntity() const { return linkedEntity_; }
    void Link(Contexts& contexts, GameEntity& entity) override;
    void Unlink() override;

    // Ends the view with its entity, whoever else watches it.
    void Close();
    // The entity is about to go. It may have lost its components already, if it was flagged late.
    void OnDestroyed(GameEntity& entity) override;

    FIELDS(Behaviour, ChildViews)

protected:
    Contexts& contexts() const { return *contexts_; }
    // From its entity's end on, also while it still leaves the screen.
    bool isClosing() const { return isClosing_; }
    void isClosing(bool isClosing) { isClosing_ = isClosing; }
    virtual void Cleanup(bool isPooled);
    void whenDestroyed() override;

private:
    void OnEntityGone(Entity& entity);

    Contexts* contexts_ = nullptr;
    GameEntity* linkedEntity_ = nullptr;
    bool isClosing_ = false;
};
