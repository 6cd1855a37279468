// Skins between two runs: what earlier versions left is moved, what is stored is applied, and every change is
// written as it happens.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/systems.h"

struct SkinsUserDataMigrationSystem final : IInitializeSystem {
    void Initialize() override;
};

// At the start, and again whenever fresh progress arrives. Loading never takes a skin away.
struct SkinsUserDataLoadedSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override;
    void TearDown() override;

private:
    void OnUserDataLoaded();
};

struct SkinSavesFeature final : Feature {
    SkinSavesFeature();
};
