// What this game's passes give: coins, snakes and sounds.
#pragma once

#include "features/meta/battle_pass/reward_plugins.h"

struct CoinsBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    // Also part of RewardName: 50 gives "Coins_50", so changing the amount changes the name.
    std::int32_t CoinAmount = 0;
    FIELDS(IBattlePassRewardConfiguration, CoinAmount)
    std::string RewardName() const override;
};

struct SharedCoinsBattlePassRewardConfiguration final : DataAsset {
    std::shared_ptr<Sprite> RewardSprite;
    // {0} takes the reward's CoinAmount; the plain default shows just the number, such as 250.
    std::string CoinsRewardTextFormat = "{0}";
    FIELDS(DataAsset, RewardSprite, CoinsRewardTextFormat)
};

struct CoinsBattlePassPluginInstaller final : BattlePassPluginInstaller {
    std::shared_ptr<SharedCoinsBattlePassRewardConfiguration> Shared;
    FIELDS(BattlePassPluginInstaller, Shared)
    void Install(BattlePassRewardKinds& kinds) const override;
};

// Holds what both skin kinds have in common. Grants and views are registered for the derived
// types, so a new kind needs its own type and installer.
struct SkinBattlePassRewardConfiguration : IBattlePassRewardConfiguration {
    std::string SkinId;
    FIELDS(IBattlePassRewardConfiguration, SkinId)
    bool CanBeLooted() const;  // there is such a skin, and the player lacks it
};
struct SnakeSkinBattlePassRewardConfiguration final : SkinBattlePassRewardConfiguration {
    // The prefix keeps a snake and a sound with the same SkinId apart.
    std::string RewardName() const override { return "SnakeSkin_" + SkinId; }
    FIELDS(SkinBattlePassRewardConfiguration)
};
struct SoundSkinBattlePassRewardConfiguration final : SkinBattlePassRewardConfiguration {
    std::string RewardName() const override { return "SoundSkin_" + SkinId; }
    FIELDS(SkinBattlePassRewardConfiguration)
};

struct SharedSkinBattlePassRewardConfiguration final : DataAsset {
    std::string RewardName;  // the key of the kind's name
    // Paid when the skin is owned already and also when its id isn't found. Left at 0, such a
    // claim brings no coins.
    std::int32_t FallbackAlreadyUnlockedSkinCoinsRewardAmount = 0;
    FIELDS(DataAsset, RewardName, FallbackAlreadyUnlockedSkinCoinsRewardAmount)
};

struct SnakeSkinBattlePassPluginInstaller final : BattlePassPluginInstaller {
    // Each skin installer has its own settings, so snakes and sounds can differ in name and
    // fallback amount.
    std::shared_ptr<SharedSkinBattlePassRewardConfiguration> Shared;
    FIELDS(BattlePassPluginInstaller, Shared)
    void Install(BattlePassRewardKinds& kinds) const override;
};
struct SoundSkinBattlePassPluginInstaller final : BattlePassPluginInstaller {
    std::shared_ptr<SharedSkinBattlePassRewardConfiguration> Shared;
    FIELDS(BattlePassPluginInstaller, Shared)
    void Install(BattlePassRewardKinds& kinds) const override;
};
