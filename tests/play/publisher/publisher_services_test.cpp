/*
 * Plays the game against local servers with prepared answers and checks payments, offers, crash
 * reports, milestones, cloud storage, social rewards and settings. A test usually builds a
 * Publisher from paths and answers, lets startGameWith() connect it, acts as the player or calls
 * the service, then reads the requests that the server recorded. Servers are made inside the
 * session, so each run has its own with empty records, while a Profile shared by several runs
 * carries over what the game saved. Answers come in their own time, hence eventually() around
 * whatever depends on them.
 */
#include <numeric>
#include <thread>

#include "device/device.h"
#include "device/notification_center.h"
#include "device/telemetry.h"
#include "device/web_view.h"
#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "engine/base/random.h"
#include "engine/graphics/pixels.h"
#include "engine/platform/phone.h"
#include "framework/config/remote_config.h"
#include "play/console.h"
#include "play/player.h"
#include "play/publisher_server.h"
#include "publisher/cloud_storage.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/offer_popup.h"
#include "publisher/settings_view.h"
#include "publisher/social_rewards.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/web_payments.h"

// Connects first, so that the game meets this publisher on its way in. A failed ASSERT leaves only
// this helper; the session goes on.
static void startGameWith(const Publisher& publisher) {
    publisher.connect();
    ASSERT_TRUE(eventually(isInGame));
}

// No frame runs between the two, so the game sees the focus go and come back at once.
static void leaveAndReturn() {
    World::focus(false);
    World::focus(true);
}

TEST(WebPayments, APaidProductIsGivenAndConfirmedOnce) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher({
            {"/v3/direct_store/start_checkout", R"({"escrow_code": "abc", "expiry": 5})"},
            {"/v3/direct_store/list_products", R"([{"product_id": "gems", "price": 1.5}])"},
            {"/v3/direct_store/list_ds_payments",
             R"([{"transaction_id": "t1", "purchased_product": {"product_id": "gems", "price": 1.5}}])"},
        });
        startGameWith(publisher);
        // With the web view off, the checkout address goes to the opener below, where the test can
        // read it.
        setRemote("ds_webview_enabled", "false");
        publisherIds().CheckoutHost = "https://pay.example.com";
        std::string page;
        Phone::opener("https://pay.example.com", [&](const std::string& address) {
            page = address;
            return true;
        });
        std::vector<std::string> given;
        VimbelPayments& payments = VimbelPayments::Instance();
        // Confirms twice on purpose: the server must still hear of it only once.
        payments.Initialize({.OnPaymentPending = [&](const VimbelPayment& payment) {
            given.push_back(payment.purchased_product.product_id);
            payments.ConfirmPurchase(payment);
            payments.ConfirmPurchase(payment);
        }});
        payments.PurchaseWeb("gems");
        ASSERT_TRUE(eventually([&] { return !page.empty(); }));
        // Both values come from the answer to start_checkout: escrow_code "abc" and expiry 5.
        EXPECT_NE(page.find("/checkout-v3?code=abc&expiry=5&"), page.npos);
        // As a player comes back from the browser after paying.
        leaveAndReturn();
        const auto processed = [&] {
            return publisher.records("/v3/direct_store/mark_ds_payment_processed");
        };
        ASSERT_TRUE(eventually([&] { return !processed().empty(); }));
        // Gives a second gift or confirmation the time to turn up; counting at once would miss it.
        player.wait(3);
        EXPECT_THAT(given, testing::ElementsAre("gems"));
        // ASSERT, as the next line reads the first record.
        ASSERT_EQ(processed().size(), 1u);
        EXPECT_EQ(processed()[0]["transaction_id"].asText(), "t1");
    });
}

// A web page in place of the shop's answer, as a hotel's network sends it, must not pass for a
// confirmation. The payment then stays open on the server, yet the player may not get it twice,
// not even after a restart with the same profile.
TEST(WebPayments, AnAnswerThatIsNotTheShopsConfirmsNothing) {
    Profile profile;
    for (const bool isFirstRun : {true, false}) {
        play(profile, [&](Player&) {
            const Publisher publisher({
                {"/v3/direct_store/list_ds_payments", R"([{"transaction_id": "t1"}])"},
                {"/v3/direct_store/mark_ds_payment_processed", "<h1>Welcome to our hotel's network</h1>"},
            });
            startGameWith(publisher);
            int given = 0, errors = 0;
            VimbelPayments& payments = VimbelPayments::Instance();
            payments.Initialize({.OnPaymentPending =
                                     [&](const VimbelPayment& payment) {
                                         ++given;
                                         payments.ConfirmPurchase(payment);
                                     },
                                 .OnError = [&](const VimbelPaymentsError&) { ++errors; }});
            // One error for each check: the first after Initialize, the second after the return.
            // Waiting for isChecking() to end makes sure that the check is over before anything is
            // counted.
            ASSERT_TRUE(eventually([&] { return errors == 1 && !payments.isChecking(); }));
            leaveAndReturn();
            ASSERT_TRUE(eventually([&] { return errors == 2 && !payments.isChecking(); }));
            // The bool counts as a number: one payment given in the first run and none in the
            // second, though its confirmation never went through.
            EXPECT_EQ(given, isFirstRun);
        });
    }
}

// An answer to the opening request that holds a user id and nothing else.
static constexpr const char* NoGates = R"({"user_id": "player 7"})";

// After the page is closed the pauses between two questions double from 1 to 32 seconds, and after
// a while the questions end. A completed checkout brings the payment with a single further
// question.
TEST(WebPayments, TheServerIsAskedEverMoreSeldomUntilItKnowsOfThePayment) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher(Publisher::Sample{}, {{"/v3/open", NoGates}});
        startGameWith(publisher);
        int given = 0;
        VimbelPayments& payments = VimbelPayments::Instance();
        payments.Initialize({.OnPaymentPending = [&](const VimbelPayment&) { ++given; }});
        const auto openShop = [&] {
            payments.PurchaseWeb("debug");
            // Without a page the text is empty, so the search simply fails until the page is
            // there.
            return eventually([&] { return player.text("Page").find("Pay now") != std::string::npos; });
        };
        const auto checkingTimes = [&] {
            std::vector<double> times;
            // The time is the one the game wrote into its request, so the pauses are measured on
            // the game's clock and not on the server's.
            for (const Json& record : publisher.records("/v3/direct_store/list_ds_payments"))
                times.push_back(record["real_time_since_start_up"].asNumber());
            return times;
        };
        // The game's time stands still while an answer is under way, so that the pauses alone count.
        const auto pass = [&](double seconds) {
            // Each tenth of a second first runs frames of no length until the answer is in, and
            // only then lets time pass.
            for (; seconds > 0; seconds -= 0.1) {
                frameUntil([&] {
                    Engine::frame(0);
                    return !payments.isChecking();
                });
                Engine::frame(0.1);
            }
        };
        ASSERT_TRUE(openShop());
        pass(0.1);
        World::find<WebView>()->CloseButton->click();
        // The pauses add up to 1 + 2 + 4 + 8 + 16 + 32 + 32 = 95 seconds. Two more of 32 would fit
        // into 170, at 127 and 159, so the exact count below also shows that the questions end.
        pass(170);
        std::vector<double> pauses = checkingTimes();  // the first was at the start, before the player left
        // Leaves the first time as it is and turns each later one into its distance from the one
        // before.
        std::adjacent_difference(pauses.begin(), pauses.end(), pauses.begin());
        // One question at the start, one after the page was closed and seven after the pauses. The
        // first two entries are no such pauses, so subspan(2) drops them.
        ASSERT_EQ(pauses.size(), 9u);
        EXPECT_THAT(std::span(pauses).subspan(2),
                    testing::Pointwise(testing::DoubleNear(0.25), {1, 2, 4, 8, 16, 32, 32}));

        ASSERT_TRUE(openShop());
        // Following this link is how the page tells that the player has paid.
        World::find<WebView>()->Links->followed("/checkout-completed-successfully");
        ASSERT_TRUE(eventually([&] { return given == 1; }));
        EXPECT_FALSE(player.sees("WebView"));
        pass(10);
        // The nine from before and one more: once the payment is known, ten further seconds bring
        // no question.
        EXPECT_EQ(checkingTimes().size(), 10u);
    });
}

// A hundred thousand links are opened and none is closed. Read as one inside the other they would
// nest that deep; the words before and after them must both be shown.
TEST(WebPages, LinksThatNeverEndAreOne) {
    Profile profile;
    play(profile, [](Player& player) {
        std::string page = "<p>Words</p>";
        for (int i = 0; i < 100'000; ++i) page += "<a>";
        const Publisher publisher({{"/page", page + "more"}});
        startGameWith(publisher);
        WebView::open(publisher.url("/page"), "", [](const std::string&) {});
        ASSERT_TRUE(eventually([&] { return player.text("Page").find("more") != std::string::npos; }));
        EXPECT_TRUE(player.text("Page").starts_with("Words"));
    });
}

// Two kinds of failure with a sentence each. What is no address at all is refused at once, so it
// is checked without a frame; a connection that fails takes a moment.
TEST(WebPages, ThatDontOpenSaySoInThePhonesLanguage) {
    // The temporary profile lives until play() returns, which is enough for a single run.
    play(Profile(), [](Player& player) {
        Phone::language("German");
        const auto open = [](const char* address) { WebView::open(address, "", [](const std::string&) {}); };
        open("nowhere");
        EXPECT_EQ(player.text("Page"), "Diese Seite lässt sich nicht öffnen.");
        open("http://127.0.0.1:1/");
        EXPECT_TRUE(eventually([&] { return player.text("Page") == "Diese Seite ist nicht erreichbar."; }));
    });
}

TEST(LiveOps, AnOfferIsDrawnWholeOrNotAtAll) {
    Profile profile;
    play(profile, [&](Player& player) {
        const Publisher publisher(Publisher::Sample{}, {{"/v3/open", NoGates}});
        // Set before the game starts, so that the offers are already switched on when it connects.
        setRemote("live_ops_tool_enabled", "true");
        VimbelLiveOpsManager& liveOps = VimbelLiveOpsManager::Instance();
        startGameWith(publisher);
        ASSERT_TRUE(eventually([&] { return liveOps.isReady(); }));

        leaveAndReturn();
        OfferRequest request;
        request.trigger_point = "menu";
        liveOps.ask(request);
        ASSERT_TRUE(eventually([&] { return player.sees("250"); }));
        const Json asked = publisher.records("/api/v2/offers")[0];
        // In a new profile this session is the only one, so its playtime and the total must agree,
        // even after leaving and returning.
        EXPECT_EQ(asked["total_stats"]["playtime"], asked["session_stats"]["playtime"])
            << "nothing counts twice";
        EXPECT_EQ(player.find("Spring Sale")->get<TextBox>()->font()->address(), "CherryBomb");
        int wishes = 0;
        // Adds one only for the option called "hints", so a wish for anything else would show as a
        // missing count.
        liveOps.PurchaseRequested += [&](const PurchaseOption& option) { wishes += option.name == "hints"; };
        player.tap("250");
        player.tap("250");  // in vain, while the first wish is open
        EXPECT_EQ(wishes, 1);
        // A cancelled purchase leaves the popup open and the button usable again; a completed one
        // closes the popup.
        OfferPopup::current()->cancelPurchase("too few coins");
        player.tap("250");
        EXPECT_EQ(wishes, 2);
        OfferPopup::current()->completePurchase();
        EXPECT_FALSE(OfferPopup::current());
        EXPECT_EQ(publisher.records("/api/v2/offers")[0]["trigger_point"].asText(), "menu");

        // An offer without components, then one whose only text is empty: both are refused before
        // a popup exists, and each refusal is reported, hence two events.
        Offer broken;
        EXPECT_FALSE(OfferPopup::show(broken, "menu")) << "nothing of it could be seen or closed";
        broken.template_.components.emplace_back().type_ = "text";
        EXPECT_FALSE(OfferPopup::show(broken, "menu"));
        EXPECT_FALSE(OfferPopup::current());
        ASSERT_TRUE(eventually([&] { return publisher.events("offerui_not_shown").size() == 2; }));
    });
}

// The first picture is large as a file but modest in size, 900 by 900, and must be shown. The
// second has 4096 by 4096, or 16,777,216 pixels, about twenty times as many, and must be refused.
TEST(LiveOps, PicturesMayFillTheScreenButNotTheMemory) {
    const auto fileOf = [](const Pixels& pixels) {
        const std::vector<std::uint8_t> file = pixels.png();
        return std::string(file.begin(), file.end());
    };
    Pixels noise({900, 900});
    // Noise hardly packs, so the PNG stays about as large as its pixels. The fixed seed makes the
    // same picture each time.
    std::ranges::generate(noise.bytes, [random = Random(1)]() mutable { return std::uint8_t(random()); });
    play(Profile(), [&](Player&) {
        // A server of its own, as the publisher's answer has to contain the picture's address,
        // which is known only once this server exists.
        const Publisher pictures({{"/noise", fileOf(noise)}});
        const std::string url = pictures.url("/noise");
        const Publisher publisher(
            {{"/api/v2/offers/assets", Json::object({{"image_urls", Json::list({url})}}).text()}});
        setRemote("live_ops_tool_enabled", "true");
        startGameWith(publisher);
        ASSERT_TRUE(eventually([&] { return VimbelLiveOpsManager::Instance().isReady(); }));

        Offer offer;
        offer.template_.container.width = offer.template_.container.height = 100;
        offer.template_.components.resize(2);
        for (OfferComponent& each : offer.template_.components) {
            each.type_ = "button";
            each.url = url;
        }
        EXPECT_TRUE(OfferPopup::show(offer, "menu"));
        OfferPopup::current()->close();
        // Puts the huge picture where the game keeps the one for this address. The refusal that
        // follows shows that the file is read again and that having shown the offer once doesn't
        // help.
        Files::write(VimbelLiveOpsManager::fileOf(url), fileOf(Pixels({4096, 4096})));
        EXPECT_FALSE(OfferPopup::show(offer, "menu"));
    });
}

TEST(LiveOps, APictureThatNeverComesHoldsUpNoOther) {
    play(Profile(), [](Player& player) {
        const LocalServer silent(
            [](const LocalServer::Request&) { return LocalServer::Answer{.isSilent = true}; });
        const Publisher pictures(Publisher::Sample{});
        // The silent address comes first, so a loader that waits for one picture before asking for
        // the next would never reach the second.
        const Json urls = Json::list({silent.url("/panel.png"), pictures.url("/panel.png")});
        const Publisher publisher({{"/api/v2/offers/assets", Json::object({{"image_urls", urls}}).text()}});
        setRemote("live_ops_tool_enabled", "true");
        startGameWith(publisher);
        // Makes sure that the wait for the silent server has begun before a minute of game time
        // goes by.
        ASSERT_TRUE(eventually([&] { return !silent.requests().empty(); }));
        player.wait(60);
        ASSERT_TRUE(eventually([] { return VimbelLiveOpsManager::Instance().isReady(); }));
        // Being ready alone could also mean that both were given up; the stored file proves that
        // the second arrived.
        EXPECT_TRUE(Files::exists(VimbelLiveOpsManager::fileOf(urls[1].asText())));
    });
}

TEST(CrashReports, HearOfEachExceptionThatEndsACallback) {
    const auto fail = [] { throw std::runtime_error("!"); };
    play(Profile(), [&](Player& player) {
        guarded("As the game starts", fail);
        ASSERT_TRUE(player.seesWithin(10, "Level 1"));
        // Joined at once, so the report from the other thread is in before the test goes on.
        std::thread([&] { guarded("On another thread", fail); }).join();
        pull("StartCrashlyticsTester");
        player.wait(5);
        // The two texts take turns, so each is thrown fifty times, but only five of each are
        // expected in the log. The line break in the second must survive.
        for (int frame = 0; frame < 100; ++frame)
            guarded("In each frame",
                    [&] { throw std::runtime_error(frame % 2 ? "Entity_1" : "Entity_2\nEntity_3"); });
        // A map sorts by text, which is why the expected list is in alphabetical order and not in
        // the order of the throws.
        std::map<std::string, int> exceptions;
        for (const Report& report : Telemetry::log()) {
            if (report.to == Vendor::CrashReports && report.name == "exception")
                ++exceptions[std::string(report.parameters[0].second.asText())];
        }
        EXPECT_THAT(exceptions,
                    testing::ElementsAre(std::pair("[As the game starts] !", 1),
                                         std::pair("[CrashlyticsTester] Test exception - please ignore", 3),
                                         std::pair("[In each frame] Entity_1", 5),
                                         std::pair("[In each frame] Entity_2\nEntity_3", 5),
                                         std::pair("[On another thread] !", 1)));
    });
}

// Keeps the order of the log, which the comparison in the test relies on.
static std::vector<std::string> attributedTokens() {
    std::vector<std::string> tokens;
    for (const Report& report : Telemetry::log()) {
        if (report.to == Vendor::Attribution && report.name == "event")
            tokens.push_back(report.parameters[0].second.asText());
    }
    return tokens;
}

// Both runs pass the same levels on one profile. "twenty" is told in each run, "tenth" only in the
// first, and the token set for level 50 in neither.
TEST(Milestones, AUniqueOneIsToldOnceForAllRuns) {
    Profile profile;
    for (const std::vector<std::string>& expected :
         {std::vector<std::string>{"twenty", "tenth"}, {"twenty"}}) {
        play(
            profile,
            [&](Player&) {
                const Publisher publisher(Publisher::Sample{}, {{"/v3/open", NoGates}});
                ConfigCatalog::Get<AdjustTokens>().Level_20 = "twenty";
                ConfigCatalog::Get<AdjustTokens>().Level_50 = "TEMP_OSKELN_50";
                startGameWith(publisher);
                const Task<> conditions = DravinEventUtils::Instance().FetchTokenLogicsFromEndpoint();
                // Both must be in before the levels are told: the fetched conditions, and the
                // event of the level that the game itself started.
                ASSERT_TRUE(eventually(
                    [&] { return conditions.isDone() && !publisher.events("level_started").empty(); }));
                // The tokens have to be in the log as soon as these calls return, since no frame
                // runs before they are compared.
                for (const int level : {20, 50, 51}) Vimbel::LevelStarted(level, "id");
                EXPECT_EQ(attributedTokens(), expected);
                // The run ends as Killed, without Engine::stop(), so this is the last chance to
                // save that "tenth" was told.
                World::focus(false);  // the phone may end the game any time from now on
            },
            EndOfRun::Killed);
    }
}

TEST(MessagesFromAfar, AreExpectedFromTheSecondDay) {
    Profile profile;
    for (const bool isSecondDay : {false, true}) {
        play(profile, [&](Player& player) {
            // Moves the first opening back by 25 hours in milliseconds, one hour more than a day,
            // and does so before the game connects.
            if (isSecondDay) Files::write("FIRST_OPEN_TS", std::to_string(timestamp() - 25 * 3'600'000));
            Device::script("push.intent", "n;m;j;9");
            const Publisher publisher;
            startGameWith(publisher);
            // The first run expects no registration, which would be true at once. Waiting for this
            // event first makes sure that the services are already at work.
            ASSERT_TRUE(
                eventually([&] { return !publisher.events("vimbel_push_notification_open").empty(); }));
            // The bool counts as a number: no registration on the first day, exactly one on the
            // second.
            EXPECT_TRUE(
                eventually([&] { return publisher.records("/api/v1/register").size() == isSecondDay; }));
            player.wait(1);
            EXPECT_FALSE(NotificationCenter::wasAsked()) << "the game has a better moment for that";
        });
    }
}

// The defaults matter: a copy that holds only a name leaves 1000 coins and a score of 5, and the
// sums in the tests start from these.
struct SavedCoins : Record {
    std::int32_t amount = 1000;
    FIELDS(Record, amount)
};
struct SavedPlayer : Record {
    std::string name = "One";
    std::int64_t score = 5;
    SavedCoins coins;
    FIELDS(Record, name, score, coins)
};

// The server's copy of version 5 replaces the fresh one, then the present's entries are applied to
// it one after the other. Entries that name no field or hold no number change nothing and don't
// stop those after them.
TEST(CloudStorage, ANewerCopyIsRestoredAndPresentsArePutIntoIt) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher({
            {"/v3/storage/download", R"({"version": 5, "storage_data": "{\"name\": \"Two\"}"})"},
            {"/api/v2/collectibles",
             R"([{"id": 3, "message": "A present!", "button_name": "Take it", "payload": [
                {"key": "coins/amount", "value": 50}, {"key": "coins/none", "value": 1}, {"key": "score", "value": 1, "operation": "add"},
                {"key": "coins/amount", "value": "many"}, {"key": "coins/amount", "value": "7", "operation": "ADD"},
                {"key": "score", "value": 9}]}])"},
        });
        startGameWith(publisher);
        const auto saved = std::make_shared<SavedPlayer>();
        VimbelStorageManager::Instance().LoadStorage(saved);
        ASSERT_TRUE(eventually([&] { return player.sees("Take it"); }));
        EXPECT_EQ(saved->name, "Two");
        player.tap("Take it");
        ASSERT_TRUE(eventually([&] { return !publisher.records("/api/v2/collectibles/3/claim").empty(); }));
        // 1000 from the default, 50 from the first entry and 7 from the last one for coins, whose
        // number comes as text and whose operation is in capitals. "many" is skipped.
        EXPECT_EQ(saved->coins.amount, 1057);
        // The "add" makes 5 into 6, then the entry without an operation sets 9.
        EXPECT_EQ(saved->score, 9);
        ASSERT_TRUE(eventually([&] { return publisher.records("/v3/storage/sync").size() == 1; }));
        // The restored copy was version 5, so the next upload is 6.
        EXPECT_EQ(publisher.records("/v3/storage/sync")[0]["version"].asInteger(), 6);
    });
}

TEST(CloudStorage, WhatTheServerTakesItCanGiveBack) {
    SavedPlayer large;
    large.name = std::string(300'000, '"');  // in an answer each takes four bytes
    // The quotes are escaped once in the stored text and again when that text becomes a string of
    // the answer: 300,000 of them make 1,200,000 bytes.
    const Json copy = Json::object({{"version", 5}, {"storage_data", write(large).text()}});
    play(Profile(), [&](Player&) {
        const Publisher publisher({{"/v3/storage/download", copy.text()}});
        startGameWith(publisher);
        const auto saved = std::make_shared<SavedPlayer>();
        VimbelStorageManager& storage = VimbelStorageManager::Instance();
        // The load must be finished as soon as the call returns; no frame is run for it.
        ASSERT_TRUE(storage.LoadStorage(saved, false).isDone());
        // Compared by hand, as EXPECT_EQ would print both names of 300,000 letters when they
        // differ.
        EXPECT_TRUE(saved->name == large.name);

        // The three saves take versions 6, 7 and 8, but the one of five million letters isn't
        // sent.
        for (const std::size_t length : {1'200'000, 5'000'000, 1}) {
            saved->name = std::string(length, 'a');
            storage.SaveStorage();
        }
        const auto uploads = [&] { return publisher.records("/v3/storage/sync"); };
        ASSERT_TRUE(eventually([&] { return uploads().size() == 2; }));
        // The sum, because the two uploads may arrive in either order. With version 7 among them
        // it would not be 14.
        EXPECT_EQ(uploads()[0]["version"].asInteger() + uploads()[1]["version"].asInteger(), 6 + 8);
    });
}

// The score grows with each run.
TEST(CloudStorage, ACopyThatMakesNoSenseCostsNoRecord) {
    const Profile profile;
    // Run 1 restores "Two" with the default score 5 and saves 6. Run 2 gets a higher version whose
    // data breaks off, so its own copy stays: "Two 6". Run 3 restores "Four", again with score 5,
    // at the largest version that 32 bits hold. Run 4 gets an empty answer and must still find
    // what run 3 saved: "Four 6".
    for (const auto& [copy, expected] :
         {std::pair{R"({"version": 5, "storage_data": "{\"name\": \"Two\"}"})", "Two 5"},
          {R"({"version": 9, "storage_data": "{\"name\": \"Thr"})", "Two 6"},
          {R"({"version": 2147483647, "storage_data": "{\"name\": \"Four\"}"})", "Four 5"},
          {"{}", "Four 6"}}) {
        play(profile, [&](Player&) {
            const Publisher publisher({{"/v3/storage/download", copy}});
            startGameWith(publisher);
            const auto saved = std::make_shared<SavedPlayer>();
            VimbelStorageManager& storage = VimbelStorageManager::Instance();
            ASSERT_TRUE(storage.LoadStorage(saved, false).isDone());
            // The score tells which copy won: 5 means the server's, a higher one the player's own.
            EXPECT_EQ(format("{0} {1}", saved->name, saved->score), expected);
            ++saved->score;
            storage.SaveStorage();
        });
    }
}

// A million and one numbers are only about two megabytes of text, but each becomes a value of its
// own once it is read. The version stays 0 although the answer names 5, so nothing of it was taken
// over.
TEST(CloudStorage, AnAnswerThatWouldFillTheMemoryRestoresNothing) {
    std::string pages = "1";
    for (int i = 0; i < 1'000'000; ++i) pages += ",1";
    play(Profile(), [&](Player&) {
        const Publisher publisher({{"/v3/storage/download", R"({"version": 5, "pages": [)" + pages + "]}"}});
        startGameWith(publisher);
        EXPECT_EQ(Preferences::getInt("STORAGE_VERSION"), 0);
    });
}

// The server refuses the claim in the first run, so in the second it still offers the present. The
// game must then repeat the claim without giving the coins again.
TEST(CloudStorage, APresentWhoseClaimWasLostIsNotGivenAgain) {
    Profile profile;
    for (const bool isFirstRun : {true, false}) {
        play(profile, [&](Player&) {
            Publisher publisher(Publisher::Sample{}, {{"/v3/open", NoGates}});
            startGameWith(publisher);
            // Refuses only after the start, so that the game has connected and knows of the
            // present.
            publisher.refuses = isFirstRun;
            const auto saved = std::make_shared<SavedPlayer>();
            VimbelStorageManager& storage = VimbelStorageManager::Instance();
            ASSERT_TRUE(storage.LoadStorage(saved, false).isDone());
            storage.ClaimNextCollectible();
            // Checked right after the call: the coins don't wait for the server. It is 1000 + 50
            // in both runs; a second gift would make it 1100.
            EXPECT_EQ(saved->coins.amount, 1050);
            // Each run has a new server with empty records, so one claim is expected in both.
            EXPECT_TRUE(
                eventually([&] { return publisher.records("/api/v2/collectibles/1/claim").size() == 1; }));
        });
    }
}

TEST(SocialRewards, EachNetworkPaysOnce) {
    Profile profile;
    play(profile, [](Player& player) {
        setRemote(
            "dravin_social_popup_config",
            R"({"buttons": [{"name": "instagram", "url": "https://social.example.com", "active": true, "reward": 50}]})");
        Phone::opener("https://social.example.com", [](const std::string&) { return true; });
        // This publisher is gone after the statement; the rest of the test does without a server.
        startGameWith(Publisher());
        VimbelSocialIntegration& social = VimbelSocialIntegration::Instance();
        int coins = 0;
        social.OnSocialPopupRewardGrant += [&](SocialMediaType type) { coins += social.GetReward(type); };
        player.wait(2);
        social.ShowSocialPopup();
        for (int visit = 0; visit < 2; ++visit) {
            player.wait(0.5);
            // The coin is shown as long as the reward is still to be had, so on the first visit
            // only.
            EXPECT_EQ(World::find<SocialButtonItem>()->CoinIcon->object().active(), visit == 0);
            player.tap("Instagram");
            leaveAndReturn();
            // Paid on the first return; the second visit leaves the sum at 50.
            EXPECT_EQ(coins, 50);
        }
    });
}

// play() clears the publisher's ids and no server is connected here, so the settings must offer
// the consents by themselves.
TEST(PublisherSettings, WithoutAPublisherThePlayersConsentsAreLeft) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.waitUntil(isInGame));
        player.wait(2);
        VimbelSettings::ShowSettingsView();
        ASSERT_TRUE(player.seesWithin(1, "Consent Settings"));
        Device::hasPlayer(true);
        player.wait(0.5);
        player.tap("Consent Settings");
        // The consent form is a dialog of the device, so it is asked for there and not looked up
        // in the scene.
        EXPECT_TRUE(player.waitUntil(&Device::dialog, 2));
    });
}

TEST(PublisherSettings, ANetworkThatGoesWhileTheyLoadFreezesNothing) {
    play(Profile(), [](Player& player) {
        const Publisher publisher(
            {{"/v3/open", R"({"internal_config": {"reachability_check_enabled": true}})"}});
        startGameWith(publisher);
        const LocalServer silent(
            [](const LocalServer::Request&) { return LocalServer::Answer{.isSilent = true}; });
        // Changed only after the start, so that the game gets in and just the settings wait for an
        // answer that never comes.
        publisherIds().ProductionHost = silent.url("");
        VimbelSettings::ShowSettingsView();
        ASSERT_TRUE(player.seesWithin(1, "Loading..."));
        Phone::network(PhoneNetwork::None);
        Vimbel::Event("news");
        ASSERT_TRUE(player.seesWithin(6, "Try Again"));
        Phone::network(PhoneNetwork::Local);
        player.wait(1);
        // Whatever stopped the time while the network was away must have let it go again.
        EXPECT_EQ(Clock::timeScale(), 1);
    });
}

TEST(PublisherSettings, ALateRefusalSaysWhatItIsAbout) {
    play(Profile(), [](Player& player) {
        Publisher publisher;
        startGameWith(publisher);
        // The start still gets its answers; only what the settings ask for is refused.
        publisher.refuses = true;
        VimbelSettings::ShowSettingsView();
        // The player is away for ten seconds while the request is open, so the refusal finds him
        // just back.
        player.minimise(10);
        ASSERT_TRUE(eventually([&] { return player.sees("Privacy"); }));
        player.wait(1);
        EXPECT_TRUE(player.sees("An error occurred. Please try again."));
    });
}

TEST(PublisherSettings, TheServerListsWhatCanBeDone) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher({
            {"/v3/open", R"({"user_id": "player 7"})"},
            {"/v3/settings",
             R"({"actions": [{"title": "Sell my data?", "action": "ccpa", "payload": "{\"content\": \"May we?\", \"agree_text_action_button\": \"Yes\", \"decline_text_action_button\": \"No\"}"}]})"},
        });
        startGameWith(publisher);
        VimbelSettings::ShowSettingsView();
        ASSERT_TRUE(eventually([&] { return player.sees("Consent Settings"); }));
        player.wait(0.5);
        EXPECT_GT(player.find("Sell my data?")->position().y, player.find("Consent Settings")->position().y);
        player.tap("player 7");
        // Still there after 1.4 seconds and gone 0.2 later, so the note stays for about a second
        // and a half.
        player.wait(1.4);
        EXPECT_TRUE(player.sees("Copied!"));
        player.wait(0.2);
        EXPECT_FALSE(player.sees("Copied!"));
        player.tap("Sell my data?");
        ASSERT_TRUE(eventually([&] { return player.sees("No"); }));
        player.tap("No");
        const auto status = [&] { return publisher.records("/v3/ccpa/status"); };
        ASSERT_TRUE(eventually([&] { return status().size() == 1; }));
        EXPECT_FALSE(status()[0]["accepted"].asBool(true));

        VimbelSettings::ShowSettingsView();
        ASSERT_TRUE(eventually([&] { return player.sees("Sell my data?"); }));
        player.tap("Sell my data?");
        ASSERT_TRUE(player.seesWithin(1, "No"));
        // Going back closes the question without an answer, which must not count as a "No".
        player.pressBack();
        EXPECT_FALSE(player.sees("No"));
        // A wrong report might still be on its way, so the count means something only after all
        // have arrived. The one status is from the "No" before.
        ASSERT_TRUE(allReportsArrive());
        EXPECT_EQ(status().size(), 1u) << "the player only looked";
    });
}
