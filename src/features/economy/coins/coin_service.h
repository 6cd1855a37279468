// Coins that pop up on the board when a snake leaves it. They are there to be seen; the purse gets its own at
// the end of the level.
#pragma once

#include <vector>

#include "engine/sound/sound.h"
#include "framework/config/config_catalog.h"

class GameEntity;

struct ScriptableCoinConfig : Config {
    bool Enabled = true;
    std::shared_ptr<SoundAsset> CollectSound;
    FIELDS(Config, Enabled, CollectSound)
    const char* remote() const override { return "Enabled"; }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableCoinConfig> Coin{};
}

struct CoinService {
    // None when there are to be no coins.
    static GameEntity* TryCreate(Vector3 position);
    static std::vector<GameEntity*> TryCreateMultiple(std::int32_t amount, Vector3 position);
};
