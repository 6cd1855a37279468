#include "engine/phone.h"
#include "framework/configs.h"
#include "framework/framework_configs.h"
#include "play/player.h"
#include "play/publisher_server.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"

static bool isInGame() { return World::findObject("Application"); }

TEST(Publisher, AsksForConsentsAndSetsValuesBeforeTheGameBegins) {
    const Json terms = Json::object({{"required", true},
                                     {"content", "Please agree to the {{terms}}."},
                                     {"terms_of_service_text", "Terms"},
                                     {"terms_of_service_url", "https://example.com/terms"},
                                     {"consent_text_action_button", "Agree"}});
    Json videos = terms;
    videos.set("consent_text_action_button", "Share");
    const Json values =
        Json::parse(R"({"tag": "b", "data": {"keys": ["oskeln_ads_interstitial_display_interval"],
                                                             "values": ["77"]}})");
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
        ASSERT_TRUE(eventually([&] { return player.sees("Share"); }));
        EXPECT_FALSE(isInGame());
        player.tap("Share");
        ASSERT_TRUE(eventually(isInGame));
        player.wait(1);
        EXPECT_EQ(Configs::App->AdFreeSeconds, 77);
        ASSERT_TRUE(eventually([&] { return publisher.records("/v3/vppa/accept").size() == 1; }));
        EXPECT_EQ(publisher.records("/v3/tos/accept").size(), 1u);
        ASSERT_EQ(publisher.events("open_request").size(), 1u);
        EXPECT_EQ(publisher.events("open_request")[0]["value_int1"].asInteger(), 1);
        EXPECT_EQ(publisher.records("/v3/tos/accept")[0]["user_id"].asText(), "player 7");
    });
}

TEST(Publisher, ValuesStayWhileTheServerHasNothingNew) {
    const Json values = Json::parse(R"({"data": {"keys": ["ad_free_days"], "values": ["30"]}})");
    const Json answer = Json::object({{"hash", "h1"}, {"remote_config_json", values.text()}});
    Profile profile;
    for (const std::string& body : {answer.text(), std::string()}) {
        play(profile, [&](Player&) {
            const Publisher publisher({{"/v3/open", body}});
            publisher.connect();
            ASSERT_TRUE(eventually(isInGame));
            EXPECT_EQ(RemoteConfig::GetInstance().GetInt("ad_free_days", 7), 30);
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
    play(profile, [](Player&) {
        const std::string present(Phone::version());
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
        Vimbel::LevelStarted(5, "five");
    });
    publisher.refuses = false;
    const std::size_t refused = publisher.events("level_started").size();
    play(profile, [&](Player& player) {
        publisher.connect();
        player.wait(4);  // until it may try again
        ASSERT_TRUE(eventually([] { return VimbelCore::Instance()->queue().size() == 0; }));
    });
    ASSERT_EQ(publisher.events("level_started").size(), refused + 1);
    EXPECT_EQ(publisher.events("level_started").back()["level_id"].asText(), "five");
}
