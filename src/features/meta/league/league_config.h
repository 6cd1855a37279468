// The six leagues: what it takes to climb each, what it pays and how it looks.
//
// A pair of numbers is a range to draw from, without its upper end.
#pragma once

#include "engine/base/random.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"

enum class LeaderboardLeagueType : std::int32_t { Bronze, Silver, Gold, Emerald, Ruby, Diamond };
inline const char* enumNames(LeaderboardLeagueType) { return "Bronze, Silver, Gold, Emerald, Ruby, Diamond"; }
constexpr std::int32_t HighestLeague = std::int32_t(LeaderboardLeagueType::Diamond);
std::string nameOf(LeaderboardLeagueType league);

enum class LeaderboardRewardType : std::int32_t { None, Currency, Puzzle, Skin };
inline const char* enumNames(LeaderboardRewardType) { return "None, Currency, Puzzle, Skin"; }

enum class SkinUnlockType : std::int32_t;

struct TrevandReward final : Record {
    LeaderboardRewardType RewardType = LeaderboardRewardType::None;
    std::int32_t Amount = 0;
    std::string RewardId;  // of a skin: how it is unlocked, in any case
    FIELDS(Record, RewardType, Amount, RewardId)

    std::optional<SkinUnlockType> unlockType() const;
};

struct LeaderboardLeagueAttributes final : Record {
    LeaderboardLeagueType LeagueType = LeaderboardLeagueType::Bronze;
    Vector2Int MinMaxMoveToLeagueUp;         // of the whole week, those made in lower leagues included
    std::int32_t FakeDecreaseFrequency = 0;  // rivals overtake at every such move; 0: never
    Vector2Int MinMaxFakeDecreaseAmountPerMove, MinMaxPlayerPercentage;
    bool IsEndlessLeague = false;
    // For the promotion into this league.
    std::int32_t CoinRewardAmount = 0;
    TrevandReward SpecialReward;
    FIELDS(Record, LeagueType, MinMaxMoveToLeagueUp, FakeDecreaseFrequency, MinMaxFakeDecreaseAmountPerMove,
           MinMaxPlayerPercentage, IsEndlessLeague, CoinRewardAmount, SpecialReward)
};

struct TrevandEndlessLeagueAttribute final : Record {
    Vector2Int MinMaxRankIncreasePerMove, MinMaxRankIncreasePerLevelComplete, MinMaxRankDecreasePerLevelFail;
    FIELDS(Record, MinMaxRankIncreasePerMove, MinMaxRankIncreasePerLevelComplete,
           MinMaxRankDecreasePerLevelFail)
};

struct LeaderboardLeagueSpesification final : Record {
    LeaderboardLeagueType LeagueType = LeaderboardLeagueType::Bronze;
    std::shared_ptr<Sprite> CupSprite;
    Color TextColor, RibbonColor;
    FIELDS(Record, LeagueType, CupSprite, TextColor, RibbonColor)
};

// A flag's id is the name of its sprite.
struct FlagGenerator final : DataAsset, CheckedContent {
    std::vector<std::shared_ptr<Sprite>> FlagIcons;  // no rival gets the last one
    std::string WorldFlagCode;                       // stands in for a country without a flag
    FIELDS(DataAsset, FlagIcons, WorldFlagCode)

    std::shared_ptr<Sprite> GetFlagByCountryCode(const std::string& code) const;
    std::shared_ptr<Sprite> GetRandomCountryFlag(Random& random) const;
    std::vector<std::string> faults() const override;

private:
    std::shared_ptr<Sprite> find(const std::string& id) const;
};

struct ScriptableLeaderboardConfig final : Config, CheckedContent {
    bool Enabled = true;
    std::int32_t UnlockLevel = 15, UnlockSession = 1'000'000;  // either unlocks it
    bool ShowOnEveryLevel = true, ShowOnLeagueUp = true;
    std::int32_t LeaderboardDurationDays = 7;  // for the timer alone: a week lasts seven days
    std::vector<LeaderboardLeagueSpesification> LeagueSpecifications;
    std::int32_t LeaderboardPlayerAmountPerLeague = 1000;
    TrevandEndlessLeagueAttribute LeaderboardEndlessLeagueAttribute;
    std::vector<::LeaderboardLeagueAttributes> LeaderboardLeagueAttributes;
    std::shared_ptr<::FlagGenerator> FlagGenerator;
    FIELDS(Config, Enabled, UnlockLevel, UnlockSession, ShowOnEveryLevel, ShowOnLeagueUp,
           LeaderboardDurationDays, LeagueSpecifications, LeaderboardPlayerAmountPerLeague,
           LeaderboardEndlessLeagueAttribute, LeaderboardLeagueAttributes, FlagGenerator)
    const char* remote() const override {
        return "Enabled = Coilvane_Leaderboard_Enabled, UnlockLevel = Coilvane_Leaderboard_UnlockLevel";
    }

    ::LeaderboardLeagueAttributes attributesOf(LeaderboardLeagueType league) const;  // zeros for none
    std::vector<std::string> faults() const override;
};

struct ScriptableDozAzavConfig final : Config {
    bool ShowOnLevelComplete = true, ShowOnRankUpComplete = true;
    FIELDS(Config, ShowOnLevelComplete, ShowOnRankUpComplete)
    const char* remote() const override { return "ShowOnLevelComplete, ShowOnRankUpComplete"; }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableLeaderboardConfig> Leaderboard{};
inline constexpr ConfigOf<ScriptableDozAzavConfig> DozAzav{};
}  // namespace Configs
