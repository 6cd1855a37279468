// What analytics hears of skins: each one that is unlocked, each change of what is worn, and the moment in
// which the player has them all.
#pragma once

#include "components/game.h"
#include "ecs/reactive_system.h"

// These two go to the log alone.
void TrackSkinSelectorButton();
void TrackInstagramSkinButton();

// Keeps quiet about what the player had when the game started.
struct TrackSkinUnlockedSystem final : ReactiveSystem<GameEntity> {
    TrackSkinUnlockedSystem();

    bool Filter(GameEntity& skin) override;
    void Execute(Entities skins) override;
};

// At the start and when the skin screen closes, so that trying skins on isn't reported.
struct TrackSkinSelectedSystem final : ReactiveSystem<GameEntity>, IInitializeSystem {
    TrackSkinSelectedSystem();
    void Initialize() override { TrackPending(); }

    void Execute(Entities requests) override;

private:
    void TrackPending();
};
