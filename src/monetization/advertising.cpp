/*
 * Decides when an interstitial, a rewarded video, the app-open advertisement or the banner may
 * appear, and keeps the times and counters behind that. The full-screen kinds share display(),
 * which holds isShowing_ while one is up. Interstitials and app-open advertisements that succeed,
 * and videos that earn a reward, then move lastInterstitial_, from which the next pause is
 * measured. The remote switches are read once in the constructor, while areAdsDisabled_ can change
 * at run time. Init() loads the app-open advertisement that ShowAppOpenAds() waits for, and
 * Start() sets the moment from which the banner's delay counts.
 */
#include "monetization/advertising.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/scene/delayed_call.h"
#include "framework/config/framework_configs.h"
#include "framework/config/remote_config.h"
#include "framework/reports/tracking.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"

// Keys into UserData. Under a changed name, the value stored so far would no longer be found.
static constexpr const char* AdsDisabledKey = "Oskeln.Ads.AreAdsDisabled";
static constexpr const char* RewardedVideosDisabledKey = "Oskeln.Ads.AreRewardedVideosDisabled";
static constexpr const char* InterstitialsKey = "Oskeln.Ads.TotalInterstitials";
static constexpr const char* RewardedVideosKey = "Oskeln.Ads.TotalRewardedVideos";
static constexpr double SecondsWithoutBanner = 3;  // after the start
// The limits for the two attempts in ShowAppOpenAds(): the start waits for the short one, while
// the long one runs on by itself.
static constexpr double AppOpenSeconds = 1, LateAppOpenSeconds = 30;

static bool isEnabled(const char* key) { return RemoteConfig::GetInstance().GetBool(key, true); }
static double secondsSince(DateTime moment) { return (Clock::utcNow() - moment).totalSeconds(); }
static void note(std::string_view text) { logDebug("AdService", text); }

template <class E>
static std::string nameOf(E value) {
    return std::string(enumName(enumNames(value), int(value)));
}

// The first one of all comes later than the others.
static DateTime startOfAdFreeTime() {
    // In the first session the last interstitial is set into the future, so that the ordinary
    // pause ends later. With FirstAdFreeSeconds 300 and AdFreeSeconds 45 it lies 255 seconds
    // ahead, and secondsSince() reaches 45 after 300 seconds. If the first pause is the shorter
    // one, max() keeps the moment at now.
    const ScriptableAppConfig& config = *Configs::App;
    const double longer = double(config.FirstAdFreeSeconds) - config.AdFreeSeconds;
    const bool isFirst = OskelnService::Instance().IsFirstSession;
    return Clock::utcNow() + TimeSpan::ofSeconds(isFirst ? std::max(0.0, longer) : 0);
}

// A null ui is replaced by a plain IAdsUIService, so ui_ can be used without a test. Members are
// initialised in the order of their declaration: mediation_ has to come before automatic_, which
// is given its interstitial, and lastInterstitial_ before lastRewardedVideo_, which copies it.
Advertising::Advertising(std::shared_ptr<IAdsUIService> ui)
    : ui_(ui ? std::move(ui) : std::make_shared<IAdsUIService>()),
      appOpenAd_(AdKind::AppOpen, {Configs::Service->AndroidAppOpenAdUnitId}, RetryPeriods()),
      automatic_(mediation_.interstitial,
                 [this](InterstitialAdSource source) { ForceShowInterstitial({source}); }),
      areInterstitialsEnabled_(isEnabled("oskeln_interstitial_enabled")),
      areRewardedVideosEnabled_(isEnabled("oskeln_rewarded_enabled")),
      isBannerEnabled_(isEnabled("oskeln_banner_enabled")),
      areAdsDisabled_(UserData::Instance().GetBool(AdsDisabledKey)),
      lastInterstitial_(startOfAdFreeTime()),
      lastRewardedVideo_(lastInterstitial_) {
    mediation_.banner.VisibleChanged += [this](bool isVisible) { BannerVisibleChanged(isVisible); };
}

// The delayed banner call holds this, so it must not outlive the object. Cancelling ended_ wakes
// the waits of the app-open coroutines, which test their own copy before they touch a member
// again.
Advertising::~Advertising() {
    bannerSoon_.kill();
    ended_.cancel();
}

void Advertising::Init() {
    // areAdsWanted_ is true until the mediation has answered here, so before that hasAds() depends
    // on areAdsDisabled_ alone.
    areAdsWanted_ = mediation_.init();
    if (areAdsWanted_ && Configs::Service->AppOpenAdsEnabled) appOpenAd_.Load();
}

// --- what is kept ---

void Advertising::AdsDisabled(bool value) {
    UserData::Instance().SetBool(AdsDisabledKey, value);
    // The value is saved in any case, but the user property, the banner and the event follow only
    // a real change. Setting the same value twice therefore doesn't destroy or request the banner
    // again.
    if (std::exchange(areAdsDisabled_, value) == value) return;
    trackUserProperty("noads", value ? "true" : "false");
    if (value)
        mediation_.banner.Destroy();
    else
        TryShowBanner();
    AdsDisabledChanged(value);
}

bool Advertising::RewardedVideosDisabled() const {
    // Read from UserData at each call and not mirrored in a field, unlike areAdsDisabled_.
    return UserData::Instance().GetBool(RewardedVideosDisabledKey);
}

void Advertising::RewardedVideosDisabled(bool value) {
    UserData::Instance().SetBool(RewardedVideosDisabledKey, value);
}

std::int32_t Advertising::TotalInterstitials() const { return UserData::Instance().GetInt(InterstitialsKey); }
std::int32_t Advertising::TotalRewardedVideos() const {
    return UserData::Instance().GetInt(RewardedVideosKey);
}

// A counter, and what it was at the end of the first session.
static std::int32_t count(const std::string& key) {
    UserData& data = UserData::Instance();
    const std::int32_t total = data.GetInt(key) + 1;
    data.SetInt(key, total);
    // Each count of the first session overwrites the copy, and later ones leave it alone. After
    // three in the first session and one in the second, the total is 4 and the copy under key +
    // "FirstSession" is still 3.
    if (OskelnService::Instance().IsFirstSession) data.SetInt(key + "FirstSession", total);
    return total;
}

void Advertising::beginPauseAt(DateTime moment) {
    // The field changes before the event is raised, so a listener that asks LastInterstitialTime()
    // already gets the new moment.
    lastInterstitial_ = moment;
    LastInterstitialTimeChanged(moment);
}

// A payment doesn't shorten the long pause at the very beginning.
void Advertising::beginPause() { beginPauseAt(std::max(lastInterstitial_, Clock::utcNow())); }

void Advertising::countInterstitial() {
    // Unlike beginPause(), this takes the present moment even if lastInterstitial_ lies ahead. A
    // forced interstitial in the long first pause thus leaves only the ordinary pause after it.
    beginPauseAt(Clock::utcNow());
    const std::int32_t total = count(InterstitialsKey);
    // A listener that throws must not cost the coroutine that is counting here its result.
    guarded("AdService", [&] { TotalInterstitialsChanged(total); });
}

// A watched video spares the player the next interstitials, too.
void Advertising::countRewardedVideo() {
    lastRewardedVideo_ = Clock::utcNow();
    beginPauseAt(lastRewardedVideo_);
    LastRewardedVideoTimeChanged(lastRewardedVideo_);
    TotalRewardedVideosChanged(count(RewardedVideosKey));
}

// --- showing one ---

// An advertisement that the player didn't ask for comes neither over another one nor into a purchase.
bool Advertising::mayInterrupt() const {
    // Blockers and pauses are not asked here but in isInterstitialDue(). That is why a forced
    // interstitial gets past them and is still held up by these three conditions.
    return !areAdsDisabled_ && !isShowing_ && !OskelnService::Instance().AppPausedService.IsPurchasing;
}

// Exactly one answer, whatever the one who hears it does.
static Task<> answer(Task<ShowAdResult> show, std::function<void(const ShowAdResult&)> hear) {
    // Task and callback are taken by value, so the coroutine owns them: its callers drop the
    // returned task and go on at once.
    const ShowAdResult result = co_await show;
    guarded("AdService", [&] { hear(result); });
}

// One at a time. The cover lies over the game until the advertisement is gone, however that ends. One that
// greets the player doesn't wait for it.
Task<ShowAdResult> Advertising::display(FullScreenAd& ad, AdPurpose purpose) {
    ShowAdResult result;
    // Set before the first co_await, so that a second request arriving during the transition
    // already finds it.
    isShowing_ = true;
    try {
        ui_->SetLoadingAd();
        if (&ad != &appOpenAd_) co_await ui_->Transition();
        result = co_await ad.Show(std::move(purpose));
    } catch (...) {
        // The result keeps its defaults then, and the callers treat it like an advertisement that
        // was not shown.
        reportException("AdService");
    }
    // Reached after an exception, too. If the flag stayed set, no further full-screen
    // advertisement could be shown.
    isShowing_ = false;
    guarded("AdService", [&] { ui_->SetLoadingAdComplete(); });
    co_return result;
}

// --- interstitials ---

// From some level on, the game has pauses of its own.
static bool isPacedByLevel() {
    const std::int32_t start = Configs::DynamicInterstitial->StartLevel;
    GameContext& game = Contexts::sharedInstance().game;
    // The level being played is one more than those completed: with StartLevel 10, nine completed
    // levels are enough. Without the component the count is 0, so StartLevel 1 applies from the
    // beginning.
    return start >= 1 && (game.hasCompletedLevels() ? game.completedLevels().Value : 0) + 1 >= start;
}

// Skipped advertisements are not counted, so AdFreeSkips has one effect: 0 switches the pauses off.
std::string Advertising::GetAdTrigger() const {
    // Generic because the two configs are different types that share the names of these fields.
    const auto triggerOf = [this](const auto& pauses) {
        // Negative while lastInterstitial_ lies in the future, which keeps the player spared. With
        // AdFreeSeconds 45 and AdFreeSkips 5, 50 seconds give "seconds" and 10 give none; with
        // AdFreeSkips 0, 10 seconds give "skips".
        const bool isTime = secondsSince(lastInterstitial_) >= pauses.AdFreeSeconds;
        if (pauses.AdFreeSkips <= 0) return isTime ? "seconds + skips" : "skips";
        return isTime ? "seconds" : "";
    };
    return isPacedByLevel() ? triggerOf(*Configs::DynamicInterstitial) : triggerOf(*Configs::App);
}

bool Advertising::isInterstitialDue() {
    const bool isByLevel = isPacedByLevel();
    // The last state is remembered only to log the switch between the two configs once, which is
    // why this method isn't const.
    if (std::exchange(isPacedByLevel_, isByLevel) != isByLevel)
        logInfo("AdService", format("Dynamic Interstitial Config active: {0}", isByLevel));
    return !AreAdsBlocked() && !GetAdTrigger().empty();
}

Task<ShowAdResult> Advertising::showInterstitial(InterAdCallParameters parameters, bool isForced) {
    // isInterstitialDue() stands on the left so that it runs for a forced one, too, and notes a
    // change of config.
    const bool isDue = isInterstitialDue() || isForced;
    if (!mayInterrupt() || !areInterstitialsEnabled_ || !mediation_.interstitial.checkReady()) {
        note(format("ShowInterstitial - Cannot show interstitial. Ads disabled: {0}, inters enabled: {1}",
                    areAdsDisabled_, areInterstitialsEnabled_));
        co_return ShowAdResult();
    }
    if (!isDue) {
        note("ShowInterstitial - skip");
        co_return ShowAdResult();
    }
    const ShowAdResult result =
        co_await display(mediation_.interstitial, {parameters.Call.AdLocation, nameOf(parameters.AdSource)});
    // A failed one neither counts nor starts a pause, so the next request may try again at once.
    if (result.Success) countInterstitial();
    co_return result;
}

Task<ShowAdResult> Advertising::ShowInterstitial(InterAdCallParameters parameters) {
    return showInterstitial(std::move(parameters), false);
}

Task<ShowAdResult> Advertising::ForceShowInterstitial(InterAdCallParameters parameters) {
    return showInterstitial(std::move(parameters), true);
}

void Advertising::ShowInterstitial(const AdCallParameters& parameters,
                                   std::function<void(AdInterstitialResult)> onComplete) {
    // Refusals reach onComplete as well, with Success false, because showInterstitial() returns a
    // result on every path.
    answer(ShowInterstitial({.Call = parameters}), [=](const ShowAdResult& result) {
        if (onComplete) onComplete({result.Success});
    });
}

// --- rewarded videos ---

Task<ShowAdResult> Advertising::ShowRewardedVideo(RvAdCallParameters parameters) {
    // With videos switched off, the reward is granted without one. Nothing is counted or reported,
    // and no pause begins.
    if (!areRewardedVideosEnabled_ || RewardedVideosDisabled())
        co_return ShowAdResult{.Success = true, .Rewarded = true};
    // The player asked for this one, so neither areAdsDisabled_ nor blockers nor pauses are
    // consulted. A request during another advertisement fails without the popup.
    if (isShowing_) co_return ShowAdResult();
    ShowAdResult result;
    // If no video is ready, the result stays a failure and runs on to the popup below.
    if (mediation_.rewardedVideo.checkReady()) {
        const Params item = Params::New().Set("item", parameters.Item);
        Vimbel::Event("rw_ad_tapped", parameters.Level, item);
        result = co_await display(mediation_.rewardedVideo,
                                  {parameters.Call.AdLocation, nameOf(parameters.AdSource),
                                   nameOf(parameters.AdCategory), parameters.Item});
        if (!result.Success) Vimbel::Event("rw_ad_failed", parameters.Level, item);
    }
    note(format("DisplayRewardedVideo - Success: {0}, Rewarded: {1}", result.Success, result.Rewarded));
    if (!result.Success) guarded("AdService", [&] { ui_->ShowNoAdsAvailablePopup(); });
    // Success alone isn't enough: a video that was shown but earned no reward is not counted and
    // doesn't put off the next interstitial.
    if (result.Rewarded) {
        if (!parameters.Item.empty()) parameters.BaseParams.Set("item", parameters.Item);
        Vimbel::Event("rw_ad_completed", parameters.Level, parameters.BaseParams);
        countRewardedVideo();
    }
    co_return result;
}

void Advertising::ShowRewardedVideo(const AdCallParameters& parameters,
                                    std::function<void(bool)> onRewardedVideo,
                                    std::function<void()> onRewardedVideoFailed) {
    answer(ShowRewardedVideo({.Call = parameters}), [=](const ShowAdResult& result) {
        // One of the two callbacks at most is called. A video shown without a reward still goes to
        // onRewardedVideo, with false.
        if (result.Success && onRewardedVideo) onRewardedVideo(result.Rewarded);
        if (!result.Success && onRewardedVideoFailed) onRewardedVideoFailed();
    });
}

// --- on opening the game, and on coming back ---

double Advertising::secondsUntilAppOpenAds() const {
    // Positive while the time after the installation lasts: with a setting of 3600 and an
    // installation 600 seconds ago, 3000 are left. Zero or less means that it is over.
    return Configs::Service->AppOpenAdsInitialAdFreeSeconds -
           secondsSince(OskelnService::Instance().AppInstall);
}

// The start waits only as long as there is hope of one, and never for its end. Where it shall not wait, it
// shows none, however fast one may load.
Task<> Advertising::ShowAppOpenAds() {
    const ScriptableServiceConfig& config = *Configs::Service;
    OskelnService& service = OskelnService::Instance();
    if (areAdsDisabled_) co_return note("Ignore AppOpenAd. Ads are disabled");
    if (service.IsFirstSession) co_return note("Ignore AppOpenAd during first session.");
    if (!config.AppOpenAdsEnabled) co_return note("AppOpenAds are disabled");
    // Added only after the three refusals above, but before the tests for waiting. A start that
    // shows nothing can therefore still be followed by an advertisement on coming back.
    handlers_.add(service.AppPausedService.PauseChanged, &Advertising::OnPauseChanged);
    pauseStart_ = Clock::utcNow();
    if (secondsUntilAppOpenAds() > 0 || config.AppOpenMaxAdLoadingWaitTime <= 0) co_return;

    // A copy, because the object and its ended_ may be gone when the coroutine resumes.
    const Cancellation ended = ended_;
    const double end = Clock::monotonicSeconds() + config.AppOpenMaxAdLoadingWaitTime;
    // Ends on success, on failure and when time is up, so the outcome has to be asked for
    // afterwards.
    co_await Wait::until([=, this] { return !appOpenAd_.isLoading() || Clock::monotonicSeconds() >= end; },
                         ended);
    if (ended.isCancelled()) co_return;
    if (!appOpenAd_.IsLoaded())
        co_return note(format("AppOpen Ad couldn't load under {0}s", config.AppOpenMaxAdLoadingWaitTime));
    // The short attempt is awaited. Only if it returns false does the long one start, and nobody
    // waits for that, so the start goes on.
    if (!co_await TryShowAppOpenAd(AppOpenSeconds, ended) && !ended.isCancelled())
        TryShowAppOpenAd(LateAppOpenSeconds, ended);
}

Task<bool> Advertising::TryShowAppOpenAd(double maxWaitSeconds, Cancellation ended) {
    const double end = Clock::monotonicSeconds() + maxWaitSeconds;
    co_await Wait::until([=, this] { return appOpenAd_.isReady() || Clock::monotonicSeconds() >= end; },
                         ended);
    // Cancellation is tested first, since appOpenAd_ belongs to an object that may no longer
    // exist.
    if (ended.isCancelled() || !appOpenAd_.isReady()) co_return false;
    if (GameStateService::Instance().IsGameReady())
        note("AppOpen Ad is ready but game is already loaded...");
    else
        ShowAppOpenAd("loading");
    // True means that the matter is settled, not that an advertisement was shown: a game that is
    // already loaded needs no second attempt either.
    co_return true;
}

Task<> Advertising::ShowAppOpenAd(std::string location) {
    // Tested here again because OnPauseChanged() comes here without passing the test in
    // ShowAppOpenAds().
    if (const double seconds = secondsUntilAppOpenAds(); seconds > 0)
        co_return note(format("Skipping AppOpen Ad until {0} more seconds are passed.", seconds));
    if (!mayInterrupt() || !appOpenAd_.checkReady()) {
        co_return note(format("ShowAppOpenAd: Cannot show AppOpen ad. Ads disabled? {0}; AdReady? {1}",
                              areAdsDisabled_, appOpenAd_.isReady()));
    }
    Vimbel::Event("app_open_ad_started");
    const ShowAdResult result = co_await display(appOpenAd_, {std::move(location)});
    if (!result.Success)
        co_return Vimbel::Event("app_open_ad_error", -1, Params::New().Set("error", result.Message));
    Vimbel::Event("app_open_ad_completed");
    // An app-open advertisement counts as an interstitial: it raises the same total and starts the
    // same pause.
    countInterstitial();
}

// A player who was away for long is greeted with an advertisement, unless one or the store sent him away.
void Advertising::OnPauseChanged(bool isPaused) {
    if (isPaused) {
        const AppPausedService& pause = OskelnService::Instance().AppPausedService;
        pauseStart_ = Clock::utcNow();
        // Recorded on leaving, because what matters is what was going on at that moment and not on
        // the return.
        wasSentAway_ = pause.IsShowingAd() || pause.IsPurchasing;
    } else if (!wasSentAway_ && secondsSince(pauseStart_) >= Configs::Service->AppOpenAdsMinAppPauseSeconds) {
        ShowAppOpenAd("app_resume");
    }
}

// --- the banner ---

void Advertising::Start() {
    startTime_ = Clock::monotonicSeconds();
    handlers_.add(GameStateService::Instance().ReadyChanged, &Advertising::OnGameReadyChanged);
    // The game may have become ready before the handler was added, and then no event would tell of
    // it. If it isn't ready yet, this call does nothing.
    OnGameReadyChanged(GameStateService::Instance().IsGameReady());
}

void Advertising::OnGameReadyChanged(bool isReady) {
    if (!isReady) return;
    // Ready 1.2 seconds after Start() leaves 1.8 to wait; ready after 5 seconds would give -2,
    // which max() turns into 0.
    const double wait = startTime_ + SecondsWithoutBanner - Clock::monotonicSeconds();
    bannerSoon_ = callLater(nullptr, float(std::max(0.0, wait)), [this] { TryShowBanner(); }).realTime();
}

void Advertising::TryShowBanner() {
    // Asked when the delay is over, since either may have changed meanwhile, and
    // AdsDisabled(false) comes here without any delay.
    if (areAdsDisabled_ || !GameStateService::Instance().IsGameReady())
        return note("TryShowBanner - Ignore because ads are disabled");
    if (isBannerEnabled_) mediation_.banner.Show();
}
