/*
 * Looks up the league's settings and checks them for contradictions. The lookups don't fail hard:
 * a missing flag becomes the world flag, a missing league a default record, an unknown skin an
 * empty optional. The two faults() methods collect such gaps as text instead of stopping, and the
 * league's start-up logs those of the leaderboard config. Flag ids are compared letter for letter,
 * which is why lower case is demanded of them.
 */
#include "features/meta/league/league_config.h"

#include "features/shared/skins/skin_data.h"
#include "framework/helpers/text_helpers.h"

std::string nameOf(LeaderboardLeagueType league) {
    return std::string(enumName(enumNames(league), std::int64_t(league)));
}

std::optional<SkinUnlockType> TrevandReward::unlockType() const {
    const std::string names = lowerCase(enumNames(SkinUnlockType{}));
    const std::optional<std::int64_t> value = enumValue(names.c_str(), lowerCase(RewardId));
    if (!value) return {};
    return SkinUnlockType(*value);
}

std::shared_ptr<Sprite> FlagGenerator::find(const std::string& id) const {
    const auto found =
        std::ranges::find_if(FlagIcons, [&](auto& flag) { return flag && flag->name() == id; });
    return found == FlagIcons.end() ? nullptr : *found;
}

std::shared_ptr<Sprite> FlagGenerator::GetFlagByCountryCode(const std::string& code) const {
    // The asked code is lowered here, while WorldFlagCode is compared as it is written. Without a
    // world flag either, the result is null.
    const std::shared_ptr<Sprite> flag = find(lowerCase(code));
    return flag ? flag : find(WorldFlagCode);
}

std::shared_ptr<Sprite> FlagGenerator::GetRandomCountryFlag(Random& random) const {
    if (FlagIcons.empty()) return nullptr;
    // The upper argument lies outside the draw: with 5 flags the call is integer(0, 4) and picks
    // an index from 0 to 3.
    return FlagIcons[std::size_t(random.integer(0, int(FlagIcons.size()) - 1))];
}

std::vector<std::string> FlagGenerator::faults() const {
    std::vector<std::string> faults;
    if (!find(WorldFlagCode)) faults.push_back("WorldFlagCode names no flag");
    std::set<std::string> ids;
    for (const std::shared_ptr<Sprite>& flag : FlagIcons) {
        if (!flag) continue;
        // find() stops at the first match, so a second flag of the same name couldn't be reached
        // by its id.
        if (!ids.insert(flag->name()).second) faults.push_back("Two flags are named " + flag->name());
        if (flag->name() != lowerCase(flag->name())) faults.push_back(flag->name() + " isn't in lower case");
    }
    return faults;
}

LeaderboardLeagueAttributes ScriptableLeaderboardConfig::attributesOf(LeaderboardLeagueType league) const {
    for (const auto& attributes : LeaderboardLeagueAttributes) {
        if (attributes.LeagueType == league) return attributes;
    }
    // The default record says Bronze, so LeagueType can't tell a caller that nothing was found.
    return {};
}

std::vector<std::string> ScriptableLeaderboardConfig::faults() const {
    std::vector<std::string> faults;
    const auto checkRanges = [&](const std::string& owner, std::initializer_list<Vector2Int> ranges) {
        for (const Vector2Int range : ranges) {
            // Equal ends pass: {5, 5} is accepted, {5, 4} is reported.
            if (range.y < range.x)
                faults.push_back(format("{0} draws from {1} down to {2}", owner, range.x, range.y));
        }
    };
    for (std::int32_t index = 0; index <= HighestLeague; ++index) {
        const auto league = LeaderboardLeagueType(index);
        const auto isOfLeague = [league](const auto& record) { return record.LeagueType == league; };
        const std::string name = nameOf(league);
        if (std::ranges::count_if(LeagueSpecifications, isOfLeague) != 1)
            faults.push_back(name + " needs exactly one specification");
        // A second record would go unnoticed otherwise, as attributesOf() stops at the first.
        if (std::ranges::count_if(LeaderboardLeagueAttributes, isOfLeague) != 1)
            faults.push_back(name + " needs exactly one record of attributes");
        const auto attributes = attributesOf(league);
        checkRanges(name, {attributes.MinMaxMoveToLeagueUp, attributes.MinMaxFakeDecreaseAmountPerMove,
                           attributes.MinMaxPlayerPercentage});
        const TrevandReward& special = attributes.SpecialReward;
        if (special.RewardType == LeaderboardRewardType::Skin && !special.unlockType())
            faults.push_back(name + " gives a skin of no known unlock type: " + special.RewardId);
    }
    const TrevandEndlessLeagueAttribute& endless = LeaderboardEndlessLeagueAttribute;
    checkRanges("An endless league",
                {endless.MinMaxRankIncreasePerMove, endless.MinMaxRankIncreasePerLevelComplete,
                 endless.MinMaxRankDecreasePerLevelFail});
    if (!FlagGenerator) faults.push_back("There are no flags");
    return faults;
}
