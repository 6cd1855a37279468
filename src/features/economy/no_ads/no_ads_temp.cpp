/*
 * Sells some days without advertisements and makes one popup offer for them. NoAdsService chooses
 * the product and answers whether there are advertisements to get rid of, while three systems do
 * the work over time: one restores the paid period and the offered flag at the start, one follows
 * the clock each frame, and one counts interstitials until the popup is due. The offered flag is
 * kept in the App context for quick checks and under OfferedKey in the user data for later runs.
 */
#include "features/economy/no_ads/no_ads_temp.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/scene/delayed_call.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/sessions_service.h"
#include "framework/text/localization.h"
#include "monetization/no_ads_period.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ads.h"

void NoAdsTempScriptableProduct::Grant() { NoAdsPeriod::begin(DaysWithoutAds); }
std::string NoAdsTempScriptableProduct::GrantMessage() const { return Localization::NoAdsIapSuccess(); }

std::shared_ptr<NoAdsTempScriptableProduct> NoAdsService::GetTemporaryNoAdsProduct() {
    // An exact match on the days wins at once. With products of 1 and 7 days, a setting of 7 gives
    // the second, and a setting of 3 matches neither and gives the first.
    const ScriptableCoilvaneAdsConfig& config = *Configs::CoilvaneAds;
    if (!config.NoAdsTempEnabled) return nullptr;
    std::shared_ptr<NoAdsTempScriptableProduct> first;
    for (const auto& item : config.NoAdsTempProducts) {
        const auto product = std::dynamic_pointer_cast<NoAdsTempScriptableProduct>(item);
        if (product && product->DaysWithoutAds == config.NoAdsTempDays) return product;
        // The cast leaves null for an item of another class, so first stays empty until a product
        // of this kind turns up.
        if (!first) first = product;
    }
    return first;
}

// False as well when there is no ad service, so callers need not check for one.
bool NoAdsService::hasAds() {
    const auto ads = OskelnService::Instance().AdService;
    return ads && ads->hasAds();
}

bool NoAdsService::CanShowButtonInMainUi() {
    constexpr std::int32_t FirstSessions = 2;
    const ScriptableCoilvaneAdsConfig& config = *Configs::CoilvaneAds;
    // With the hide setting on, a total of 2 sessions still lets the button through and a total of
    // 3 hides it, even while a period runs.
    if (config.NoAdsHudButtonHide &&
        OskelnService::Instance().SessionsService->TotalSessions() > FirstSessions)
        return false;
    return hasAds() || (config.NoAdsTempEnabled && NoAdsPeriod::isRunning());
}

namespace {

constexpr std::string_view OfferedKey = "NoAdsPopUpOffered";

// A period that was paid for runs, and ends, also when the settings sell no more of them.
struct NoAdsLoadUserDataSystem final : IInitializeSystem {
    void Initialize() override {
        NoAdsPeriod::restore();
        app().isNoAdsTempPopUpOffered(UserData::Instance().GetInt(OfferedKey) == 1);
    }
};

struct NoAdsTempExecuteSystem final : IExecuteSystem {
    void Execute() override {
        // The state is taken before the clock is followed, so the two differ just in the frame
        // that ends the period, and the user data is written then and not in each frame.
        const bool ran = NoAdsPeriod::isRunning();
        NoAdsPeriod::followClock();
        if (ran && !NoAdsPeriod::isRunning()) UserData::Instance().SetInt(OfferedKey, 0);
    }
};

// Once, when a run has had more than so many interstitials and nothing else was on offer since the level
// began; again only after a period has ended. It comes a frame later, so that it lies over the screen that
// the advertisement leads to. A number below 0 is never reached.
struct NoAdsShowWhenInterstitialsShownSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        OskelnService::Instance().AdService->TotalInterstitialsChanged +=
            {this, &NoAdsShowWhenInterstitialsShownSystem::OnInterstitial};
    }
    void TearDown() override {
        if (const auto ads = OskelnService::Instance().AdService)
            ads->TotalInterstitialsChanged -= {this, &NoAdsShowWhenInterstitialsShownSystem::OnInterstitial};
    }

private:
    void OnInterstitial(std::int32_t) {
        // These checks come before the count, so interstitials shown while nothing could be
        // offered don't bring the popup nearer.
        if (!NoAdsService::hasAds() || !NoAdsService::GetTemporaryNoAdsProduct() ||
            app().isNoAdsTempPopUpOffered())
            return;
        const std::int32_t spared = Configs::CoilvaneAds->InterstitialsUntilTempNoAdsOffer;
        // The old count is compared and then raised: with 2 spared, the first and second
        // interstitial see 0 and 1 and return, and the third sees 2 and goes on.
        if (spared < 0 || shown_++ < spared) return;
        // Nothing is marked as offered here, so the next interstitial tries again.
        if (game().isFirstPopUpShown() || !OskelnIapService::IsInitialized()) return;
        // All three marks are set before the popup is opened, so another interstitial in the
        // meantime can't order a second one.
        game().isFirstPopUpShown(true);
        app().isNoAdsTempPopUpOffered(true);
        UserData::Instance().SetInt(OfferedKey, 1);
        opening_ = callLater(nullptr, 0, [] { CreateGamePopup(game(), "NoAdsTempPopup"); });
    }

    std::int32_t shown_ = 0;
    TimerHandle opening_;
};

}  // namespace

NoAdsTempFeature::NoAdsTempFeature() {
    // The systems go in together or not at all. The interstitial system subscribes without a check
    // of its own and relies on this one.
    if (!OskelnService::Instance().AdService) return;
    Add<NoAdsTempExecuteSystem>();
    Add<NoAdsLoadUserDataSystem>();
    Add<NoAdsShowWhenInterstitialsShownSystem>();
}
