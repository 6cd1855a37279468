/*
 * Creates coin entities at a given point, or several scattered around it, as long as the config
 * allows coins.
 */
#include "features/economy/coins/coin_service.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/random.h"

GameEntity* CoinService::TryCreate(Vector3 position) {
    if (!Configs::Coin->Enabled) return nullptr;
    GameEntity& coin = game().CreateEntity();
    coin.AddPosition3(position);
    coin.AddAssetReference(AssetReference("Coin"), false);
    return &coin;
}

std::vector<GameEntity*> CoinService::TryCreateMultiple(std::int32_t amount, Vector3 position) {
    std::vector<GameEntity*> coins;
    Random& random = Random::global();
    // The switch is asked here too, so no null from TryCreate gets into the list. An amount of
    // zero or less gives an empty one.
    for (std::int32_t i = 0; i < amount && Configs::Coin->Enabled; ++i) {
        coins.push_back(
            TryCreate(position + Vector3(random.real(-2, 2), random.real(-1, 1), random.real(-2, 2))));
    }
    return coins;
}
