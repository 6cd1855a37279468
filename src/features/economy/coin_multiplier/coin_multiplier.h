// The two things for sale that raise what levels pay: the multiplier, which doubles every reward for good,
// and the upgrade, which puts better numbers on the multiplier bar.
#pragma once

#include "components/game.h"
#include "features/shared/settings/coilvane_config.h"

// A flag of the Game context that outlasts the run. It is stored the moment it changes, so that a purchase is
// safe by the time the store hears of its delivery.
struct StoredFlag {
    const char* key;
    bool (GameContext::*read)();
    void (GameContext::*write)(bool);

    void load() const;
    bool isSet() const;
    void set(bool value = true) const;
};

struct CoinMultiplier {
    using Game = GameContext;
    static constexpr StoredFlag Owned{"CoinMultiplierEnabled", &Game::isCoinMultiplierEnabled,
                                      &Game::isCoinMultiplierEnabled};
    static constexpr StoredFlag Offered{"CoinMultiplierOfferedPopUp", &Game::isCoinPopUpOffered,
                                        &Game::isCoinPopUpOffered};
    // The player has stopped the bar for a video.
    static constexpr StoredFlag Interested{"UserInteractedWithCoinMultiplier",
                                           &Game::isCoinMultiplierInterestedUser,
                                           &Game::isCoinMultiplierInterestedUser};
    static constexpr StoredFlag Upgraded{"CoinMultiplierUpgrade.Upgraded", &Game::isCoinMultiplierUpgraded,
                                         &Game::isCoinMultiplierUpgraded};
    static constexpr StoredFlag UpgradeOffered{"CoinMultiplierUpgrade.OfferShown",
                                               &Game::isCoinMultiplierUpgradeOfferShown,
                                               &Game::isCoinMultiplierUpgradeOfferShown};

    // What a reward comes to for this player.
    static std::int32_t Apply(std::int32_t coins);
    // The factor in a word: the form "Verb" is "Double", "Loud" is "DOUBLE", "Done" is "Doubled".
    static std::string Word(const std::string& form);
};

// Rounded up to a whole coin, and no more than a purse holds.
std::int32_t multipliedCoins(std::int32_t coins, float factor);

// A setting such as "1.5,2;3". One with too few numbers, or with anything else, gives way to the game's own.
std::shared_ptr<std::vector<float>> multipliersOf(std::string ScriptableCoilvaneConfig::* setting,
                                                  std::size_t least);

class CoinMultiplierScriptableIapProduct final : public ScriptableIapItem {
public:
    void Grant() override { CoinMultiplier::Owned.set(); }
    bool IsItemGranted() const override { return false; }
    FIELDS(ScriptableIapItem)
};

class CoinMultiplierUpgradeScriptableIapProduct final : public ScriptableIapItem {
public:
    void Grant() override { CoinMultiplier::Upgraded.set(); }
    bool IsItemGranted() const override { return false; }
    FIELDS(ScriptableIapItem)
};
