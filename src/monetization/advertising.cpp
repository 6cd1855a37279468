#include "monetization/advertising.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/delayed_call.h"
#include "framework/configs.h"
#include "framework/framework_configs.h"
#include "framework/oskeln_service.h"
#include "framework/user_data.h"
#include "monetization/mediation.h"
#include "monetization/tracking.h"
#include "publisher/remote_config.h"
#include "publisher/vimbel.h"

static constexpr const char* AdsDisabledKey = "Oskeln.Ads.AreAdsDisabled";
static constexpr const char* RewardedVideosDisabledKey = "Oskeln.Ads.AreRewardedVideosDisabled";
static constexpr double SecondsWithoutBanner = 3;  // after the start

static bool isEnabled(const char* key) { return RemoteConfig::GetInstance().GetBool(key, true); }

// The first one of all comes later than the others.
static DateTime startOfAdFreeTime() {
    const ScriptableAppConfig& config = *Configs::App;
    const int longer = config.FirstAdFreeSeconds - config.AdFreeSeconds;
    const bool isFirst = OskelnService::Instance().IsFirstSession;
    return Clock::utcNow() + TimeSpan::ofSeconds(isFirst ? std::max(0, longer) : 0);
}

Advertising::Advertising(std::shared_ptr<IAdsUIService> ui)
    : ui_(ui ? std::move(ui) : std::make_shared<IAdsUIService>()),
      interstitial_(AdKind::Interstitial, interstitialUnits(), retryPeriods()),
      rewardedVideo_(AdKind::Rewarded, rewardedVideoUnits(), retryPeriods()),
      appOpenAd_(AdKind::AppOpen, {Configs::Service->AndroidAppOpenAdUnitId}, retryPeriods()),
      banner_(bannerUnit(), retryPeriods()),
      areInterstitialsEnabled_(isEnabled("oskeln_interstitial_enabled")),
      areRewardedVideosEnabled_(isEnabled("oskeln_rewarded_enabled")),
      isBannerEnabled_(isEnabled("oskeln_banner_enabled")),
      areAdsDisabled_(UserData::Instance().GetBool(AdsDisabledKey)),
      lastInterstitial_(startOfAdFreeTime()) {
    banner_.VisibleChanged += {this, &Advertising::OnBannerVisibleChanged};
    interstitial_.Load();
    rewardedVideo_.Load();
    if (Configs::Service->AppOpenAdsEnabled) appOpenAd_.Load();
}

Advertising::~Advertising() {
    OskelnService::Instance().AppPausedService.PauseChanged -= {this, &Advertising::OnPauseChanged};
    GameStateService::Instance().ReadyChanged -= {this, &Advertising::OnGameReadyChanged};
    bannerSoon_.kill();
}

void Advertising::AdsDisabled(bool value) {
    UserData::Instance().SetBool(AdsDisabledKey, value);
    if (std::exchange(areAdsDisabled_, value) == value) return;
    trackUserProperty("noads", value ? "true" : "false");
    if (value)
        banner_.Destroy();
    else
        showBanner();
    AdsDisabledChanged(value);
}

void Advertising::RewardedVideosDisabled(bool value) {
    UserData::Instance().SetBool(RewardedVideosDisabledKey, value);
}

// --- showing one ---

// Exactly one answer, whatever the one who hears it does.
static Task<> answer(Task<ShowAdResult> show, std::function<void(const ShowAdResult&)> hear) {
    const ShowAdResult result = co_await show;
    guarded("AdService", [&] { hear(result); });
}

// One at a time. The cover lies over the game until the advertisement is gone, however that ends.
Task<ShowAdResult> Advertising::display(FullScreenAd& ad, AdCallParameters parameters) {
    ShowAdResult result;
    isShowing_ = true;
    try {
        ui_->SetLoadingAd();
        co_await ui_->Transition();
        result = co_await ad.Show(parameters.AdLocation);
    } catch (...) {
        reportException("AdService");
    }
    isShowing_ = false;
    guarded("AdService", [&] { ui_->SetLoadingAdComplete(); });
    co_return result;
}

// A counter, and what it was at the end of the first session.
static std::int32_t count(const std::string& key) {
    UserData& data = UserData::Instance();
    const std::int32_t total = data.GetInt(key) + 1;
    data.SetInt(key, total);
    if (OskelnService::Instance().IsFirstSession) data.SetInt(key + "FirstSession", total);
    return total;
}

void Advertising::countInterstitial() {
    lastInterstitial_ = Clock::utcNow();
    auto_.whenShown();
    const std::int32_t total = count("Oskeln.Ads.TotalInterstitials");
    guarded("AdService", [&] { TotalInterstitialsChanged(total); });
}

// From some level on, the game has pauses of its own.
static bool isPacedByLevel() {
    const std::int32_t start = Configs::DynamicInterstitial->StartLevel;
    GameContext& game = Contexts::sharedInstance().game;
    return start >= 1 && (game.hasCompletedLevels() ? game.completedLevels().Value : 0) + 1 >= start;
}

// Nobody counts the chances that were let pass, so AdFreeSkips only switches the pauses off when it is 0.
bool Advertising::isInterstitialDue() {
    const bool isByLevel = isPacedByLevel();
    if (std::exchange(isPacedByLevel_, isByLevel) != isByLevel)
        logInfo("AdService",
                std::string("Dynamic Interstitial Config active: ") + (isByLevel ? "True" : "False"));
    const auto isDue = [this](const auto& pauses) {
        const double elapsed = (Clock::utcNow() - lastInterstitial_).totalSeconds();
        return elapsed >= pauses.AdFreeSeconds || pauses.AdFreeSkips <= 0;
    };
    return blockers_.empty() && (isByLevel ? isDue(*Configs::DynamicInterstitial) : isDue(*Configs::App));
}

Task<ShowAdResult> Advertising::showInterstitial(AdCallParameters parameters, bool isForced) {
    if (isShowing_ || areAdsDisabled_ || !areInterstitialsEnabled_) co_return ShowAdResult();
    if (!interstitial_.IsReady()) co_return ShowAdResult();
    if (!isForced && !isInterstitialDue()) co_return ShowAdResult();
    const ShowAdResult result = co_await display(interstitial_, std::move(parameters));
    if (result.Success) countInterstitial();
    co_return result;
}

static std::function<void(const ShowAdResult&)> hearing(std::function<void(AdInterstitialResult)> call) {
    return [call = std::move(call)](const ShowAdResult& result) {
        if (call) call({result.Success});
    };
}

void Advertising::ShowInterstitial(const AdCallParameters& parameters,
                                   std::function<void(AdInterstitialResult)> onComplete) {
    answer(showInterstitial(parameters, false), hearing(std::move(onComplete)));
}

void Advertising::ForceShowInterstitial(const AdCallParameters& parameters,
                                        std::function<void(AdInterstitialResult)> onComplete) {
    answer(showInterstitial(parameters, true), hearing(std::move(onComplete)));
}

// A watched video spares the player the next interstitials, too.
Task<ShowAdResult> Advertising::showRewardedVideo(AdCallParameters parameters) {
    if (!areRewardedVideosEnabled_ || UserData::Instance().GetBool(RewardedVideosDisabledKey)) {
        co_return ShowAdResult{.Success = true, .Rewarded = true};
    }
    if (isShowing_) co_return ShowAdResult();
    ShowAdResult result;
    if (rewardedVideo_.IsReady()) {
        Vimbel::Event("rw_ad_tapped");
        result = co_await display(rewardedVideo_, std::move(parameters));
        if (!result.Success) Vimbel::Event("rw_ad_failed");
    }
    if (!result.Success) guarded("AdService", [&] { ui_->ShowNoAdsAvailablePopup(); });
    if (result.Rewarded) {
        Vimbel::Event("rw_ad_completed");
        lastInterstitial_ = Clock::utcNow();
        count("Oskeln.Ads.TotalRewardedVideos");
    }
    co_return result;
}

void Advertising::ShowRewardedVideo(const AdCallParameters& parameters,
                                    std::function<void(bool)> onRewardedVideo,
                                    std::function<void()> onRewardedVideoFailed) {
    answer(showRewardedVideo(parameters), [=](const ShowAdResult& result) {
        if (result.Success && onRewardedVideo) onRewardedVideo(result.Rewarded);
        if (!result.Success && onRewardedVideoFailed) onRewardedVideoFailed();
    });
}

// --- on opening the game, and on coming back ---

bool Advertising::isAppOpenAdDue() const {
    const double age = (Clock::utcNow() - OskelnService::Instance().AppInstall).totalSeconds();
    return !areAdsDisabled_ && age >= Configs::Service->AppOpenAdsInitialAdFreeSeconds;
}

Task<ShowAdResult> Advertising::showAppOpenAd(AdCallParameters parameters) {
    if (isShowing_ || !isAppOpenAdDue() || !appOpenAd_.IsReady()) co_return ShowAdResult();
    Vimbel::Event("app_open_ad_started");
    const ShowAdResult result = co_await display(appOpenAd_, std::move(parameters));
    if (result.Success) {
        Vimbel::Event("app_open_ad_completed");
        countInterstitial();
    } else {
        Vimbel::Event("app_open_ad_error", -1, Params::New().Set("error", result.Message));
    }
    co_return result;
}

Task<> Advertising::ShowAppOpenAds() {
    const ScriptableServiceConfig& config = *Configs::Service;
    OskelnService& service = OskelnService::Instance();
    if (areAdsDisabled_ || service.IsFirstSession || !config.AppOpenAdsEnabled) co_return;
    service.AppPausedService.PauseChanged += {this, &Advertising::OnPauseChanged};
    if (!isAppOpenAdDue()) co_return;
    const double end = Clock::monotonicSeconds() + config.AppOpenMaxAdLoadingWaitTime;
    co_await Wait::until([=, this] { return !appOpenAd_.IsLoading() || Clock::monotonicSeconds() >= end; });
    if (!GameStateService::Instance().IsGameReady()) showAppOpenAd({"app_open_ads", "loading", ""});
}

// Whoever was away for long is greeted with one, unless it was an advertisement that sent him away.
void Advertising::OnPauseChanged(bool isPaused) {
    if (isPaused) {
        pauseStart_ = Clock::utcNow();
        isPausedByAd_ = OskelnService::Instance().AppPausedService.IsShowingAd();
        return;
    }
    const double seconds = (Clock::utcNow() - pauseStart_).totalSeconds();
    if (isPausedByAd_ || seconds < Configs::Service->AppOpenAdsMinAppPauseSeconds) return;
    showAppOpenAd({"app_open_ads", "app_resume", ""});
}

// --- the banner ---

void Advertising::Start() {
    startTime_ = Clock::monotonicSeconds();
    GameStateService::Instance().ReadyChanged += {this, &Advertising::OnGameReadyChanged};
    OnGameReadyChanged(GameStateService::Instance().IsGameReady());
}

void Advertising::OnGameReadyChanged(bool isReady) {
    if (!isReady) return;
    const double wait = startTime_ + SecondsWithoutBanner - Clock::monotonicSeconds();
    bannerSoon_.kill();
    bannerSoon_ = callLater(nullptr, float(std::max(0.0, wait)), [this] { showBanner(); });
    bannerSoon_.realTime();
}

void Advertising::showBanner() {
    if (!areAdsDisabled_ && isBannerEnabled_ && GameStateService::Instance().IsGameReady()) banner_.Show();
}
