/*
 * Plays the whole game with scripted advertisements, a store and a publisher's server, and checks
 * what buying and watching change. A Profile holds the saved state, and a second play() on the
 * same one sees what the first run left behind. Within a run a test waits until the game is ready,
 * acts through the player or through the services, and then reads counters, the telemetry log or
 * the events that reached the publisher. Settings from the server and scripted answers have to be
 * in place before the step that uses them.
 */
#include "components/game.h"
#include "device/ad_mediation.h"
#include "device/device.h"
#include "device/telemetry.h"
#include "ecs/contexts.h"
#include "engine/platform/phone.h"
#include "framework/config/remote_config.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "monetization/iap_service.h"
#include "play/player.h"
#include "play/publisher_server.h"
#include "play/results.h"
#include "publisher/vimbel_core.h"

using testing::ElementsAre;

static bool isReady() { return GameStateService::Instance().IsGameReady(); }

// The parameters of each report of that name, whoever heard it.
static std::vector<Json> reports(std::string_view name) {
    // Keeps the order of the log, so back() of the result is the newest report.
    std::vector<Json> found;
    for (const Report& report : Telemetry::log()) {
        if (report.name == name) found.emplace_back(report.parameters);
    }
    return found;
}

// A parameter of one of the publisher's events, which keeps them in numbered slots.
static std::string textIn(const Json& event, std::string_view key) {
    // The name stands in one slot and its value in the slot of the same number: if key_3 holds the
    // wanted name, the text comes from value_3.
    for (const auto& [slot, name] : event.members()) {
        if (slot.starts_with("key_") && name.asText() == key)
            return event["value_" + slot.substr(4)].asText();
    }
    return "(none)";
}

// The whole game, from its start to its shop; the second run finds what the first one paid for.
TEST(Money, NoAdsIsBoughtOnceAndForAll) {
    Profile profile;
    OskelnService& service = OskelnService::Instance();
    play(
        profile,
        [&](Player& player) {
            ASSERT_TRUE(player.waitUntil(&isReady));
            // The banner must have been there before the purchase, or its absence afterwards would
            // prove nothing.
            ASSERT_TRUE(player.waitUntil([&] { return service.AdService->IsBannerVisible(); }));
            // The price appears once the store has opened; a purchase before that would end with a
            // failure.
            ASSERT_TRUE(player.waitUntil(
                [&] { return service.Iap->GetProductPrice(*Configs::Iap->NoAds) == "$4.99"; }));
            service.Iap->PurchaseProduct(Configs::Iap->NoAds, "main_menu");
            EXPECT_TRUE(player.waitUntil([&] { return service.AdService->AdsDisabled(); }, 1));
            EXPECT_FALSE(service.AdService->IsBannerVisible());
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        ASSERT_TRUE(player.waitUntil(&isReady));
        // Leaves a banner time to come up, if one were still to be shown.
        player.wait(5);
        EXPECT_FALSE(service.AdService->IsBannerVisible());
        // Empty until the callback has run, which tells "no answer yet" from "no reward".
        std::optional<bool> isRewarded;
        service.AdService->ShowRewardedVideo({"level"}, [&](bool value) { isRewarded = value; }, {});
        EXPECT_TRUE(player.waitUntil([&] { return isRewarded.has_value(); }));
        EXPECT_TRUE(isRewarded.value_or(false)) << "videos go on";
    });
}

TEST(Money, InterstitialsSpareTheFirstLevelsAndKeepTheirPauses) {
    Profile profile;
    play(profile, [](Player& player) {
        // The values belong to the keys by position: ads from level 2 on, 60 seconds before the
        // first one and 30 seconds between two.
        RemoteConfig::GetInstance().Init(
            R"({"data": {"keys": ["Level_MinLevelForAds", "oskeln_ads_first_interstitial_delay",
            "oskeln_ads_interstitial_display_interval"], "values": ["2", "60", "30"]}})");
        int shown = 0;
        AdMediation::events(AdKind::Interstitial).displayed += [&](const AdFacts&) { ++shown; };
        // Waits for its own level on the screen first, so the calls have to go through the levels
        // one by one.
        const auto finishLevel = [&](int level, float secondsBefore) {
            ASSERT_TRUE(player.seesWithin(60, "Level " + std::to_string(level)));
            player.wait(secondsBefore);
            game().isLevelComplete(true);
            ASSERT_TRUE(player.seesWithin(8, "ContinueButton"));
            player.wait(1.5);
            player.tap("ContinueButton");
            ASSERT_TRUE(player.seesWithin(60, "Level " + std::to_string(level + 1)));
        };
        // The 70 seconds are past the first delay of 60, so only the level can hold the
        // advertisement back.
        finishLevel(1, 70);
        EXPECT_EQ(shown, 0) << "too early in the game";
        finishLevel(2, 1);
        finishLevel(3, 1);
        EXPECT_EQ(shown, 1);
        // This comes well within the 30 seconds since the last one. Level 5 then waits out the
        // full 30 and gets the second.
        finishLevel(4, 1);
        EXPECT_EQ(shown, 1) << "too soon after the last one";
        finishLevel(5, 30);
        EXPECT_EQ(shown, 2);
        // Lets the usual pause run out first, so that only the purchase can be the reason why
        // level 6 shows nothing.
        player.wait(30);
        OskelnService::Instance().Iap->PurchaseProduct(Configs::Coilvane->CoinMultiplayerProduct, "test");
        player.wait(1);
        finishLevel(6, 1);
        EXPECT_EQ(shown, 2) << "he has just paid";
    });
}

// With floors, the best paid of three units plays. One video is watched, the next one left early.
TEST(Money, ThePublisherHearsOfWatchedAndSkippedVideos) {
    Profile profile;
    play(profile, [](Player& player) {
        const Publisher publisher({{"/v3/open", R"({"ad_config": {
            "bidfloor_enabled": true, "bidfloor_rw_enabled": true, "bidfloor_test_flow_enabled": true}})"}});
        publisher.connect();
        ASSERT_TRUE(eventually(isReady));
        player.wait(5);
        // From here on an advertisement stays open until the player closes it, which lets watch()
        // decide how long it is looked at.
        Device::hasPlayer(true);
        // Returns "reward" or "nothing" as the callback says, or "none" if it never ran.
        const auto watch = [&](double seconds) {
            std::string end = "none";
            OskelnService::Instance().AdService->ShowRewardedVideo(
                {"level", "revive"}, [&](bool isRewarded) { end = isRewarded ? "reward" : "nothing"; }, {});
            EXPECT_TRUE(player.seesWithin(2, "AdClose"));
            player.wait(seconds);
            player.pressBack();
            player.wait(2);
            return end;
        };
        // Six seconds are enough for the reward and four are not.
        EXPECT_EQ(watch(6), "reward");
        EXPECT_EQ(watch(4), "nothing");

        const auto skipped = [&] { return publisher.events("ad_placement_rewarded_ad_skipped"); };
        // Events reach the publisher with a delay. Once the skip of the second video has arrived,
        // the others can be counted.
        ASSERT_TRUE(eventually([&] { return !skipped().empty(); }));
        EXPECT_EQ(publisher.events("rw_ad_tapped").size(), 2u);
        EXPECT_EQ(publisher.events("rw_ad_completed").size(), 1u);
        EXPECT_EQ(publisher.events("bidfloor_test_flow_disabled").size(), 1u)
            << "this build has no such units";
        EXPECT_EQ(publisher.events("OnSdkInitializedEvent").size(), 1u);
        EXPECT_EQ(AdMediation::options()["disable_b2b_ad_unit_ids"].asText(),
                  "rewarded_high,rewarded_mid,rewarded_normal");
        // The newest revenue report is that of the skipped video: leaving early costs the player
        // the reward, but the view is still paid. Its ad_uuid has to close the mediation_info of
        // the skip event.
        const Json paid = reports("ad_revenue").back();
        EXPECT_EQ(paid["unit"].asText(), "rewarded_high");
        EXPECT_EQ(textIn(skipped()[0], "ad_placement_source"), "Other");
        EXPECT_THAT(textIn(skipped()[0], "mediation_info"),
                    testing::EndsWith("|" + paid["ad_uuid"].asText()));
    });
}

// Advertisers bid for the segments; the second run knows what the first one sold.
TEST(Money, ThePublisherKnowsWhoHasBought) {
    Profile profile;
    // Both rounds share the profile. In the first nobody has bought yet, so segment 1 gets
    // category 2; in the second the purchase of the first is known and it gets 3.
    for (const char* segments : {R"({"1":[2]})", R"({"1":[3]})"}) {
        play(profile, [&](Player& player) {
            const Publisher publisher(
                {{"/v3/open", R"({"segment_config": {"segments": [{"segmentId": 1, "categories": [
                    {"categoryId": 2, "condition": "!isBuyer"}, {"categoryId": 3, "condition": "isBuyer"}]}]}})"}});
            publisher.connect();
            ASSERT_TRUE(eventually(isReady));
            EXPECT_EQ(AdMediation::options()["segments"].asText(), segments);
            player.wait(3);
            // Buys only after the segments were checked, so the purchase counts for the next run.
            OskelnService::Instance().Iap->PurchaseProduct(Configs::Iap->NoAds, "main_menu");
            player.wait(1);
        });
    }
}

TEST(Money, ALostLevelGoesOnForAWatchedVideoOnly) {
    using namespace results;
    play(Profile(), [](Player& player) {
        begin(player);
        switchLimitsOff();
        goTo(player, 11);
        game().ReplaceLevelMoves(0);
        lose(player);
        // Both answers are scripted ahead and used up one after the other: the first tap meets the
        // skipped video, the second the failed load with its popup, and the third plays a video to
        // its end.
        Device::script("rewarded.show", "skip");
        Device::script("rewarded.load", "no fill");
        player.tap("+1 move");
        player.wait(1.2);
        EXPECT_TRUE(game().isLevelFailed());

        player.tap("+1 move");
        ASSERT_TRUE(player.seesWithin(1, "NoAdsPopup"));
        player.wait(3);
        player.tap("OkButton");
        player.wait(1);
        EXPECT_TRUE(game().isLevelFailed());

        player.tap("+1 move");
        EXPECT_TRUE(player.waitUntil([] { return !game().isLevelFailed(); }));
        // Only the video watched to its end is counted, not the skipped one.
        EXPECT_EQ(UserData::Instance().GetInt("Oskeln.Ads.TotalRewardedVideos"), 1);
    });
}

// The map comes first; a server may have the start wait for an advertisement.
TEST(Money, OnlyWhoWasAwayForLongIsGreetedWithAnAdvertisement) {
    Profile profile;
    // Returns the total so far, not the number shown by this one absence.
    const auto shownAfter = [](Player& player, double secondsAway) {
        player.minimise(secondsAway);
        player.wait(5);
        return OskelnService::Instance().AdService->TotalInterstitials();
    };
    // Without a patience the start shows no advertisement; with "2" it waits for one and shows it.
    const auto start = [](Player& player, const std::string& patience = "") {
        RemoteConfig::GetInstance().Init(
            R"({"data": {"keys": ["Service_AppOpenAdsInitialAdFreeSeconds",
            "Service_AppOpenMaxAdLoadingWaitTime"], "values": ["0", ")" +
            patience + R"("]}})");
        EXPECT_TRUE(player.waitUntil(&isReady));
        player.wait(5);
        return OskelnService::Instance().AdService->TotalInterstitials();
    };
    play(profile, [&](Player& player) {
        EXPECT_EQ(start(player), 0);
        EXPECT_EQ(shownAfter(player, 1000), 0) << "never in the first session";
    });
    play(profile, [&](Player& player) {
        EXPECT_EQ(start(player), 0);
        // One second short of the limit; the 600 of the next line just reach it.
        EXPECT_EQ(shownAfter(player, 599), 0);
        EXPECT_EQ(shownAfter(player, 600), 1);
    });
    // The total is kept in the profile: 1 from the run before and 1 for this start.
    play(profile, [&](Player& player) { EXPECT_EQ(start(player, "2"), 2); });
}

TEST(Money, TheStoreOpensWhenTheNetworkIsBackAndTheBuyerMayChangeHisMind) {
    Profile profile;
    play(profile, [](Player& player) {
        // Cut off before the game is ready, so the store can't open during the start.
        Phone::network(PhoneNetwork::None);
        ASSERT_TRUE(player.waitUntil(&isReady));
        player.wait(2);
        Device::hasPlayer(true);
        OskelnIapService& shop = *OskelnService::Instance().Iap;
        std::vector<std::string> ends;
        // Gathers how each purchase ended, in order; an empty message stands for success.
        shop.PurchaseCompleted += [&](const TransactionResult& result) { ends.push_back(result.Message); };
        const auto buy = [&] {
            shop.PurchaseProduct(Configs::Iap->NoAds, "main_menu");
            player.wait(1);
        };
        EXPECT_EQ(shop.GetProductPrice(*Configs::Iap->NoAds), "$???");
        buy();
        // A purchase that never got as far as the store is not reported as started.
        EXPECT_TRUE(reports("purchase_start").empty());

        Phone::network(PhoneNetwork::Local);
        // No call is needed to open the store: it notices the network by itself within this time.
        player.wait(3.2);
        EXPECT_EQ(shop.GetProductPrice(*Configs::Iap->NoAds), "$4.99");
        buy();
        // Back closes the store's dialog, which counts as a cancelled purchase and leaves the
        // advertisements on.
        player.pressBack();
        player.wait(1);
        EXPECT_FALSE(OskelnService::Instance().AdService->AdsDisabled());
        buy();
        player.tap("Buy");
        player.wait(1);
        EXPECT_THAT(ends, ElementsAre("store_initialization_failed", "user_cancelled", ""));
        EXPECT_TRUE(OskelnService::Instance().AdService->AdsDisabled());
    });
}

TEST(Money, AnalyticsHearsOfEveryStepOfTheStartWithoutGaps) {
    Profile profile;
    play(profile, [](Player& player) {
        ASSERT_TRUE(player.waitUntil([] { return !reports("loading_end").empty(); }, 30));
        // Gives a second loading_end the time to appear, since exactly one is expected below.
        player.wait(1);
        std::int64_t next = 0;
        for (const Report& report : Telemetry::log()) {
            // Reports without an index are passed over; the others must run 0, 1, 2 and so on in
            // the order of the log. The macro evaluates its arguments once, so next grows by one
            // for each.
            if (const Json parameters(report.parameters); parameters.has("event_index"))
                EXPECT_EQ(parameters["event_index"].asInteger(), next++);
        }
        // Adding or removing a step of the start changes this number.
        EXPECT_EQ(reports("loading_step").size(), 41u);
        EXPECT_EQ(reports("loading_end").size(), 1u);
        EXPECT_EQ(reports("consent").at(0)["ad_storage"].asText(), "granted") << "he was never asked";
    });
}
