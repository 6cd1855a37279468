/*
 * Stands between the game and the advertisement and shop services, so that callers needn't ask
 * whether these exist. Without advertisements, a rewarded video is reported as failed and an
 * interstitial as over. The versions that take a button lock it, and unlock it before they call
 * back. Rewarded videos for buttons also go through GameAdService, where they are counted.
 */
#include "ui/screens/game_ads.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "framework/services/oskeln_service.h"

void GameAdService::ShowRewardedVideo(const AdCallParameters& parameters,
                                      std::function<void(bool)> onRewardedVideo,
                                      std::function<void()> onRewardedVideoFailed) {
    const auto ads = OskelnService::Instance().AdService;
    if (!ads) {
        if (onRewardedVideoFailed) onRewardedVideoFailed();
        return;
    }
    ads->ShowRewardedVideo(
        parameters,
        [onRewardedVideo = std::move(onRewardedVideo)](bool isRewarded) {
            GameContext& game = Contexts::sharedInstance().game;
            // Counted before the caller hears of it, and whether or not the reward was earned. The
            // first video finds no component yet and sets 1.
            game.ReplaceRewardedVideosUsed(game.hasRewardedVideosUsed() ? game.rewardedVideosUsed().Value + 1
                                                                        : 1);
            // This callback is required, while the one for failure may be empty.
            onRewardedVideo(isRewarded);
        },
        std::move(onRewardedVideoFailed));
}

// Locked until the call that this returns; the button may be gone by then.
static std::function<void()> lock(UiButtonBase& button) {
    button.IsInteractable = false;
    return [locked = Ref<UiButtonBase>(&button)] {
        if (locked) locked->IsInteractable = true;
    };
}

void ShowRewardedVideo(UiButtonBase& button, const AdCallParameters& parameters,
                       std::function<void()> onReward, std::function<void()> onRewardedVideoFailed) {
    // Both outcomes share this, so whichever comes releases the button.
    const std::function<void()> unlock = lock(button);
    GameAdService::ShowRewardedVideo(
        parameters,
        [unlock, onReward = std::move(onReward)](bool isRewarded) {
            // Unlocked first, so that the callback may lock or hide the button again and have the
            // last word.
            unlock();
            // A video that ended without a reward only unlocks the button; the failure callback is
            // not called for it.
            if (isRewarded && onReward) onReward();
        },
        [unlock, onRewardedVideoFailed = std::move(onRewardedVideoFailed)] {
            unlock();
            if (onRewardedVideoFailed) onRewardedVideoFailed();
        });
}

void ShowInterstitial(UiButtonBase& button, const AdCallParameters& parameters,
                      std::function<void()> onComplete) {
    // The result is ignored: the game goes on whatever became of the interstitial, and also when
    // there is no service to show one.
    const auto proceed = [unlock = lock(button), onComplete = std::move(onComplete)](AdInterstitialResult) {
        unlock();
        if (onComplete) onComplete();
    };
    if (const auto ads = OskelnService::Instance().AdService)
        ads->ShowInterstitial(parameters, proceed);
    else
        proceed({});
}

void buyNoAds(std::string entryPoint) {
    const auto shop = OskelnService::Instance().Iap;
    // Without a shop or a configured product the request is dropped silently.
    if (shop && Configs::Iap->NoAds) shop->PurchaseProduct(Configs::Iap->NoAds, std::move(entryPoint));
}

namespace {

struct AdsDisableInitializeSystem final : IInitializeSystem {
    void Initialize() override {
        const auto ads = OskelnService::Instance().AdService;
        // The system itself is the key of the block, and nothing here lifts it again.
        if (ads && Configs::CoilvaneAds->AreIntersDisabled) ads->Block(this);
    }
};

}  // namespace

CoilvaneAdsFeature::CoilvaneAdsFeature() { Add<AdsDisableInitializeSystem>(); }
