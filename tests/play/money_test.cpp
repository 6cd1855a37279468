#include "device/device.h"
#include "framework/configs.h"
#include "framework/oskeln_service.h"
#include "monetization/ad_service.h"
#include "monetization/iap_service.h"
#include "play/player.h"

// The whole game, from its start to its shop; the second run finds what the first one paid for.
TEST(Money, NoAdsIsBoughtOnceAndForAll) {
    Profile profile;
    OskelnService& service = OskelnService::Instance();
    play(
        profile,
        [&](Player& player) {
            ASSERT_TRUE(player.waitUntil([&] { return GameStateService::Instance().IsGameReady(); }));
            ASSERT_TRUE(player.waitUntil([&] { return service.AdService->IsBannerVisible(); }));
            ASSERT_TRUE(player.waitUntil(
                [&] { return service.Iap->GetProductPrice(*Configs::Iap->NoAds) == "$4.99"; }));
            service.Iap->PurchaseProduct(Configs::Iap->NoAds, "main_menu");
            EXPECT_TRUE(player.waitUntil([&] { return service.AdService->AdsDisabled(); }, 1));
            EXPECT_FALSE(service.AdService->IsBannerVisible());
        },
        EndOfRun::Killed);
    play(profile, [&](Player& player) {
        ASSERT_TRUE(player.waitUntil([&] { return GameStateService::Instance().IsGameReady(); }));
        player.wait(5);
        EXPECT_FALSE(service.AdService->IsBannerVisible());
        std::optional<bool> isRewarded;
        service.AdService->ShowRewardedVideo({"level"}, [&](bool value) { isRewarded = value; }, {});
        EXPECT_TRUE(player.waitUntil([&] { return isRewarded.has_value(); }));
        EXPECT_TRUE(isRewarded.value_or(false)) << "videos go on";
    });
}
