// The rules of skins, whatever they look like: each becomes an entity at the start, those that wait for a
// level or a time unlock by themselves, and prices and "new" markers follow what the player owns.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class SkinFeature final : public Feature {
public:
    explicit SkinFeature(Contexts& contexts);
};

class SkinInitializeSystem final : public IInitializeSystem {
public:
    explicit SkinInitializeSystem(Contexts& contexts) : game_(contexts.game) {}
    void Initialize() override;

private:
    void CreateSkinEntity(const std::shared_ptr<SkinData>& data);

    GameContext& game_;
};

class SkinLevelUnlockSystem final : public UnfilteredReactiveSystem<GameEntity> {
public:
    explicit SkinLevelUnlockSystem(Contexts& contexts);

protected:
    void Trigger() override;
};

class SkinTimeUnlockSystem final : public IExecuteSystem {
public:
    explicit SkinTimeUnlockSystem(Contexts& contexts);
    void Execute() override;

private:
    Group<GameEntity>& waiting_;
};

class SkinCostSystem final : public UnfilteredReactiveSystem<GameEntity>, public IInitializeSystem {
public:
    explicit SkinCostSystem(Contexts& contexts);
    void Initialize() override { Trigger(); }

protected:
    void Trigger() override;

private:
    GameContext& game_;
};

// A type has a marker while more of its skins are owned than seen.
class UnseenSkinsSystem final : public UnfilteredReactiveSystem<GameEntity>, public IInitializeSystem {
public:
    explicit UnseenSkinsSystem(Contexts& contexts);
    void Initialize() override { Trigger(); }

protected:
    void Trigger() override;

private:
    GameContext& game_;
};

// For the debug console.
class SkinsCheats final : public IInitializeSystem {
public:
    void Initialize() override;

    // Until the game ends, a locked skin is won in that way. For the ways that no skin of the game has.
    static void lendSkinTo(SkinUnlockType way);
};
