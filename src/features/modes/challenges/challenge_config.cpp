/*
 * Gives out the settings for lives and groups after a range check, with a usual value in place of
 * one that is out of range.
 */
#include "features/modes/challenges/challenge_config.h"

#include "engine/base/format.h"
#include "engine/base/log.h"

// Mends the field itself through the reference, so later calls find a good value and don't log
// again. A MaxLifeAmount of 0 or 1000 becomes 5.
static std::int32_t sound(const char* name, std::int32_t& value, std::int32_t most, std::int32_t usual) {
    if (value < 1 || value > most) {
        logWarning("Challenge", format("{0} can't be {1}; it is {2} instead", name, value, usual));
        value = usual;
    }
    return value;
}

std::int32_t PrefabChallengeConfig::rechargeSeconds() {
    constexpr std::int32_t Day = 24 * 60 * 60;
    return sound("RechargeSeconds", RechargeSeconds, Day, UsualRecharge);
}

std::int32_t PrefabChallengeConfig::mostLives() {
    return sound("MaxLifeAmount", MaxLifeAmount, 999, UsualLives);
}

std::int32_t PrefabChallengeConfig::groupSize() {
    return sound("ChallengeDivisionSize", ChallengeDivisionSize, 10'000, 10);
}
