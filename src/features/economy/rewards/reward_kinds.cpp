/*
 * Passes coins on to the currency code and finds the skin to unlock among the skin entities.
 */
#include "features/economy/rewards/reward_kinds.h"

#include "ecs/contexts.h"
#include "features/economy/coins/currency.h"
#include "features/shared/skins/skin_service.h"

void CoinReward::Collect(std::int32_t amount, Vector2 position) const { CollectCurrencyAt(amount, position); }

void SnakeSkinReward::Collect(std::int32_t, Vector2) const {
    for (GameEntity& skin : game().GetEntities(GameMatcher::SkinId())) {
        // Skipping unlocked skins keeps a second collection from changing what the player wears.
        if (skin.isSkinUnlocked() || !skin.hasSkinData()) continue;
        const auto data = std::dynamic_pointer_cast<SnakeSkinData>(skin.skinData().Value);
        if (data && data->Skin == Type) SkinService::grant(skin, SkinSelectionMethod::Manual);
    }
}
