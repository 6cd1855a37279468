/*
 * Runs the game against a small local publisher and tests web payments, offers, cloud storage,
 * rewards for social networks and the settings view. Each test writes the server's answers by path
 * into a Publisher, starts the game with it, acts as the player, and then looks at records() or
 * events() to see what the game sent. Reading the records also checks their signatures. The
 * answers stay the same for the whole test, so whatever may happen only once has to be remembered
 * by the game itself.
 */
#include "engine/phone.h"
#include "engine/pixels.h"
#include "play/player.h"
#include "play/publisher_server.h"
#include "publisher/cloud_storage.h"
#include "publisher/offer_popup.h"
#include "publisher/remote_config.h"
#include "publisher/settings_view.h"
#include "publisher/social_rewards.h"
#include "publisher/vimbel_core.h"
#include "publisher/web_payments.h"

static void startGameWith(const Publisher& publisher) {
    // The hosts have to be set before the game is awaited, as its services start to ask during
    // loading.
    publisher.connect();
    ASSERT_TRUE(eventually([] { return World::findObject("Application"); }));
}

// Imitates a trip to the browser and back. Coming back is the moment at which the game looks for
// payments and grants rewards.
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
        // connect() has pointed this at the local server, so it can be replaced only afterwards.
        publisherIds().CheckoutHost = "https://pay.example.com";
        std::string page;
        // Catches the page that would open in the browser, so that its address can be examined.
        Phone::opener("https://pay.example.com", [&](const std::string& address) {
            page = address;
            return true;
        });
        std::vector<std::string> given;
        VimbelPayments& payments = VimbelPayments::Instance();
        // Confirms twice on purpose; the server may hear of it only once.
        payments.Initialize({.OnPaymentPending = [&](const VimbelPayment& payment) {
            given.push_back(payment.purchased_product.product_id);
            payments.ConfirmPurchase(payment);
            payments.ConfirmPurchase(payment);
        }});
        payments.PurchaseWeb("gems");
        ASSERT_TRUE(eventually([&] { return !page.empty(); }));
        // The code and the expiry come from the answer to start_checkout.
        EXPECT_NE(page.find("/checkout-v3?code=abc&expiry=5&"), page.npos);
        leaveAndReturn();
        const auto processed = [&] {
            return publisher.records("/v3/direct_store/mark_ds_payment_processed");
        };
        ASSERT_TRUE(eventually([&] { return !processed().empty(); }));
        // The server goes on listing t1 as unpaid out. The extra time gives a second delivery or
        // confirmation the chance to show up before they are counted.
        player.wait(3);
        EXPECT_THAT(given, testing::ElementsAre("gems"));
        ASSERT_EQ(processed().size(), 1u);
        EXPECT_EQ(processed()[0]["transaction_id"].asText(), "t1");
    });
}

TEST(LiveOps, AnOfferIsDrawnWholeOrNotAtAll) {
    // The text component "?" is to be replaced: its name "gold@price" leads through
    // template_fields to "gold", and the purchase option of that name has the value "250", which
    // the player sees below.
    const char* offer =
        R"({"show": true, "offer_name": "spring", "template_fields": [{"key": "gold@price", "value": "gold"}],
        "template": {"container": {"width": 1080, "height": 1920}, "components": [
            {"type": "button", "name": "gold@price", "action": "purchase", "url": "PICTURE", "x": 300, "y": 900, "width": 480, "height": 200},
            {"type": "text", "name": "gold@price", "characters": "?", "x": 300, "y": 900, "width": 480, "height": 200,
             "real_w": 480, "real_h": 200, "font_size": 80, "fill": "FFFFFF"}]}})";
    Profile profile;
    play(profile, [&](Player& player) {
        const std::vector<std::uint8_t> picture = Pixels({4, 4}).png();
        // The pictures need a server of their own, because their address has to be known when the
        // answers of the other one are written.
        const Publisher pictures({{"/a.png", std::string(picture.begin(), picture.end())}});
        std::string whole = offer;
        whole.replace(whole.find("PICTURE"), 7, pictures.url("/a.png"));
        const Publisher publisher({
            {"/api/v2/offers/assets",
             R"({"image_urls": [")" + pictures.url("/a.png") +
                 R"("], "purchase_options": [{"name": "gold", "type": "soft_currency", "value": "250"}]})"},
            {"/api/v2/offers", whole},
        });
        RemoteConfig::GetInstance().Init(
            R"({"data": {"keys": ["live_ops_tool_enabled"], "values": ["true"]}})");
        bool isReady = false;
        VimbelLiveOpsManager& liveOps = VimbelLiveOpsManager::Instance();
        // Subscribed before the start, so that the event can't be missed.
        liveOps.Ready += [&] { isReady = true; };
        startGameWith(publisher);
        ASSERT_TRUE(eventually([&] { return isReady; }));

        OfferRequest request;
        request.trigger_point = "menu";
        liveOps.ask(request);
        ASSERT_TRUE(eventually([&] { return player.sees("250"); }));
        int wishes = 0;
        liveOps.PurchaseRequested += [&](const PurchaseOption& option) { wishes += option.name == "gold"; };
        player.tap("250");
        player.tap("250");  // in vain, while the first wish is open
        EXPECT_EQ(wishes, 1);
        // Cancelling makes the button work again, so the next tap counts as the second wish.
        // Completing closes the offer instead.
        OfferPopup::current()->cancelPurchase();
        player.tap("250");
        EXPECT_EQ(wishes, 2);
        OfferPopup::current()->completePurchase();
        EXPECT_FALSE(OfferPopup::current());
        EXPECT_EQ(publisher.records("/api/v2/offers")[0]["trigger_point"].asText(), "menu");

        // The text component has nothing but its type. show() has to refuse it and leave no popup
        // behind, and the publisher is told that the offer wasn't shown.
        Offer broken;
        broken.template_.components.emplace_back().type_ = "text";
        EXPECT_FALSE(OfferPopup::show(broken, "menu"));
        EXPECT_FALSE(OfferPopup::current());
        ASSERT_TRUE(eventually([&] { return publisher.events("offerui_not_shown").size() == 1; }));
    });
}

// The defaults are the state before the download and the base of the sums below: 1000 coins and a
// score of 5.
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

TEST(CloudStorage, ANewerCopyIsRestoredAndPresentsArePutIntoIt) {
    Profile profile;
    play(profile, [](Player& player) {
        // The stored copy holds only a name, so coins and score keep their values. The present
        // mixes good entries with a field that doesn't exist and a value that isn't a number;
        // these must not spoil the others.
        const Publisher publisher({
            {"/v3/storage/download", R"({"version": 5, "storage_data": "{\"name\": \"Two\"}"})"},
            {"/api/v2/collectibles",
             R"([{"id": 3, "message": "A present!", "button_name": "Take it", "payload": [
                {"key": "coins/amount", "value": 50}, {"key": "coins/none", "value": 1}, {"key": "score", "value": 1, "operation": "add"},
                {"key": "coins/amount", "value": "many"}, {"key": "coins/amount", "value": 7, "operation": "ADD"},
                {"key": "score", "value": 9}]}])"},
        });
        startGameWith(publisher);
        const auto saved = std::make_shared<SavedPlayer>();
        VimbelStorageManager::Instance().LoadStorage(saved);
        ASSERT_TRUE(eventually([&] { return player.sees("Take it"); }));
        EXPECT_EQ(saved->name, "Two");
        player.tap("Take it");
        // The game has to save before it claims: the copy is expected to be on the server as soon
        // as the claim is.
        ASSERT_TRUE(eventually([&] { return !publisher.records("/api/v2/collectibles/3/claim").empty(); }));
        // 1000 + 50 + 7, untouched by "many" and "coins/none". The score ends at the last 9 and
        // not at 5 + 1 + 9 = 15, so an entry without an operation isn't added everywhere.
        EXPECT_EQ(saved->coins.amount, 1057);
        EXPECT_EQ(saved->score, 9);
        ASSERT_EQ(publisher.records("/v3/storage/sync").size(), 1u);
        // One more than the version 5 that was downloaded.
        EXPECT_EQ(publisher.records("/v3/storage/sync")[0]["version"].asInteger(), 6);
    });
}

TEST(SocialRewards, EachNetworkPaysOnce) {
    Profile profile;
    play(profile, [](Player& player) {
        RemoteConfig::GetInstance().Init(
            Json::object(
                {{"data",
                  Json::object({
                      {"keys", Json::list({"dravin_social_popup_config"})},
                      {"values",
                       Json::list(
                           {R"({"buttons": [{"name": "instagram", "url": "https://social.example.com", "active": true, "reward": 50}]})"})},
                  })}})
                .text());
        Phone::opener("https://social.example.com", [](const std::string&) { return true; });
        // This publisher is a temporary and is gone after this line, so the rewards below have to
        // work without its server.
        startGameWith(Publisher());
        VimbelSocialIntegration& social = VimbelSocialIntegration::Instance();
        int coins = 0;
        social.OnSocialPopupRewardGrant += [&](SocialMediaType type) { coins += social.GetReward(type); };
        // The first button promises the reward; after it has been paid the promise is gone. The
        // link still works in the second round, but the sum has to stay at 50.
        for (const char* button : {"Instagram  +50", "Instagram"}) {
            social.ShowSocialPopup();
            ASSERT_TRUE(eventually([&] { return player.sees(button); }));
            player.tap(button);
            player.wait(0.1);
            leaveAndReturn();
            EXPECT_EQ(coins, 50);
        }
    });
}

TEST(PublisherSettings, TheServerListsWhatCanBeDone) {
    Profile profile;
    play(profile, [](Player& player) {
        // The payload is JSON inside a string, so it has to be parsed a second time.
        const Publisher publisher({
            {"/v3/open", R"({"user_id": "player 7"})"},
            {"/v3/settings",
             R"({"actions": [{"title": "Sell my data?", "action": "ccpa", "payload": "{\"content\": \"May we?\", \"agree_text_action_button\": \"Yes\", \"decline_text_action_button\": \"No\"}"}]})"},
        });
        startGameWith(publisher);
        VimbelSettings::ShowSettingsView();
        ASSERT_TRUE(eventually([&] { return player.sees("Consent Settings"); }));
        // Tapping the id copies it. The notice takes the place of the id for a moment, and after
        // 1.6 seconds the id has to be back.
        player.tap("player 7");
        EXPECT_TRUE(player.sees("Copied!"));
        player.wait(1.6);
        EXPECT_TRUE(player.sees("player 7"));
        player.tap("Sell my data?");
        ASSERT_TRUE(eventually([&] { return player.sees("No"); }));
        player.tap("No");
        const auto status = [&] { return publisher.records("/v3/ccpa/status"); };
        ASSERT_TRUE(eventually([&] { return status().size() == 1; }));
        // The fallback is true, so a record without the field fails as well; only an explicit
        // false passes.
        EXPECT_FALSE(status()[0]["accepted"].asBool(true));
    });
}
