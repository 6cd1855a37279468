/*
 * Checks that reports made before analytics has started are kept and then sent in order, ahead of
 * later ones, with user properties first.
 */
#include "monetization/tracking.h"

using testing::ElementsAre;

TEST(Tracking, WhatComesBeforeAnalyticsIsUpGoesOutInOrder) {
    Telemetry::reset();
    resetTracking();
    track("first", 2, {{"amount", 5}, {"source", "level"}});
    trackUserProperty("league", "bronze");
    // The later value replaces the waiting one, so "bronze" is never sent. The event index counts
    // from 0 across the start.
    trackUserProperty("league", "silver");
    EXPECT_TRUE(Telemetry::log().empty());
    startTracking(false, false);
    track("second", 1);
    std::vector<std::string> sent;
    for (const Report& report : Telemetry::log()) {
        sent.push_back(report.name + Json(Json::Members(report.parameters)).text());
    }
    EXPECT_THAT(sent, ElementsAre(R"(user_property{"league":"silver"})",
                                  R"(first{"amount":5,"source":"level","version":2,"event_index":0})",
                                  R"(second{"version":1,"event_index":1})"));
}
