/*
 * Holds the number settings up to their bounds and returns one message for each that lies outside.
 * An empty list means that no bound was broken; the values themselves are left as they are.
 */
#include "features/shared/settings/coilvane_config.h"

#include "engine/base/format.h"

// Beyond these bounds a level couldn't be played, or the player would pay for nothing, or be paid less than
// that.
std::vector<std::string> ScriptableCoilvaneConfig::faults() const {
    constexpr std::int32_t Day = 24 * 60 * 60, MostCoins = 100'000, MostLevels = 10'000;
    // Both bounds are allowed values: a CoinMultiplierFactor of 2 passes, while 1 is reported as
    // "CoinMultiplierFactor can't be 1".
    const struct {
        const char* name;
        std::int32_t value, least, most;
    } numbers[] = {
        {"BaseBonusLevelTime", BaseBonusLevelTime, 1, Day},
        {"BonusLevelsRetryExtraSeconds", BonusLevelsRetryExtraSeconds, 1, Day},
        {"BonusCurrencyPerSnake", BonusCurrencyPerSnake, 1, MostCoins},
        {"ChallengeIAPUnlockLevelsAmount", ChallengeIAPUnlockLevelsAmount, 1, MostLevels},
        {"CoinMultiplierFactor", CoinMultiplierFactor, 2, 100},
        {"InitCurrency", InitCurrency, 0, MostCoins},
        {"GoldenSnakeCoins", GoldenSnakeCoins, 0, MostCoins},
        {"LevelMovesToRecover", LevelMovesToRecover, 1, 1000},
        {"NormalLevelReward", NormalLevelReward, 0, MostCoins},
        {"HardLevelReward", HardLevelReward, 0, MostCoins},
        {"VeryHardLevelReward", VeryHardLevelReward, 0, MostCoins},
    };
    // Collects every fault instead of stopping at the first, so one call reports them all.
    std::vector<std::string> faults;
    for (const auto& [name, value, least, most] : numbers) {
        if (value < least || value > most) faults.push_back(format("{0} can't be {1}", name, value));
    }
    // The padding is a float and would lose its fraction in the table of whole numbers: 200.5
    // would pass as 200.
    if (DynamicCameraPadding < 0 || DynamicCameraPadding > 200)
        faults.push_back(format("DynamicCameraPadding can't be {0}", DynamicCameraPadding));
    return faults;
}
