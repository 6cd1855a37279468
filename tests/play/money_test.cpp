/*
 * Checks what the player pays for and what ads he sees, through the services the game itself uses.
 * The first test buys the removal of ads, kills the run and starts again on the same profile. The
 * second counts interstitials while levels are finished under limits set by remote config.
 */
#include "components/game.h"
#include "device/ad_mediation.h"
#include "device/device.h"
#include "ecs/contexts.h"
#include "framework/configs.h"
#include "framework/oskeln_service.h"
#include "monetization/ad_service.h"
#include "monetization/iap_service.h"
#include "play/player.h"
#include "publisher/remote_config.h"

// The whole game, from its start to its shop; the second run finds what the first one paid for.
TEST(Money, NoAdsIsBoughtOnceAndForAll) {
    Profile profile;
    OskelnService& service = OskelnService::Instance();
    play(
        profile,
        [&](Player& player) {
            ASSERT_TRUE(player.waitUntil([&] { return GameStateService::Instance().IsGameReady(); }));
            ASSERT_TRUE(player.waitUntil([&] { return service.AdService->IsBannerVisible(); }));
            // The price appears only once the product is known to the shop, so the purchase waits
            // for it.
            ASSERT_TRUE(player.waitUntil(
                [&] { return service.Iap->GetProductPrice(*Configs::Iap->NoAds) == "$4.99"; }));
            service.Iap->PurchaseProduct(Configs::Iap->NoAds, "main_menu");
            EXPECT_TRUE(player.waitUntil([&] { return service.AdService->AdsDisabled(); }, 1));
            EXPECT_FALSE(service.AdService->IsBannerVisible());
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        ASSERT_TRUE(player.waitUntil([&] { return GameStateService::Instance().IsGameReady(); }));
        // A banner missing right after the start would prove little, so it gets 5 seconds to turn
        // up.
        player.wait(5);
        EXPECT_FALSE(service.AdService->IsBannerVisible());
        // Empty means that no answer has come yet, which a plain bool couldn't tell from a refused
        // reward.
        std::optional<bool> isRewarded;
        service.AdService->ShowRewardedVideo({"level"}, [&](bool value) { isRewarded = value; }, {});
        EXPECT_TRUE(player.waitUntil([&] { return isRewarded.has_value(); }));
        EXPECT_TRUE(isRewarded.value_or(false)) << "videos go on";
    });
}

TEST(Money, InterstitialsSpareTheFirstLevelsAndKeepTheirPauses) {
    Profile profile;
    play(profile, [](Player& player) {
        // Keys and values pair up by position: ads from level 2, 60 seconds before the first
        // interstitial and 30 between two.
        RemoteConfig::GetInstance().Init(
            R"({"data": {"keys": ["Level_MinLevelForAds", "oskeln_ads_first_interstitial_delay",
            "oskeln_ads_interstitial_display_interval"], "values": ["2", "60", "30"]}})");
        int shown = 0;
        AdMediation::events(AdKind::Interstitial).displayed += [&](const AdFacts&) { ++shown; };
        // Spends the given seconds in a level, wins it and goes on; an interstitial may come
        // before the next level, so that gets 60 seconds to appear.
        const auto finishLevel = [&](int level, float secondsBefore) {
            ASSERT_TRUE(player.seesWithin(60, "Level " + std::to_string(level)));
            player.wait(secondsBefore);
            Contexts::sharedInstance().game.isLevelComplete(true);
            ASSERT_TRUE(player.seesWithin(8, "ContinueButton"));
            player.wait(1.5);
            player.tap("ContinueButton");
            ASSERT_TRUE(player.seesWithin(60, "Level " + std::to_string(level + 1)));
        };
        // After 70 seconds the delay of 60 is over, so only the level number can hold the ad back.
        finishLevel(1, 70);
        EXPECT_EQ(shown, 0) << "too early in the game";
        finishLevel(2, 1);
        finishLevel(3, 1);
        EXPECT_EQ(shown, 1);
        finishLevel(4, 1);
        EXPECT_EQ(shown, 1) << "too soon after the last one";
        // Waiting 30 seconds inside the level puts the whole interval behind the last ad, so a
        // second one is due.
        finishLevel(5, 30);
        EXPECT_EQ(shown, 2);
    });
}
