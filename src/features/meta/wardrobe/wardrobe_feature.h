// What the player wears reaches the board: the snakes that lie there change at once, later ones ask for
// themselves.
#pragma once

#include "components/game.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class SnakeController;

class WardrobeFeature final : public Feature {
public:
    WardrobeFeature();
};

// Hears of each choice among the skins of one type.
class SkinChoiceSystem : public ReactiveSystem<GameEntity> {
protected:
    explicit SkinChoiceSystem(const char* type);
    bool Filter(GameEntity& choice) final;
    std::vector<SnakeController*> snakes() const;

private:
    const char* type_;
};
