// What chests and milestones hold: so much of one thing. The kinds are assets, so settings can mix them.
//
//     {"Rewards": [{"RewardDefinition": "CoinReward", "Amount": 50},
//                  {"RewardDefinition": "WingsReward", "Amount": 1}]}
#pragma once

#include "engine/graphics/sprite.h"
#include "framework/config/config_catalog.h"

struct RewardDefinition : DataAsset {
    std::shared_ptr<Sprite> RewardIcon;
    std::string RewardName;            // a text or its key
    bool AffectedByMultiplier = true;  // for views; collecting multiplies in any case
    FIELDS(DataAsset, RewardIcon, RewardName, AffectedByMultiplier)

    // From that point of the screen, for those that fly.
    virtual void Collect(std::int32_t amount, Vector2 position) const = 0;
};

struct Reward : Record {
    std::shared_ptr<::RewardDefinition> RewardDefinition;
    std::int32_t Amount = 0;
    FIELDS(Record, RewardDefinition, Amount)

    void Collect(Vector2 position, std::int32_t modifier) const {
        RewardDefinition->Collect(modifier * Amount, position);
    }
};

struct RewardSet : Record {
    std::vector<Reward> Rewards;
    FIELDS(Record, Rewards)

    void Collect(Vector2 position, std::int32_t modifier) const {
        for (const Reward& reward : Rewards) reward.Collect(position, modifier);
    }
};

struct ScriptableCoilvaneRewardsConfig : Config {
    std::vector<std::shared_ptr<RewardDefinition>> RewardDefinitions;
    FIELDS(Config, RewardDefinitions)

    // The first of that kind, or none.
    template <class Kind>
    std::shared_ptr<Kind> GetRewardDefinition() const {
        for (const auto& definition : RewardDefinitions) {
            if (auto found = std::dynamic_pointer_cast<Kind>(definition)) return found;
        }
        return nullptr;
    }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableCoilvaneRewardsConfig> CoilvaneRewards{};
}
