// The snake game, as the application knows it.
#pragma once

#include "app/game_switcher.h"

// Builds its feature list and level provider when first asked and hands out the same ones
// afterwards. Reset drops the features but keeps the provider.
class Coilvane final : public IGame, public ILevelBasedGame {
public:
    std::string Name() const override { return "Coilvane"; }
    std::shared_ptr<Feature> ViewBarrierSystems() override;
    std::shared_ptr<Feature> AfterEventsBarrierSystems() override { return nullptr; }
    void Reset() override;
    std::shared_ptr<ILevelProvider> LevelProvider() override;

private:
    std::shared_ptr<Feature> systems_;
    std::shared_ptr<ILevelProvider> levelProvider_;
};
