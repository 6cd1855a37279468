// What the snake game runs from the moment in which it is switched in. Its board and all that is played on it
// come with the main scene, and so does the list of their features.
#pragma once

#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class GameFeatures final : public Feature {
public:
    explicit GameFeatures(Contexts& contexts);
};

class InitializeGameSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

class InitializationFeature final : public Feature {
public:
    InitializationFeature() { Add<InitializeGameSystem>(); }
};

// Stands in the main scene and tells that it is there, after one more pass of the rules.
class GameBarrier final : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    void whenStarted() override;
};

// Loads the main scene, and takes it down with the game.
class InitializeGameWrapperSystem final : public IInitializeSystem, public ITearDownSystem {
public:
    explicit InitializeGameWrapperSystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;
    void TearDown() override;

private:
    Contexts& contexts_;
};

// The main features come and go with the main scene.
class GameFeaturesAfterLoadingMainSceneSystem final : public ReactiveSystem<CoilvaneEntity> {
public:
    explicit GameFeaturesAfterLoadingMainSceneSystem(Contexts& contexts);

protected:
    bool Filter(CoilvaneEntity&) override { return true; }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class GameWrapperFeature final : public Feature {
public:
    explicit GameWrapperFeature(Contexts& contexts);
};
