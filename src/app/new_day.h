// What each start of the game notes first: whether a new day has begun, and which start this is. Developers
// may choose the day.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "engine/base/clock.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"

struct ScriptableDebugTimeConfig : Config {
    bool UseDebugDate = false;
    DateTime DebugDate{2026, 1, 1};  // the time at which the game believes to start
    FIELDS(Config, UseDebugDate, DebugDate)
};

namespace Configs {
inline constexpr ConfigOf<ScriptableDebugTimeConfig> DebugTime{};
}

class DebugTimeFeature final : public Feature {
public:
    DebugTimeFeature();
};

class InitializeNewDaySystem final : public IInitializeSystem {
public:
    explicit InitializeNewDaySystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;

private:
    Contexts& contexts_;
};

// Stands behind the features that begin anew each day: a start that dies before them leaves the day new.
class StoreNewDaySystem final : public IInitializeSystem {
public:
    explicit StoreNewDaySystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;

private:
    Contexts& contexts_;
};

class GameSessionUserDataSystem final : public IInitializeSystem {
public:
    explicit GameSessionUserDataSystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;

private:
    Contexts& contexts_;
};
