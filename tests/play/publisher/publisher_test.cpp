/*
 * Plays whole runs of the game against a publisher server on this machine and checks what the
 * player sees, what the server receives and what is kept on disk. A Profile carries the saved
 * state: two runs that share one behave like two starts on the same phone, and EndOfRun::Killed
 * ends a run without an orderly close. Within a run, a Publisher is given its canned answers,
 * connect() points the game at it, and frames then pass until a popup, the game or a report
 * appears. Later checks lean on earlier steps, so neither the runs of a test nor the steps inside
 * a run can be reordered freely.
 */
#include "components/game.h"
#include "device/ad_mediation.h"
#include "device/device.h"
#include "device/telemetry.h"
#include "ecs/contexts.h"
#include "engine/base/files.h"
#include "engine/platform/phone.h"
#include "framework/config/framework_configs.h"
#include "play/player.h"
#include "play/publisher_server.h"
#include "publisher/consent.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_popup.h"

// Taps the first link of the popup's text.
static void tapLink(Player& player) {
    // Needs an open popup, because the result of the search is dereferenced at once.
    const TextBox& text = *World::find<VimbelPopup>()->Text;
    const Rect box = text.rect().screenRect();
    // Probes the text's rectangle on a grid of 10 units, starting at the far end in y and going
    // back towards box.y. linkAt gives an empty string where there is no link. If no probe hits
    // one, nothing is tapped, and the caller notices only because no page was opened.
    for (float y = box.y + box.height; y > box.y; y -= 10) {
        for (float x = box.x; x < box.x + box.width; x += 10) {
            if (!text.linkAt({x, y}).empty()) return player.tap(Vector2{x, y});
        }
    }
}

// The game's time stands still, however long the refusal takes.
static double secondsToTheGameWithoutItsHost(Player& player) {
    // The temporary Publisher is gone at the end of this statement, so the address is well formed
    // but its server no longer exists.
    publisherIds().ProductionHost = Publisher().url("");
    // Frames of zero length let the failed connection run its course in real time without adding
    // to Clock::time(). What this function returns is therefore the waiting that the game itself
    // imposes, which can be compared to a tenth of a second on a slow machine too.
    EXPECT_TRUE(frameUntil([] {
        Engine::frame(0);
        return VimbelCore::Instance() && VimbelCore::Instance()->sdkIsReady();
    }));
    EXPECT_TRUE(player.waitUntil(isInGame, 60));
    return Clock::time();
}

// The first run has a profile of its own, so its remote value can't leak into the others. The
// second and third share one, because the third reads what the second left on disk.
TEST(Publisher, AHostThatIsNotThereCostsOnlyItsPicturesTime) {
    play(Profile(), [](Player& player) {
        setRemote("vimbel_minimum_time_to_load_gamescene", "2500");  // milliseconds, by mistake
        // Taken as seconds, 2500 would hold the player for more than 41 minutes. The expected 10.1
        // shows that the wait is capped near 10 seconds, while the second run, without a remote
        // value, needs about 2.6.
        EXPECT_NEAR(secondsToTheGameWithoutItsHost(player), 10.1, 0.1);
    });
    Profile profile;
    play(profile, [](Player& player) { EXPECT_NEAR(secondsToTheGameWithoutItsHost(player), 2.6, 0.1); });
    play(profile, [](Player& player) {
        // Read before this run has played a frame of its own, so the queue still holds what the
        // previous run saved.
        const Json queue = Json::parse(Files::read(RequestQueue::File).value())["queue"];
        const auto isFailedOpening = [](const Json& request) {
            // A request keeps its record as text inside the JSON, hence the second parse. A
            // value_int1 of -1 marks an opening that failed; one that succeeded carries 1, as a
            // later test checks.
            const Json record = Json::parse(request["data"].asText());
            return record["type"].asText() == "open_request" && record["value_int1"].asInteger() == -1;
        };
        EXPECT_EQ(std::ranges::count_if(queue.items(), isFailedOpening), 1);
        EXPECT_TRUE(player.waitUntil(isInGame, 0.2)) << "without any host there is nothing to wait for";
    });
}

// The first run is killed after a second, while its server accepts requests and never answers. The
// age of the installation must still count from that run.
TEST(Publisher, AFirstStartThatWasCutShortIsStillTheFirst) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            const LocalServer silent(
                [](const LocalServer::Request&) { return LocalServer::Answer{.isSilent = true}; });
            publisherIds().ProductionHost = silent.url("");
            player.wait(1);
        },
        EndOfRun::Killed);
    play(profile, [](Player& player) {
        // Five hours on, the age exceeds 4 only if the first start was saved before the kill. Were
        // this run taken for the first, the age would be close to zero.
        Clock::source(std::make_shared<SteppedClock>(Clock::utcNow() + TimeSpan::ofHours(5)));
        ASSERT_TRUE(player.waitUntil(isInGame));
        EXPECT_TRUE(VimbelCore::Instance()->isOlderThan(4));
    });
}

// The first run accepts the terms and is killed when the second question shows. The two runs after
// it meet a server that refuses everything, so they can rely only on what the profile remembers.
TEST(Publisher, WhatWasAcceptedIsNotAskedAgainWithoutTheServer) {
    Profile profile;
    play(
        profile,
        [](Player& player) {
            const Publisher publisher(Publisher::Sample{});
            publisher.connect();
            std::string page;
            // Catches the address that the popup wants to open, so that the link can be checked
            // without leaving the game.
            Phone::opener("https://example.com", [&](const std::string& address) {
                page = address;
                return true;
            });
            // A failed ASSERT returns from this lambda alone. The runs below would still start,
            // with whatever the profile holds by then.
            ASSERT_TRUE(eventually([&] { return player.sees("Agree to Terms"); }));
            player.wait(0.5);
            tapLink(player);
            EXPECT_EQ(page, "https://example.com/terms");
            player.tap("Agree to Terms");
            ASSERT_TRUE(player.seesWithin(1, "I Agree"));
        },
        EndOfRun::Killed);
    // In the first round only the second question is left, and it is answered. In the second round
    // none is left, and any popup that held up the start would keep isInGame from coming true.
    for (const bool hasQuestionLeft : {true, false}) {
        play(profile, [&](Player& player) {
            Publisher publisher;
            publisher.refuses = true;
            publisher.connect();
            if (hasQuestionLeft) {
                ASSERT_TRUE(eventually([&] { return player.sees("I Agree"); }));
                player.tap("I Agree");
            }
            ASSERT_TRUE(eventually(isInGame));
        });
    }
}

// The answers show the order of the questions: terms, then vppa, then ccpa. The configuration
// gives the first and the last the new look and the middle one the native dialog, so each switch
// between looks is seen once.
TEST(Publisher, ChoosesTheLookOfEachQuestion) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher(Publisher::Sample{});
        publisher.connect();
        // Set before the first question shows, since the look of the terms is already checked in
        // the next step.
        setRemote("popup_ui_config", R"({"tos": true, "ccpa": true, "vppa": false})");
        ASSERT_TRUE(eventually([&] { return player.sees("TOSPopup"); }));
        player.tap("Agree to Terms");
        ASSERT_TRUE(player.seesWithin(1, "NativeDialog"));
        player.wait(0.5);
        player.tap("I Agree");
        ASSERT_TRUE(player.seesWithin(1, "Submit"));
        player.wait(0.5);
        // Ticking before submitting is the refusal here, which is why the server must receive
        // accepted as false.
        player.tap("Tick");
        player.tap("Submit");
        ASSERT_TRUE(eventually([&] { return !publisher.records("/v3/ccpa/status").empty(); }));
        // The default of true makes a missing field fail the check instead of passing for a
        // refusal.
        EXPECT_FALSE(publisher.records("/v3/ccpa/status")[0]["accepted"].asBool(true));
        EXPECT_FALSE(PopupUIConfig::UseNewPopupSystem(PopupType::ForceUpdate))
            << "what isn't named is native";
    });
}

TEST(Publisher, ALongTextScrollsAndLeavesItsButtonOnTheScreen) {
    Profile profile;
    play(profile, [](Player& player) {
        std::string terms;
        // A hundred lines are far more than the panel can show, so its height must stop at the
        // permitted share of the 1920 units of the screen.
        for (int i = 0; i < 100; ++i) terms += "One more rule.\n";
        const Task<PopupAnswer> answer =
            VimbelPopup::ask(PopupType::Tos, {.text = terms, .buttons = {"Agree"}});
        player.wait(0.5);
        const VimbelPopup& popup = *World::find<VimbelPopup>();
        EXPECT_NEAR(popup.Panel->size().y, popup.maxScreenHeightRatio * 1920, 1);
        player.drag({540, 600}, {540, 1200});
        // A position below 1 proves that the drag moved the text. The tap that follows proves that
        // the button did not scroll away with it.
        EXPECT_LT(popup.Body->verticalPosition(), 1);
        player.tap("Agree");
        EXPECT_TRUE(answer.isDone());
    });
}

// Each would fill the memory, the disk or the day if it were taken at its word.
TEST(Publisher, NoAnswerIsTooLargeToBeginWith) {
    const auto opening = [](const std::string& members) { return "{" + members + "}"; };
    const auto repeated = [](const std::string& text, int times) {
        std::string all;
        for (int i = 0; i < times; ++i) all += text;
        return all;
    };
    // Ends inside the open string of "content", so that each case can add its own text and then
    // close the string and both objects with "\"}}". The terms themselves are 20,000 times five
    // characters, 100,000 in all.
    const std::string terms =
        R"("compliance": {"tos": {"required": true, "consent_text_action_button": "Agree",)"
        R"("terms_of_service_url": "u", "terms_of_service_text": ")" +
        repeated("word ", 20'000) + R"(", "content": ")";
    // The cases are a huge value, two long lists, a single letter followed by 600,000 bytes of
    // two-byte sequences, and a text of placeholders. In the last, 50,000 placeholders each
    // replaced by 100,000 characters would come to five billion.
    for (const std::string& members : {
             R"("user_id": ")" + repeated("7", 900'000) + "\"",
             R"("mirror_data": [)" + repeated("{},", 300'000) + "]",
             R"("pages": [)" + repeated("1,", 3'000'000) + "]",
             terms + "a" + repeated("\xCC\x81", 300'000) + "\"}}",
             terms + repeated("{{terms}}", 50'000) + "\"}}",
         }) {
        play(Profile(), [&](Player& player) {
            const Publisher publisher({{"/v3/open", opening(members)}});
            publisher.connect();
            // Only the last two cases carry terms, so only they stop at a popup that must be
            // answered. The others have to reach the game by themselves.
            if (members.starts_with(terms)) {
                ASSERT_TRUE(eventually([&] { return player.sees("Agree"); }));
                player.tap("Agree");
            }
            ASSERT_TRUE(eventually(isInGame));
            BaseData record;
            VimbelCore::Instance()->fill(record);
            // Reports repeat parts of the opening answer, such as the user id. The limit makes
            // sure that 900,000 digits don't travel with each record.
            EXPECT_LT(write(record).text().size(), 10'000u) << members.substr(0, 20);
        });
    }
}

TEST(Publisher, ALongAbsenceBeginsANewSession) {
    Profile profile;
    play(profile, [](Player& player) {
        const auto clock = std::make_shared<SteppedClock>(Clock::utcNow());
        // Nearly six days, so that a time measured from the start of the machine can't be mistaken
        // for one measured from the start of the game.
        clock->seconds = 500'000;  // the machine has been on for days
        Clock::source(clock);
        const Publisher publisher;
        publisher.connect();
        ASSERT_TRUE(eventually(isInGame));
        // Goes through a full absence in the order a phone does, losing focus first and regaining
        // it last, and then takes the record that a report would carry at that moment.
        const auto recordAfter = [&](double absence) {
            World::focus(false);
            player.minimise(absence);
            World::focus(true);
            BaseData record;
            VimbelCore::Instance()->fill(record);
            return record;
        };
        // The declarators are evaluated from left to right, so the absence of 299 seconds comes
        // first. The pair encloses a limit of 300 seconds: the shorter absence continues the real
        // session, the longer begins a new one.
        const BaseData soon = recordAfter(299), late = recordAfter(301);
        // After the short absence session_id has moved on while real_session_id still names the
        // older session, and the order goes on counting. After the long one both ids agree and the
        // order starts again at 0.
        EXPECT_LT(soon.real_session_id, soon.session_id);
        EXPECT_GT(soon.order, 0);
        EXPECT_EQ(late.real_session_id, late.session_id);
        EXPECT_EQ(late.order, 0);
        // The two absences add up to 600 seconds, with 20 to spare for the play between them. The
        // 500,000 of the machine must not appear here.
        EXPECT_NEAR(late.real_time_since_start_up, 600, 20);
        const auto sessions = [&] { return publisher.records("/v3/session"); };
        ASSERT_TRUE(eventually([&] { return sessions().size() == 2; }));
        for (const Json& session : sessions())
            EXPECT_LT(session["order"].asInteger(), soon.order) << "both began before";
    });
}

TEST(Publisher, WhatArrivedBeforeAKillInTheBackgroundIsNotSentAgain) {
    Profile profile;
    play(
        profile,
        [](Player&) {
            const Publisher publisher;
            publisher.connect();
            // Everything must have arrived before the pause, otherwise the next run would rightly
            // have something left to send.
            ASSERT_TRUE(eventually(isInGame) && allReportsArrive());
            Engine::pause(true);
            World::focus(false);
            // Requests that have been taken are noted line by line in a second file, beside the
            // saved queue. Once there are as many lines as queued requests, the disk knows that
            // each has arrived, and the kill can come.
            EXPECT_TRUE(eventually([] {
                const std::string taken = Files::read(RequestQueue::TakenFile).value_or("");
                const Json saved = Json::parse(Files::read(RequestQueue::File).value());
                return std::ranges::count(taken, '\n') == std::ptrdiff_t(saved["queue"].size());
            }));
            EXPECT_EQ(publisher.records("/v3/session").size(), 1u);
        },
        EndOfRun::Killed);
    play(profile, [](Player&) {
        const Publisher publisher;
        publisher.connect();
        ASSERT_TRUE(eventually(isInGame) && allReportsArrive());
        // This publisher is new and has recorded nothing from the first run, so a repeated session
        // report would show up here.
        EXPECT_TRUE(publisher.records("/v3/session").empty());
    });
}

TEST(Publisher, AsksForConsentsAndSetsValuesBeforeTheGameBegins) {
    const Json terms = Json::object({{"required", true},
                                     {"content", "Please agree to the {{terms}}."},
                                     {"terms_of_service_text", "Terms"},
                                     {"terms_of_service_url", "https://example.com/terms"},
                                     {"consent_text_action_button", "Agree"}});
    // Copies the terms and changes only the button, so that the two questions can be told apart on
    // the screen by "Agree" and "Share".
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
        // Hits the second question the moment it appears, as the rest of a double tap on the first
        // would. The popup has to ignore it, so after half a second the question is still there,
        // and only the later tap counts as consent.
        player.tapBlindly("Share");
        player.wait(0.5);
        ASSERT_TRUE(player.sees("Share")) << "that was the second half of a double tap";
        EXPECT_FALSE(isInGame());
        player.tap("Share");
        ASSERT_TRUE(eventually(isInGame));
        player.wait(1);
        // The 77 from the server must have reached the game's configuration under its own name for
        // the setting.
        EXPECT_EQ(Configs::App->AdFreeSeconds, 77);
        ASSERT_TRUE(allReportsArrive());
        EXPECT_EQ(publisher.records("/v3/vppa/accept").size(), 1u);
        EXPECT_EQ(publisher.records("/v3/tos/accept").size(), 1u);
        ASSERT_EQ(publisher.events("open_request").size(), 1u);
        EXPECT_EQ(publisher.events("open_request")[0]["value_int1"].asInteger(), 1);
        // The id comes from the opening answer, so reports sent after it must already carry it.
        EXPECT_EQ(publisher.records("/v3/tos/accept")[0]["user_id"].asText(), "player 7");
    });
}

// Goes through the whole log and keeps the latest match; an empty name matches every report to the
// vendor. The result is null if there is none, and otherwise points at the logged report, so it
// should be read at once.
static const Report* lastReport(Vendor vendor, std::string_view name = {}) {
    const Report* last = nullptr;
    for (const Report& report : Telemetry::log()) {
        if (report.to == vendor && (name.empty() || report.name == name)) last = &report;
    }
    return last;
}

// As analytics were last told.
static std::string consentOfAnalytics() {
    const Report* consent = lastReport(Vendor::Analytics, "consent");
    // An empty string means that analytics were never told anything, which differs from "denied".
    return consent ? consent->parameters[0].second.asText() : "";
}

// As attribution was last told.
static std::string mayPartnersTailor() {
    const Report* sharing = lastReport(Vendor::Attribution, "third_party_sharing");
    // Turns the parameters into an object to look the value up by name, so their order doesn't
    // matter.
    return sharing ? Json(Json::Members(sharing->parameters))["ad_personalization"].asText() : "";
}

// The terms hold up the start, while the other two questions wait until the game is running. The
// second run checks that a refused sale outweighs a later consent to analytics.
TEST(Publisher, AsksWhetherAdvertisementsMayBeTailored) {
    Profile profile;
    play(profile, [](Player& player) {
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
        player.wait(0.5);
        player.tap("Tailor");
        const auto choice = [&](const char* path) { return publisher.records(path); };
        ASSERT_TRUE(allReportsArrive());
        ASSERT_EQ(choice("/v3/gdpr/status").size(), 1u);
        EXPECT_TRUE(choice("/v3/gdpr/status")[0]["accepted"].asBool());
        ASSERT_EQ(choice("/v3/ccpa/status").size(), 1u);
        EXPECT_FALSE(choice("/v3/ccpa/status")[0]["accepted"].asBool(true));
        // The refusal to sell is passed on inverted: accepted is false, so do_not_sell is "true".
        EXPECT_EQ(AdMediation::setting("do_not_sell"), "true");
        EXPECT_EQ(AdMediation::setting("has_user_consent"), "true");
    });
    play(profile, [](Player& player) {
        const Publisher publisher;
        publisher.connect();
        // Delays the start of analytics by 5 seconds, beyond the start of the game. The wait of 6
        // outlasts it, so the consent read afterwards was told to a late starter.
        Device::script("analytics.start", "Available", 5);
        ASSERT_TRUE(eventually(isInGame));
        EXPECT_EQ(AdMediation::setting("do_not_sell"), "true") << "the player isn't asked again";
        player.wait(6);
        EXPECT_EQ(consentOfAnalytics(), "denied") << "also when they come late";
        // Queues one answer for each of eight partners before the dialog opens that will ask for
        // them.
        for (int partner = 0; partner < 8; ++partner) Device::script("consent.detail", "allow");
        VimbelUsercentricsManager::Instance().ShowSecondLayer();
        player.wait(1);
        ASSERT_EQ(VimbelUsercentricsManager::Instance().AnalyticsConsent, true);
        EXPECT_EQ(consentOfAnalytics(), "denied") << "analytics may know him, but sell nothing";
        EXPECT_EQ(mayPartnersTailor(), "0");
        // Withdrawing the refusal to sell is enough to turn the partners' value from "0" to "1",
        // because the consent given just above still stands.
        VimbelComplianceManager::Instance().SendCcpaStatus(true);
        EXPECT_EQ(mayPartnersTailor(), "1");
    });
}

TEST(Publisher, ARefusalInEuropeEndsAnalyticsAndCrashReports) {
    Profile profile;
    // The first round refuses and the second is scripted to stay silent, so the same result in the
    // second must come from the saved refusal.
    for (const char* answer : {"deny all", "silence"}) {  // the next run remembers, and doesn't ask
        play(profile, [&](Player& player) {
            const Publisher publisher({{"/v3/open", R"({"user_country": "DE"})"}});
            publisher.connect();
            Device::script("consent.ask", answer);
            ASSERT_TRUE(eventually(isInGame));
            player.wait(2);
            EXPECT_FALSE(Telemetry::collects(Vendor::Analytics));
            EXPECT_FALSE(Telemetry::collects(Vendor::CrashReports));
            const Report* consent = lastReport(Vendor::Analytics);
            ASSERT_TRUE(consent);
            // Looks at the last report of any name, so nothing may have been sent to analytics
            // after the refusal.
            EXPECT_EQ(consent->name + " " + consent->parameters[0].second.asText(), "consent denied");
            EXPECT_EQ(mayPartnersTailor(), "0");
            // The string_view makes this compare text; two plain pointers would compare addresses.
            // In the second run crash reports must not have been told anything at all.
            if (answer == std::string_view("silence")) EXPECT_FALSE(lastReport(Vendor::CrashReports));
        });
    }
}

TEST(Publisher, ARefusalInTheSettingsHoldsOutsideEuropeToo) {
    Profile profile;
    for (const bool isFirstRun : {true, false}) {
        play(profile, [&](Player& player) {
            ASSERT_TRUE(player.seesWithin(10, "Level 1"));
            if (isFirstRun) {
                // Without a question, collecting is on at first, which shows that the refusal
                // below is what ends it. The second run must begin with it off.
                EXPECT_TRUE(Telemetry::collects(Vendor::Analytics));
                VimbelUsercentricsManager::Instance().ShowSecondLayer();  // "deny" is the usual answer
                player.wait(1);
            }
            EXPECT_FALSE(Telemetry::collects(Vendor::Analytics));
            EXPECT_FALSE(Telemetry::collects(Vendor::CrashReports));
        });
    }
}

TEST(Publisher, WhoWillNotBeFollowedIsLeftInPeaceAndThenTakenAtHisWord) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.waitUntil(isInGame));
        setRemote("usercentrics_forced", "true");
        VimbelUsercentricsManager& consents = VimbelUsercentricsManager::Instance();
        consents.ask("denied");
        player.wait(1);
        // The first "denied" leaves the consent undecided, not false.
        EXPECT_EQ(consents.AnalyticsConsent, std::nullopt);
        // Twenty-five hours, a little over a day, so that the second request is no longer too soon
        // after the first. This time the denial is recorded as false.
        player.minimise(25 * 3600);
        consents.ask("denied");
        player.wait(1);
        EXPECT_EQ(consents.AnalyticsConsent, false);
    });
}

TEST(Publisher, WhoAskedForHisDeletionMustTakeItBack) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher({
            {"/v3/open",
             R"({"compliance": {"blocked": {"is_blocked": true, "content": "You asked to be forgotten.",
                "warning_text": "All will be lost.", "button_text": "Stay"}}})"},
            {"/v4/user", R"({"user_id": "player 8"})"},
        });
        publisher.connect();
        ASSERT_TRUE(eventually([&] { return player.sees("Stay"); }));
        // Five seconds without an answer must not let the player through; only the button does.
        player.wait(5);
        EXPECT_FALSE(isInGame());
        player.tap("Stay");
        ASSERT_TRUE(eventually(isInGame));
        // The id comes from the answer at "/v4/user", so taking the deletion back also gives the
        // player a new account.
        EXPECT_EQ(VimbelCore::Instance()->userId, "player 8");
    });
}

TEST(Publisher, WaitsForTheNetworkWhereItIsNeeded) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher(
            {{"/v3/open", R"({"internal_config": {"reachability_check_enabled": true}})"}});
        publisher.connect();
        Phone::network(PhoneNetwork::None);
        ASSERT_TRUE(eventually([&] { return player.sees("Try Again"); }));
        // Trying again without a network must bring the dialog back. Once the network returns, the
        // game begins without another tap.
        player.tap("Try Again");
        ASSERT_TRUE(player.seesWithin(1, "Try Again"));
        EXPECT_FALSE(isInGame());
        Phone::network(PhoneNetwork::Local);
        ASSERT_TRUE(eventually(isInGame));
        ASSERT_TRUE(eventually([&] { return publisher.events("previous_offline_session").size() == 1; }));

        Phone::network(PhoneNetwork::None);
        Vimbel::Event("news");
        ASSERT_TRUE(player.seesWithin(1, "Try Again"));
        // During play the dialog must also stop the game's clock, so that the player loses no time
        // to it, and the clock must run on when the network is back.
        const double stoppedAt = Clock::time();
        player.wait(1);
        EXPECT_EQ(Clock::time(), stoppedAt);
        Phone::network(PhoneNetwork::Local);
        player.wait(1);
        EXPECT_GT(Clock::time(), stoppedAt);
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
        // Failing the level through the game's own state, not through the reporting call, tests
        // the link between the two.
        game().isLevelFailed(true);
        ASSERT_TRUE(eventually([&] { return publisher.events("level_failed").size() == 1; }));
        EXPECT_EQ(publisher.events("level_failed")[0]["value_string4"].asText(), "fail");
    });
}

TEST(Publisher, ValuesStayWhileTheServerHasNothingNew) {
    const Json values = Json::parse(R"({"data": {"keys": ["ad_free_days"], "values": ["30"]}})");
    const Json answer = Json::object({{"hash", "h1"}, {"remote_config_json", values.text()}});
    Profile profile;
    // The first answer brings a value and a hash, the second is empty. In the second run 30 must
    // come from the profile, since the fallback would be 7, and the opening must send "h1" back.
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
        // Losing focus is what sends the report, because the player may not return from the store.
        World::focus(false);  // to the store
        EXPECT_TRUE(eventually([&] { return publisher.events("force_update_seen").size() == 1; }));
    });
    play(profile, [](Player& player) {
        const LocalServer silent(
            [](const LocalServer::Request&) { return LocalServer::Answer{.isSilent = true}; });
        publisherIds().ProductionHost = silent.url("");
        // This server never answers, so the demand for an update can only come from what the first
        // run saved.
        EXPECT_TRUE(player.seesWithin(21, "Update")) << "when patience ends, the last answer counts";
    });
    play(profile, [](Player&) {
        const std::string present(Phone::version());
        // Asks for exactly the present version, which must be enough, and also replaces the saved
        // demand for 99.0.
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
    const auto fives = [&] {
        return std::ranges::count_if(publisher.events("level_started"),
                                     [](const Json& event) { return event["level_id"].asText() == "five"; });
    };
    // Attempts that were refused may already be counted by the server, so this is the baseline. If
    // it is 1, the next run has to raise it to 2.
    const auto refused = fives();
    play(profile, [&](Player& player) {
        publisher.connect();
        player.wait(4);  // until it may try again
        ASSERT_TRUE(allReportsArrive());
    });
    EXPECT_GT(fives(), refused);
}
