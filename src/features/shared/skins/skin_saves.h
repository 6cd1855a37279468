// Skins between two runs: what earlier versions left is moved, what is stored is applied, and every change is
// written as it happens.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"

class SkinsUserDataMigrationSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

// At the start, and again whenever fresh progress arrives. Loading never takes a skin away.
class SkinsUserDataLoadedSystem final : public IInitializeSystem, public ITearDownSystem {
public:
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

class SkinSaveSystem final : public ReactiveSystem<GameEntity> {
public:
    SkinSaveSystem(Contexts& contexts, SkinSave what);
    SystemClass systemClass() const override;

    struct Row;

protected:
    bool Filter(GameEntity& entity) override;
    void Execute(Entities entities) override;

private:
    const Row& row_;
};
