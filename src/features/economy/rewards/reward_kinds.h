// The things that a reward can be.
#pragma once

#include "features/economy/rewards/booster_service.h"
#include "features/economy/rewards/reward.h"
#include "features/shared/skins/skin_data.h"

// The amount is in coins, and they start from the given point of the screen.
struct CoinReward final : RewardDefinition {
    void Collect(std::int32_t amount, Vector2 position) const override;
    FIELDS(RewardDefinition)
};

// Unlocks the skin and puts it on, unless the player has it already.
struct SnakeSkinReward final : RewardDefinition {
    // Compared with the Skin of the snake skins' data; when none matches, collecting does nothing.
    SkinEnum Type = SkinEnum::Undefined;
    void Collect(std::int32_t amount, Vector2 position) const override;
    FIELDS(RewardDefinition, Type)
};

// The kind is fixed by the class, so GetRewardDefinition can find the reward for one booster by
// its type. The amount goes to the inventory at once, and the position is not used.
template <BoosterType Kind>
struct BoosterReward : RewardDefinition {
    void Collect(std::int32_t amount, Vector2) const final { BoosterService::AddBoosters(Kind, amount); }
};

struct DisarmBoosterReward final : BoosterReward<BoosterType::Disarm> {
    // RewardDefinition is named as the base because BoosterReward adds no fields of its own.
    FIELDS(RewardDefinition)
};
struct HintBoosterReward final : BoosterReward<BoosterType::Hint> {
    FIELDS(RewardDefinition)
};
struct RemoveTrapsBoosterReward final : BoosterReward<BoosterType::RemoveTraps> {
    FIELDS(RewardDefinition)
};
struct RocketBoosterReward final : BoosterReward<BoosterType::Rocket> {
    FIELDS(RewardDefinition)
};
struct UnlockBoosterReward final : BoosterReward<BoosterType::Unlock> {
    FIELDS(RewardDefinition)
};
struct WingsBoosterReward final : BoosterReward<BoosterType::Wings> {
    FIELDS(RewardDefinition)
};
