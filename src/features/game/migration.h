// Takes over what players have saved with the game that came before this one. Its keys go as they are
// converted, so a second run finds nothing to do.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

class MigrateMirrowellLevelSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

class MigrateMirrowellNoAdsSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

class MigrateMirrowellWalletSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

class MigrateMirrowellSkinsSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

// A record that can't be read, or whose level is no challenge any more, is lost alone.
class MigrateMirrowellChallengesSystem final : public IInitializeSystem {
public:
    explicit MigrateMirrowellChallengesSystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;

private:
    void migrate(const std::string& record);

    Contexts& contexts_;
};

class MigrationFeature final : public Feature {
public:
    explicit MigrationFeature(Contexts& contexts);
};
