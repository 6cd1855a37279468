// A disk that keeps nothing would cost the player all that he wins. He is told once in a run, where a level
// or the map begins.
#pragma once

#include "components/game.h"
#include "ecs/reactive_system.h"

class FullDiskNoticeSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit FullDiskNoticeSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity&) override;
    void Execute(Entities) override;

private:
    GameContext& game_;
    bool isTold_ = false;
};
