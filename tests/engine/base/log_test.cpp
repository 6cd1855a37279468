/*
 * Captures stderr around two log calls and matches it whole: stamp, level, subject and text, one
 * line per call in call order.
 */
#include "engine/base/log.h"

TEST(Log, ALineSaysWhenHowGraveAndWho) {
    testing::internal::CaptureStderr();
    logInfo("Reachability", "Online");
    logWarning("Reachability", "Slow");
    const std::string stamp = "\\[[0-9][0-9]:[0-9][0-9]\\.[0-9][0-9][0-9]\\]";
    EXPECT_THAT(testing::internal::GetCapturedStderr(),
                testing::MatchesRegex(stamp + "\\[Info\\] Reachability: Online\n" + stamp +
                                      "\\[Warn\\] Reachability: Slow\n"));
}
