// How the game asks for advertisements.
//
//     GameAdService::ShowRewardedVideo({"level", "level_skip"}, [this](bool isRewarded) { … });
//     ShowRewardedVideo(*ReviveButton, {"level", "level_fail_revive"}, [this] { revive(); });
//
// Rewards are given only for a video that was watched to its end. Buttons stay locked until the advertisement
// is over.
#pragma once

#include "ecs/systems.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"
#include "monetization/ad_service.h"
#include "monetization/iap_service.h"
#include "ui/controls/ui_button.h"

struct ScriptableCoilvaneAdsConfig : Config {
    bool AreIntersDisabled = false;  // for this run, as read at its start
    // The offers to play without them
    bool NoAdsHudButtonHide = false, NoAdsDirectlyToNative = false, NoAdsTempEnabled = true;
    float NoAdsTempDays = 1;
    std::int32_t InterstitialsUntilTempNoAdsOffer = 5;
    std::vector<std::shared_ptr<ScriptableIapItem>> NoAdsTempProducts;
    FIELDS(Config, AreIntersDisabled, NoAdsHudButtonHide, NoAdsDirectlyToNative, NoAdsTempEnabled,
           NoAdsTempDays, InterstitialsUntilTempNoAdsOffer, NoAdsTempProducts)

    const char* remote() const override {
        return "AreIntersDisabled, NoAdsHudButtonHide, NoAdsDirectlyToNative, NoAdsTempEnabled, "
               "NoAdsTempDays, "
               "InterstitialsUntilTempNoAdsOffer";
    }
};

namespace Configs {
inline constexpr ConfigOf<ScriptableCoilvaneAdsConfig> CoilvaneAds{};
}

// The one way to rewarded videos: it counts those that were shown in the current level.
struct GameAdService {
    static void ShowRewardedVideo(const AdCallParameters& parameters,
                                  std::function<void(bool)> onRewardedVideo,
                                  std::function<void()> onRewardedVideoFailed = {});
};

void ShowRewardedVideo(UiButtonBase& button, const AdCallParameters& parameters,
                       std::function<void()> onReward, std::function<void()> onRewardedVideoFailed = {});
void ShowInterstitial(UiButtonBase& button, const AdCallParameters& parameters,
                      std::function<void()> onComplete = {});

// The product that ends advertisements for good.
void buyNoAds(std::string entryPoint);

class CoilvaneAdsFeature final : public Feature {
public:
    CoilvaneAdsFeature();
};
