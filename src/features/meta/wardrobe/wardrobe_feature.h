// What the player wears reaches the board: the snakes that lie there change at once, later ones ask for
// themselves.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class SnakeController;

class WardrobeFeature final : public Feature {
public:
    explicit WardrobeFeature(Contexts& contexts);
};

// Hears of each choice among the skins of one type.
class SkinChoiceSystem : public ReactiveSystem<GameEntity> {
protected:
    SkinChoiceSystem(Contexts& contexts, const char* type);
    bool Filter(GameEntity& choice) final;
    std::vector<SnakeController*> snakes() const;

    Contexts& contexts_;

private:
    const char* type_;
};

class SnakeSkinSelectedSystem final : public SkinChoiceSystem {
public:
    explicit SnakeSkinSelectedSystem(Contexts& contexts);

protected:
    void Execute(Entities) override;
};

class AccessorySelectedSystem final : public SkinChoiceSystem {
public:
    explicit AccessorySelectedSystem(Contexts& contexts);

protected:
    void Execute(Entities) override;
};

// For the debug console.
class WardrobeCheats final : public IInitializeSystem {
public:
    void Initialize() override;
};
