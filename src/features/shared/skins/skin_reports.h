// What analytics hears of skins: each one that is unlocked, each change of what is worn, and the moment in
// which the player has them all.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

// These two go to the log alone.
void TrackSkinSelectorButton();
void TrackInstagramSkinButton();

// Keeps quiet about what the player had when the game started.
class TrackSkinUnlockedSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit TrackSkinUnlockedSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& skin) override;
    void Execute(Entities skins) override;
};

// At the start and when the skin screen closes, so that trying skins on isn't reported.
class TrackSkinSelectedSystem final : public ReactiveSystem<GameEntity>, public IInitializeSystem {
public:
    explicit TrackSkinSelectedSystem(Contexts& contexts);
    void Initialize() override { TrackPending(); }

protected:
    bool Filter(GameEntity& request) override { return request.isSkinChangedTrackRequest(); }
    void Execute(Entities requests) override;

private:
    void TrackPending();

    GameContext& game_;
};
