// The stacks of screens and popups.
//
// There is one stack a category; its topmost view is shown and the others wait beneath. Opening a view flags
// its entity as modal, which puts it on top in the same frame; when the flag or the entity goes, the view
// leaves its stack and the one beneath is resumed. Stacks know nothing of each other: a popup over a screen
// leaves the screen where it is.
//
// Beside them stands a history over all stacks, whose last entry is what the player looks at.
#pragma once

#include "components/app.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class ModalFeature final : public Feature {
public:
    explicit ModalFeature(Contexts& contexts);
};

class RemoveModalWhenDestroyedSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit RemoveModalWhenDestroyedSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.isDestroyed() && entity.isModal(); }
    void Execute(Entities entities) override;
};

// Those that came on top last stand last.
class AddModalToHistorySystem final : public ReactiveSystem<GameEntity>, public IInitializeSystem {
public:
    explicit AddModalToHistorySystem(Contexts& contexts);
    void Initialize() override;

protected:
    bool Filter(GameEntity& entity) override { return entity.isTopModal(); }
    void Execute(Entities entities) override;

private:
    GameContext& game_;
};

class RemoveModalFromHistorySystem final : public ReactiveSystem<GameEntity> {
public:
    explicit RemoveModalFromHistorySystem(Contexts& contexts);

protected:
    bool Filter(GameEntity&) override { return true; }
    void Execute(Entities entities) override;

private:
    GameContext& game_;
};

// Tells analytics what the player looks at.
class TrackTopModalSystem final : public UnfilteredReactiveSystem<GameEntity>,
                                  public IInitializeSystem,
                                  public ITearDownSystem {
public:
    explicit TrackTopModalSystem(Contexts& contexts);
    void Initialize() override;
    void TearDown() override;

    std::string currentScreen() const;

protected:
    void Trigger() override;

private:
    void OnShowingAdChanged(bool) { Trigger(); }

    Contexts& contexts_;
};

class RemoveModalSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit RemoveModalSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return !entity.isModal(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class AddModalSystem final : public ReactiveSystem<GameEntity>, public IInitializeSystem {
public:
    explicit AddModalSystem(Contexts& contexts);
    void Initialize() override;

protected:
    bool Filter(GameEntity& entity) override { return entity.isModal() && entity.hasModalCategory(); }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};
