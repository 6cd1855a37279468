/*
 * Compares what the tracking functions and the event builders put into the telemetry log, line by
 * line. A line is the report's name followed by its parameters as JSON text, so the order of the
 * parameters counts as well as their values. The log is shared by the whole process, which is why
 * the tests that send events clear it first. Most of the cases turn on events that are held back
 * until tracking starts or its blockers open.
 */
#include "monetization/tracking_services.h"

using testing::ElementsAre;
using testing::IsEmpty;

// What the services heard since the last question.
static std::vector<std::string> sent() {
    std::vector<std::string> lines;
    for (const Report& report : Telemetry::log())
        lines.push_back(report.name + Json(report.parameters).text());
    // Each call thus returns only what has come since the one before.
    Telemetry::reset();
    return lines;
}

TEST(Tracking, WhatComesBeforeAnalyticsIsUpGoesOutInOrder) {
    Telemetry::reset();
    // Event numbers go on through the process; without this the first event might not get index 0.
    resetTracking();
    track("first", 2, {{"amount", 5}, {"source", "level"}});
    trackUserProperty("league", "bronze");
    // Of the two values set before the start only the last is sent, and it goes ahead of the
    // waiting event.
    trackUserProperty("league", "silver");
    EXPECT_TRUE(Telemetry::log().empty());
    startTracking(false, false);
    trackGeneric("second", 1, "race", "won", {"gold"});
    EXPECT_THAT(
        sent(),
        ElementsAre(R"(user_property{"league":"silver"})",
                    R"(first{"amount":5,"source":"level","version":2,"event_index":0})",
                    R"(second{"key":"race","step":"won","arg1":"gold","version":1,"event_index":1})"));
}

TEST(Tracking, ReadsParametersByTheirTypes) {
    const Json list = Json::parse(R"([{"ParameterName": "a", "LongValue": 5, "StringValue": "no"},
                                      {"ParameterName": "b", "ValueType": 2, "StringValue": "yes"}])");
    EXPECT_EQ(Json(readParameters(list)).text(), R"({"a":5,"b":"yes"})");
    // A single object instead of a list gives no parameters, while a name that occurs twice
    // throws.
    EXPECT_THAT(readParameters(list[0]), IsEmpty());
    EXPECT_THROW(readParameters(Json::list({list[0], list[0]})), JsonError);
}

TEST(EventBuilders, WaitForEveryBlockerAndGoOutOnceInOrder) {
    Telemetry::reset();
    const auto consent = std::make_shared<GdprTrackingEventBlocker>();
    const auto service = std::make_shared<SdkTrackingEventBlocker>();
    FirebaseTrackingService analytics({consent, service});
    consent->SetGdprConsent(false);
    // The index is given when the builder is handed out, not when it is sent: early has 0 but goes
    // out last, as its Send() comes after that of late.
    FirebaseEventBuilder& early = analytics.EventBuilder("early");
    // The callback runs while the waiting events go out. The blockers are open by then, so echo is
    // sent at once, ahead of early.
    analytics.EventBuilder("late")
        .AddOnComplete([&](FirebaseEventBuilder&) { analytics.EventBuilder("echo").Send(); })
        .Send();
    for (int i = 0; i < 2; ++i) early.Send();
    analytics.SetFirebaseUserProperty("league", "gold");
    // One blocker is open now, but consent is still refused, so nothing may leave.
    service->OnSdkInitializationFinished();
    EXPECT_THAT(sent(), IsEmpty());
    for (int i = 0; i < 2; ++i) consent->SetGdprConsent(true);
    EXPECT_THAT(sent(), ElementsAre(R"(late{"event_index":1})", R"(echo{"event_index":2})",
                                    R"(early{"event_index":0})", R"(user_property{"league":"gold"})"));
}

TEST(EventBuilders, DropWhatIsInvalidAndComeBackEmpty) {
    Telemetry::reset();
    FirebaseTrackingService analytics({});
    FirebaseEventBuilder& nameless = analytics.EventBuilder();
    nameless.AddParameter("coins", 5).Send();
    FirebaseEventBuilder& keyless = analytics.EventBuilder("quest");
    // Send() hands the builder back even when the event is dropped, and the next event gets the
    // same object. A reference must not be used after its Send().
    EXPECT_EQ(&keyless, &nameless);
    // A generic event without a key is dropped. The two dropped events still used up the indices 0
    // and 1, so the next one has 2.
    keyless.SetIsGeneric(true).SetStep("won").Send();
    EXPECT_THAT(sent(), IsEmpty());
    analytics.EventBuilder("quest").SetIsGeneric(true).SetKey("k").SetStep("s").AddParameter("any", 7).Send();
    analytics.EventBuilder("plain").AddParameter("a", 1).AddParameter("a", 2).SetVersion(1).Send();
    EXPECT_THAT(sent(), ElementsAre(R"(quest{"event_index":2,"key":"k","step":"s","arg0":7})",
                                    R"(plain{"event_index":3,"a":2,"version":1})"));
}

TEST(EventBuilders, TellAttributionOfRevenue) {
    Telemetry::reset();
    AdjustTrackingService attribution({});
    AdjustEventBuilder& paid = attribution.EventBuilder("token");
    paid.AddParameter("item", "coins")
        .AddPartnerParameter("p", "q")
        .SetTransactionId("7")
        .SetRevenue(1.99, "USD");
    EXPECT_EQ(paid.ToString(),
              "EventName: token\nTransactionId: 7\nRevenue: 1.99 USD\nParameters:\nitem: coins\n"
              "Partner Parameters:\np: q");
    paid.Send();
    // Nothing of the paid event may show up here, neither its revenue nor its parameters.
    attribution.EventBuilder("bare").Send();
    EXPECT_THAT(sent(), ElementsAre(R"(token{"item":"coins","partner":{"p":"q"},"transaction_id":"7",)"
                                    R"("revenue":1.99,"currency":"USD"})",
                                    "bare{}"));
}
