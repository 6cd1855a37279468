/*
 * Runs the game from its start against a scripted server and checks what the player sees, what the
 * server is told and which settings come of it. A test maps request paths to canned answers, calls
 * connect() inside the run and then waits for texts on the screen or for isInGame(). What the game
 * sent is read back through records() by path and events() by name. The Profile is the state that
 * outlives a run: a second play() with the same one shows what the game has remembered. Answers
 * must be in place before connect(), since the start of the game depends on them.
 */
#include "components/game.h"
#include "device/ad_mediation.h"
#include "device/device.h"
#include "device/telemetry.h"
#include "ecs/contexts.h"
#include "engine/phone.h"
#include "framework/configs.h"
#include "framework/framework_configs.h"
#include "play/player.h"
#include "play/publisher_server.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"

// The start counts as finished once this object exists. Questions that hold up the game are
// checked by its absence.
static bool isInGame() { return World::findObject("Application"); }

TEST(Publisher, AsksForConsentsAndSetsValuesBeforeTheGameBegins) {
    const Json terms = Json::object({{"required", true},
                                     {"content", "Please agree to the {{terms}}."},
                                     {"terms_of_service_text", "Terms"},
                                     {"terms_of_service_url", "https://example.com/terms"},
                                     {"consent_text_action_button", "Agree"}});
    // The same question under another button text, so that the test can tell which of the two is
    // on the screen.
    Json videos = terms;
    videos.set("consent_text_action_button", "Share");
    // Keys and values are parallel lists, so the first value, 77, belongs to the first key. The
    // whole object travels as text inside the answer, not as nested JSON.
    const Json values =
        Json::parse(R"({"tag": "b", "data": {"keys": ["oskeln_ads_interstitial_display_interval"],
                                                             "values": ["77"]}})");
    // Two questions are required and the third entry is null, so the game must begin right after
    // the second button.
    const Json answer =
        Json::object({{"user_id", "player 7"},
                      {"remote_config_json", values.text()},
                      {"compliance", Json::object({{"tos", terms}, {"vppa", videos}, {"ccpa", Json()}})}});
    Profile profile;
    play(profile, [&](Player& player) {
        Publisher publisher({{"/v3/open", answer.text()}});
        publisher.connect();
        ASSERT_TRUE(eventually([&] { return player.sees("Agree"); }));
        EXPECT_FALSE(isInGame());
        player.tap("Agree");
        // The questions come one after the other, and the first answer alone must not let the
        // player in.
        ASSERT_TRUE(eventually([&] { return player.sees("Share"); }));
        EXPECT_FALSE(isInGame());
        player.tap("Share");
        ASSERT_TRUE(eventually(isInGame));
        player.wait(1);
        // The 77 sent under the interstitial key has to end up in this field of the game's own
        // settings.
        EXPECT_EQ(Configs::App->AdFreeSeconds, 77);
        ASSERT_TRUE(eventually([&] { return publisher.records("/v3/vppa/accept").size() == 1; }));
        EXPECT_EQ(publisher.records("/v3/tos/accept").size(), 1u);
        ASSERT_EQ(publisher.events("open_request").size(), 1u);
        EXPECT_EQ(publisher.events("open_request")[0]["value_int1"].asInteger(), 1);
        // The acceptance must carry the user id that the server gave in its answer to the opening
        // request.
        EXPECT_EQ(publisher.records("/v3/tos/accept")[0]["user_id"].asText(), "player 7");
    });
}

TEST(Publisher, AsksWhetherAdvertisementsMayBeTailored) {
    Profile profile;
    play(profile, [](Player& player) {
        // Just the terms hold up the start. The other two questions appear over the running game,
        // first the one about selling and then the one about tailoring.
        const Publisher publisher({{"/v3/open", R"({"compliance": {
            "tos": {"required": true, "content": "Terms", "consent_text_action_button": "Agree"},
            "ccpa": {"required": true, "content": "Sell?", "agree_text_action_button": "Sell", "decline_text_action_button": "Keep"},
            "gdpr_ad_consent": {"required": true, "content": "Tailor?", "agree_text_action_button": "Tailor", "decline_text_action_button": "Plain"}
        }})"}});
        publisher.connect();
        ASSERT_TRUE(eventually([&] { return player.sees("Agree"); }));
        player.tap("Agree");
        ASSERT_TRUE(eventually(isInGame)) << "these questions hold up nobody";
        player.wait(2);
        ASSERT_TRUE(player.sees("Keep"));
        player.tap("Keep");
        ASSERT_TRUE(player.seesWithin(2, "Tailor"));
        player.tap("Tailor");
        const auto choice = [&](const char* path) { return publisher.records(path); };
        ASSERT_TRUE(eventually([&] { return choice("/v3/gdpr/status").size() == 1; }));
        EXPECT_TRUE(choice("/v3/gdpr/status")[0]["accepted"].asBool());
        ASSERT_EQ(choice("/v3/ccpa/status").size(), 1u);
        // The fallback is true, so a report without the field fails here as well as a wrong one.
        EXPECT_FALSE(choice("/v3/ccpa/status")[0]["accepted"].asBool(true));
        // The two settings point in opposite directions: declining the sale turns do_not_sell on,
        // while agreeing to tailoring turns has_user_consent on.
        EXPECT_EQ(AdMediation::setting("do_not_sell"), "true");
        EXPECT_EQ(AdMediation::setting("has_user_consent"), "true");
    });
    play(profile, [](Player&) {
        // This server has no scripted answers, so the setting can come from nowhere but the
        // profile of the first run.
        const Publisher publisher;
        publisher.connect();
        ASSERT_TRUE(eventually(isInGame));
        EXPECT_EQ(AdMediation::setting("do_not_sell"), "true") << "he isn't asked again";
    });
}

TEST(Publisher, ARefusalInEuropeEndsAnalyticsAndCrashReports) {
    // Declared outside the loop so that the refusal of the first run is still there in the second,
    // where the scripted person says nothing.
    Profile profile;
    for (const char* answer : {"deny all", "silence"}) {  // the next run remembers, and doesn't ask
        play(profile, [&](Player& player) {
            const Publisher publisher({{"/v3/open", R"({"user_country": "DE"})"}});
            publisher.connect();
            // Sets how the device's consent form will be answered. It has to be set before the
            // game gets as far as asking.
            Device::script("consent.ask", answer);
            ASSERT_TRUE(eventually(isInGame));
            player.wait(2);
            EXPECT_FALSE(Telemetry::collects(Vendor::Analytics));
            EXPECT_FALSE(Telemetry::collects(Vendor::CrashReports));
        });
    }
}

TEST(Publisher, WhoAskedForHisDeletionMustTakeItBack) {
    Profile profile;
    play(profile, [](Player& player) {
        // The answer to the opening request holds no user id. The one checked at the end can
        // therefore come from the second path alone.
        const Publisher publisher({
            {"/v3/open",
             R"({"compliance": {"blocked": {"is_blocked": true, "content": "You asked to be forgotten.",
                "warning_text": "All will be lost.", "button_text": "Stay"}}})"},
            {"/v4/user", R"({"user_id": "player 8"})"},
        });
        publisher.connect();
        ASSERT_TRUE(eventually([&] { return player.sees("Stay"); }));
        // Five seconds without an answer must not let the player slip past the question.
        player.wait(5);
        EXPECT_FALSE(isInGame());
        player.tap("Stay");
        ASSERT_TRUE(eventually(isInGame));
        EXPECT_EQ(VimbelCore::Instance()->userId, "player 8");
    });
}

TEST(Publisher, WaitsForTheNetworkWhereItIsNeeded) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher(
            {{"/v3/open", R"({"internal_config": {"reachability_check_enabled": true}})"}});
        publisher.connect();
        // The network goes away after connect() but before the game has begun, so the check at the
        // start finds none.
        Phone::network(PhoneNetwork::None);
        ASSERT_TRUE(eventually([&] { return player.sees("Try Again"); }));
        player.tap("Try Again");
        // Trying again without a network must bring the same question back instead of letting the
        // player in.
        ASSERT_TRUE(player.seesWithin(1, "Try Again"));
        EXPECT_FALSE(isInGame());
        Phone::network(PhoneNetwork::Local);
        player.tap("Try Again");
        ASSERT_TRUE(eventually(isInGame));
        // Once the network is back, the server also hears, exactly once, that there was a time
        // without it.
        ASSERT_TRUE(eventually([&] { return publisher.events("previous_offline_session").size() == 1; }));
    });
}

TEST(Publisher, LearnsHowLevelsEnd) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher;
        publisher.connect();
        ASSERT_TRUE(eventually([&] { return publisher.events("level_started").size() == 1; }));
        EXPECT_EQ(publisher.events("level_started")[0]["level_id"].asText(), "1");
        player.wait(1);
        // Sets the flag directly instead of losing the level by play, since the test is about the
        // report and not about how one loses.
        Contexts::sharedInstance().game.isLevelFailed(true);
        ASSERT_TRUE(eventually([&] { return publisher.events("level_failed").size() == 1; }));
        EXPECT_EQ(publisher.events("level_failed")[0]["value_string4"].asText(), "fail");
    });
}

TEST(Publisher, ValuesStayWhileTheServerHasNothingNew) {
    const Json values = Json::parse(R"({"data": {"keys": ["ad_free_days"], "values": ["30"]}})");
    const Json answer = Json::object({{"hash", "h1"}, {"remote_config_json", values.text()}});
    Profile profile;
    // The first run gets the values together with their hash, the second an empty body, which
    // stands for nothing new.
    for (const std::string& body : {answer.text(), std::string()}) {
        play(profile, [&](Player&) {
            const Publisher publisher({{"/v3/open", body}});
            publisher.connect();
            ASSERT_TRUE(eventually(isInGame));
            // The fallback of 7 differs from the 30 that was sent, so a lost value shows up in
            // either run.
            EXPECT_EQ(RemoteConfig::GetInstance().GetInt("ad_free_days", 7), 30);
            // The second request must carry h1, the hash that came with the values of the first
            // run. That is how the server can know what the game already has.
            EXPECT_EQ(publisher.records("/v3/open")[0]["hash"].asText(), body.empty() ? "h1" : "");
        });
    }
}

TEST(Publisher, AnOldVersionMustBeUpdated) {
    Profile profile;
    play(profile, [](Player& player) {
        Publisher publisher({{"/v3/open", R"({"internal_config": {"min_app_version": "99.0"}})"}});
        publisher.connect();
        ASSERT_TRUE(eventually([&] { return player.sees("Update"); }));
        player.wait(5);
        EXPECT_FALSE(isInGame());
    });
    // A minimum equal to the present version lets the player in, so the bound is inclusive.
    play(profile, [](Player&) {
        const std::string present(Phone::version());
        // The version is spliced in between the quotes of the raw text: a version of 1.2 gives
        // {"min_app_version": "1.2"} inside internal_config.
        Publisher publisher(
            {{"/v3/open", R"({"internal_config": {"min_app_version": ")" + present + "\"}}"}});
        publisher.connect();
        ASSERT_TRUE(eventually(isInGame));
    });
}

// The server stands outside the runs here, as it does in life.
TEST(Publisher, ReportsOfARunWithoutAnswersArriveInTheNext) {
    Profile profile;
    Publisher publisher;
    publisher.refuses = true;
    play(profile, [&](Player&) {
        publisher.connect();
        ASSERT_TRUE(eventually(isInGame));
        // Reported while the server refuses, so it has to be kept for the next run. The name
        // "five" sets it apart from levels the game starts by itself.
        Vimbel::LevelStarted(5, "five");
    });
    publisher.refuses = false;
    // Counted between the runs, because the server notes events even while it refuses them. Only a
    // higher count afterwards proves a new delivery.
    const std::size_t refused = publisher.events("level_started").size();
    play(profile, [&](Player& player) {
        publisher.connect();
        player.wait(4);  // until it may try again
        // An empty queue means that nothing is left to be sent, so the last event can be judged
        // after the run.
        ASSERT_TRUE(eventually([] { return VimbelCore::Instance()->queue().size() == 0; }));
    });
    ASSERT_GT(publisher.events("level_started").size(), refused);
    EXPECT_EQ(publisher.events("level_started").back()["level_id"].asText(), "five");
}
