// Skins between two runs: what earlier versions left is moved, what is stored is applied, and every change is
// written as it happens.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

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

enum class SkinSave {
    Seen,
    Unlocked,
    Selected,
    Unlockable,
    UnlockTime,
    ProgressPreviousSkin,
    ProgressCurrentSkin,
    Progress,
    PreviousSelected
};

struct SkinSaveSystem final : ReactiveSystem<GameEntity> {
    SkinSaveSystem(SkinSave what);
    SystemClass systemClass() const override;

    struct Row;

    bool Filter(GameEntity& entity) override;
    void Execute(Entities entities) override;

private:
    const Row& row_;
};
