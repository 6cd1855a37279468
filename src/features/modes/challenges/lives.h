// The lives that further tries at challenges cost. They come back one at a time, also while the game is away:
// it notes the time when it leaves, and with every change of the count, as it may end without a word.
#pragma once

#include "ecs/systems.h"
#include "monetization/iap_service.h"

struct Lives {
    static constexpr const char* LifeKey = "Game.Life";
    static constexpr const char* LifeLastPlayDateKey = "Game.Life.LastPlayDate";
    static constexpr const char* LifeLastKnownSecondsKey = "Game.Life.LastKnownSeconds";
    // What the store takes for full, whatever comes back by itself.
    static constexpr std::int32_t FullSet = 5;

    // These work on the stored count while the puzzle game isn't loaded, and have stored it when they return.
    static std::int32_t count();
    static void set(std::int32_t lives);
    static void give(std::int32_t lives);  // and ends the waiting, once there is a full set

    static void openStore();
};

class LifeScriptableIapProduct final : public ScriptableIapItem {
public:
    void Grant() override { Lives::give(Lives::FullSet); }
    bool IsItemGranted() const override { return false; }
    FIELDS(ScriptableIapItem)
};

class LifeFeature final : public Feature {
public:
    LifeFeature();
};
