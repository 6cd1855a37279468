/*
 * Checks how numbers and times are written as text, how idle objects progress, which spawn option
 * is chosen, and which faults a table of objects reports. Each test makes its own small tables
 * from literals. The first one also goes through the shared LocalizationService, which it
 * initialises before formatting anything and whose language stays set after the test.
 */
#include "framework/text/localization.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/objects/spawn_options.h"

using namespace TapToBuild;

TEST(NumberTexts, AmountsAreCutOffAndNeverRoundedUp) {
    LocalizationService::Instance().Init(Contexts::sharedInstance());
    const std::pair<const char*, const char*> amounts[] = {{"0", "0"},
                                                           {"999", "999"},
                                                           {"1000", "1K"},
                                                           {"1550", "1.5K"},
                                                           {"1999999", "1.9M"},
                                                           {"999999999", "999.9M"},
                                                           {"-1500", "-1500"},
                                                           {"2000000000000000", "2aa"},
                                                           {"1000000000000000000", "1ab"}};
    for (const auto& [amount, text] : amounts) {
        EXPECT_EQ(ToAA(AsBigInt(amount)), text);
        EXPECT_EQ(ToAA(std::stod(amount)), text);
    }
    // The letter pairs start with aa at 10^15 and move on with every three zeros: 93 zeros are 31
    // groups, 26 after aa, which is one past az.
    EXPECT_EQ(ToAA(AsBigInt("1" + std::string(93, '0'))), "1ba");
    EXPECT_EQ(ToAA(12.349, 2), "12.34");
    LocalizationService::Instance().Language("German");
    EXPECT_EQ(ToAA(1550), "1,5K");
    EXPECT_EQ(toDecimal(12.5), "12,5");
    EXPECT_EQ(toDecimal(40), "40");
    // The service is shared by the whole process, so the German decimal comma would otherwise
    // reach later tests.
    LocalizationService::Instance().Language("English");
}

TEST(NumberTexts, TimersAndRanks) {
    // From a day on, both forms drop the seconds, and the full form ends in a space. The pretty
    // form also leaves out parts that are zero.
    const std::tuple<int, const char*, const char*> times[] = {{45, "45s", "45s"},
                                                               {60, "01m 00s", "1m"},
                                                               {61, "01m 01s", "1m 1s"},
                                                               {3600, "01h 00m 00s", "1h"},
                                                               {3661, "01h 01m 01s", "1h 1m 1s"},
                                                               {90061, "01d 01h 01m ", "1d 1h 1m"}};
    for (const auto& [seconds, full, pretty] : times) {
        EXPECT_EQ(ToLongTimer(seconds), full);
        EXPECT_EQ(ToPrettyLongTimer(seconds), pretty);
    }
    EXPECT_EQ(ToShortTimer(3700), "01:40");
    EXPECT_EQ(ToRoman(1994), "MCMXCIV");
    EXPECT_EQ(ToRoman(0), "");
}

TEST(IdleLevels, ProgressRunsFromStarToStar) {
    IdleObjectConfig idle;
    idle.Levels.resize(7);
    idle.Levels[0].Star = true;
    idle.Levels[4].Star = true;
    // Level 2 is 2/4 of the way between the stars at 0 and 4. After the last star the last level
    // is the goal: (5 - 4) / (6 - 4) = 0.5.
    for (const auto& [level, progress] :
         {std::pair{0, 0.f}, {2, 0.5f}, {4, 0.f}, {5, 0.5f}, {6, 1.f}, {9, 1.f}})
        EXPECT_EQ(idle.GetProgress(level), progress) << level;
    EXPECT_EQ(idle.StarLevelsFilled(3), 1);
    EXPECT_EQ(idle.StarLevelsFilled(99), 2);
}

TEST(SpawnOptions, TheHighestLevelReachedCountsAndWeightsDecide) {
    // The pointer difference is the index of the chosen option, which works only because
    // optionForLevel refers into the list it was given.
    const auto chosen = [](const std::vector<int>& levels, int level) {
        std::vector<SpawnChestOptionConfig> options;
        for (const int each : levels) options.emplace_back().Level = each;
        return &optionForLevel(options, level) - options.data();
    };
    EXPECT_EQ(chosen({1, 5, 10}, 7), 1);
    EXPECT_EQ(chosen({1, 5, 10}, 10), 2);
    EXPECT_EQ(chosen({5, 1}, 3), 0);
    EXPECT_EQ(chosen({1, 5, 5}, 9), 1);

    SpawnChestOption option;
    EXPECT_EQ(option.GetRandomObjectId(), "");
    for (const auto& [id, weight] : {std::pair{"never", 0}, {"rare", 1}, {"usual", 3}}) {
        option.Weights.emplace_back().ObjectId = id;
        option.Weights.back().Weight = weight;
    }
    std::map<std::string, int> drawn;
    // Weights 0, 1 and 3 add up to 4, so a quarter of the 4000 draws should be rare; the tolerance
    // of 200 leaves ample room for chance.
    for (int i = 0; i < 4000; ++i) ++drawn[option.GetRandomObjectId()];
    EXPECT_EQ(drawn["never"], 0);
    EXPECT_NEAR(drawn["rare"], 1000, 200);
}

TEST(ObjectTables, TheCheckNamesWhatLeadsNowhere) {
    ScriptableTapToBuildBoardObjectConfig config;
    // The reward is written with the letter O, so this one slip causes two faults: no amount, and
    // a level without a reward.
    read(config, Json::parse(R"({
        "BoardObjects": [{"Id": "a"}, {"Id": "b", "Level": 2}],
        "Merges": [{"SourceId": "a", "EvolutionId": "b"}, {"SourceId": "b", "EvolutionId": "c"}],
        "IdleObjects": [{"ObjectId": "b", "Levels": [{"Reward": "1O", "Cost": "5"}]}]})"));
    EXPECT_THAT(config.faults(), testing::ElementsAre("b has a level without a reward",
                                                      "there is no object \"c\" for the evolution of b",
                                                      "b's \"1O\" is no amount"));
}
