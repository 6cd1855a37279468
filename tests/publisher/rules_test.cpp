/*
 * Checks the rules by which the publisher code decides, without any server: conditions, versions,
 * remote values, replies, popup texts, level counters and frame rates. Most tests hand in a text
 * and compare the result, often with input that is damaged or incomplete. The last two work on
 * state that outlives a test, so the counters are cleared first.
 */
#include "engine/base/clock.h"
#include "framework/config/remote_config.h"
#include "publisher/compare_versions.h"
#include "publisher/expression_parser.h"
#include "publisher/meta_data_utils.h"
#include "publisher/monitoring_utils.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_popup.h"

TEST(ExpressionParser, Conditions) {
    const ExpressionParser::Context player{{"level", 25}, {"totalInterstitialCount", 4}, {"timespend", 5},
                                           {"ltv", 0.6f}, {"newSession", true},          {"tag", "a b"}};
    // Comparisons chain from the left: level == 25 gives true, and true != newSession gives false.
    // A number does not equal a text with the same digits. An unknown name, an unknown operator or
    // a missing operand makes the condition false, while a missing closing bracket is forgiven.
    const std::pair<const char*, bool> cases[] = {
        {"level >= 20 && totalInterstitialCount > 3", true},
        {"level>=20&&totalInterstitialCount>3", true},
        {"!newSession", false},
        {"ltv > 0.5", true},
        {"level > 30 || (ltv > 0.5 && !(timespend == 4))", true},
        {"level == 25 != newSession", false},
        {"tag == \"a b\"", true},
        {"timespend == \"5\"", false},
        {"unknown < 5", false},
        {"level => 3", false},
        {"(level > 3", true},
        {"(tag && true) || level > 3", true},
        {"level >", false},
        {"", false},
    };
    for (const auto& [condition, expected] : cases)
        EXPECT_EQ(ExpressionParser::EvaluateExpression(player, condition), expected) << condition;
}

TEST(Versions, Compare) {
    // Missing parts count as zero, parts compare as numbers so that 10 is above 9, and what
    // follows the underscore is ignored. An empty version equals whatever it is compared with.
    EXPECT_EQ(CompareVersions("1.2", "1.2.0"), 0);
    EXPECT_EQ(CompareVersions("1.10", "1.9"), 1);
    EXPECT_EQ(CompareVersions("2.0_internal", "2.0"), 0);
    EXPECT_EQ(CompareVersions("1.9.9", "2"), -1);
    EXPECT_EQ(CompareVersions("", "2"), 0);
}

TEST(RemoteConfig, WhatCanNotBeReadGivesTheFallback) {
    RemoteConfig remote;
    remote.Init(R"({"data": {"keys": ["old", "gone"], "values": ["kept", "soon"]}})");
    // A second Init adds to the first, so "old" stays, but the null takes "gone" away. "lost" has
    // no value at all, since there are seven keys and six values.
    remote.Init(R"({"data": {"keys": ["loud", "wide", "one", "real", "comma", "gone", "lost"],
                           "values": ["TRUE", " false ", "1", "12.0", "1,5", null]}})");
    EXPECT_TRUE(remote.GetBool("loud", false));
    EXPECT_FALSE(remote.GetBool("wide", true));
    EXPECT_FALSE(remote.GetBool("one", false));
    EXPECT_EQ(remote.GetInt("real", 7), 7);
    // The comma is read as a separator of thousands, not as a decimal point.
    EXPECT_EQ(remote.GetFloat("comma", 0), 15);
    EXPECT_EQ(remote.Get("old", "") + remote.Get("gone", "-") + remote.Get("lost", "-"), "kept--");
}

TEST(Replies, WhatTheServerDoesNotFillInKeepsItsDefault) {
    OpenResponse answer;
    const Json nulls = Json::parse(
        R"({"user_id": null, "internal_config": {"focus_interval": null, "monitoring_enabled": null}})");
    EXPECT_TRUE(readLeniently(nulls, answer));
    // Comparing the written texts covers all the fields that are written, nested ones included.
    EXPECT_EQ(write(answer).text(), write(OpenResponse()).text());
}

TEST(AdConfig, AnEmptyListIsNone) {
    AdConfig config;
    MirrorData& periods = config.parameters.emplace_back();
    periods.key = "retry_periods";
    EXPECT_EQ(config.GetList("retry_periods", {"2", "4"}).size(), 2u);
    // The entry existed before but was empty, which gave the two fallback values. Now its own
    // three count.
    periods.value = "5,9,12";
    EXPECT_EQ(config.GetList("retry_periods", {"2", "4"}).size(), 3u);
}

TEST(PopupTexts, AreTidiedAndGetTheirLinks) {
    // Tabs and the spaces around each line go, while the empty line between the paragraphs stays.
    EXPECT_EQ(HyperlinkUtils::CleanText("  o\tne \n\n\t two"), "one\n\ntwo");
    const std::string link = "<link=\"u\"><color=#4A9EFF><u>A</u></color></link>";
    // Both occurrences of {{a}} are replaced. {{b}} has no address and stays as it was written.
    EXPECT_EQ(
        HyperlinkUtils::ProcessHyperlinks("{{a}} {{b}} {{a}}", {{"{{a}}", "A", "u"}, {"{{b}}", "B", ""}}),
        link + " {{b}} " + link);
}

TEST(LevelCounters, FollowTheSession) {
    Preferences::removeAll();
    MetaDataUtils::beginSession();
    for (const int level : {5, 5, 6}) Vimbel::LevelFailed(level, "id");
    EXPECT_EQ(MetaDataUtils::SessionRecurringFails.get(), 2);
    EXPECT_EQ(MetaDataUtils::lastLevels(), "FFF");
    // Just the last ten results are kept, so eleven wins push out all three failures.
    for (int i = 0; i < 11; ++i) Vimbel::LevelCompleted(i, "id");
    EXPECT_EQ(MetaDataUtils::lastLevels(), "WWWWWWWWWW");
    MetaDataUtils::beginSession();
    EXPECT_EQ(MetaDataUtils::SessionLevelFails.get(), 0);
    EXPECT_EQ(MetaDataUtils::LevelCompletes.get(), 11);
    EXPECT_EQ(MetaDataUtils::SessionsToday.get(), 2);
}

TEST(Monitoring, FramesThatHurryThroughTheStartAreNotTakenForSpeed) {
    MonitoringUtils& monitoring = MonitoringUtils::Instance();
    // Fifty frames of a millisecond, then fifty at 20 frames a second. Counted together, the first
    // full second would hold 50 + 19 = 69 frames, which is above the limit below.
    for (const double seconds : {0.001, 0.05}) {
        for (int i = 0; i < 50; ++i) {
            Clock::beginFrame(seconds);
            monitoring.step(false);
        }
    }
    const std::vector<double> rates = monitoring.takeRecord().fpsLogs;
    ASSERT_FALSE(rates.empty());
    EXPECT_LE(rates.front(), 60);
}
