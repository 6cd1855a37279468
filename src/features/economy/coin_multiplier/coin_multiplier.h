// The two things for sale that bring more coins: the multiplier, which for good doubles what levels and the
// daily gift pay, and the upgrade, which puts better numbers on the multiplier bar.
#pragma once

#include "components/game.h"
#include "features/shared/settings/coilvane_config.h"

struct CoinMultiplier {
    static constexpr const char *OwnedKey = "CoinMultiplierEnabled",
                                *UpgradedKey = "CoinMultiplierUpgrade.Upgraded";

    // What a reward comes to for this player.
    static std::int32_t Apply(std::int32_t coins);
    // The factor in a word: the form "Verb" is "Double", "Loud" is "DOUBLE", "Done" is "Doubled".
    static std::string word(const std::string& form);
};

// Rounded up to a whole coin, and no more than a purse holds.
std::int32_t multipliedCoins(std::int32_t coins, float factor);

// A setting such as "1.5,2;3". One with too few numbers, or with anything else, gives way to the game's own.
std::shared_ptr<std::vector<float>> multipliersOf(std::string ScriptableCoilvaneConfig::* setting,
                                                  std::size_t least);

// The store may deliver before the game is there to store what it has, so these products do it themselves.
class CoinMultiplierScriptableIapProduct final : public ScriptableIapItem {
public:
    void Grant() override;
    bool IsItemGranted() const override { return false; }
    FIELDS(ScriptableIapItem)
};

class CoinMultiplierUpgradeScriptableIapProduct final : public ScriptableIapItem {
public:
    void Grant() override;
    bool IsItemGranted() const override { return false; }
    FIELDS(ScriptableIapItem)
};
