#include "features/meta/daily_race/race_config.h"

#include "framework/helpers/numbers.h"
#include "framework/helpers/text_list.h"

static std::string_view entryOf(std::string_view list, std::int32_t index) {
    const std::vector<std::string_view> entries = splitList(list);
    return index >= 0 && index < std::ssize(entries) ? entries[std::size_t(index)] : "";
}

std::optional<std::int32_t> ScriptableDailyRaceConfig::rewardOf(std::int32_t place) const {
    const std::optional<std::int64_t> coins = parseInteger(entryOf(DailyRaceRewards, place));
    if (place >= PaidPlaces || !coins || *coins < 0 || *coins > INT32_MAX) return {};
    return std::int32_t(*coins);
}

std::string ScriptableDailyRaceConfig::rewardText(std::int32_t place) const {
    return format("+{0}", entryOf(DailyRaceRewards, place));
}

std::int32_t ScriptableDailyRaceConfig::levelOf(std::int32_t rival, std::int32_t curve,
                                                float raceTime) const {
    if (DailyRaceNpcProgress.empty()) return 0;
    const auto speed = float(parseNumber(entryOf(DailyRaceNpcSpeed, rival - 1)).value_or(1));
    const std::int32_t lastCurve = std::int32_t(DailyRaceNpcProgress.size()) - 1;
    const Curve& progress = DailyRaceNpcProgress[std::size_t(std::clamp(curve, 0, lastCurve))];
    const float time = std::isfinite(speed) ? raceTime * speed : raceTime;
    return RoundToInt(progress(time) * float(DailyRaceGoalLevels - 1));
}

std::vector<std::string> ScriptableDailyRaceConfig::faults() const {
    constexpr std::int32_t MinutesOfAYear = 365 * 24 * 60;
    std::vector<std::string> faults;
    if (DailyRaceGoalLevels < 1) faults.push_back("A race needs a goal of at least one level");
    if (DailyRaceDurationMinutes < 1 || DailyRaceDurationMinutes > MinutesOfAYear)
        faults.push_back("A race lasts between a minute and a year");
    for (std::int32_t place = 0; place < PaidPlaces; ++place) {
        if (!rewardOf(place))
            faults.push_back(format("DailyRaceRewards has no amount for place {0}", place + 1));
    }
    if (std::ssize(splitList(DailyRaceNpcSpeed)) < Racers - 1)
        faults.push_back("DailyRaceNpcSpeed needs an entry for each of the four rivals");
    if (DailyRaceNpcProgress.empty()) faults.push_back("The rivals have no curve");
    return faults;
}
