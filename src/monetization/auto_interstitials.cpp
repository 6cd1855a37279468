/*
 * Requests interstitials through a callback, either after completed levels or on a repeating
 * timer. The constructor chooses by the config's Logic, and any other text there starts neither.
 * Both ways respect firstTime_ and the time of the last display, which whenDisplayed() also
 * updates for interstitials requested elsewhere.
 */
#include "monetization/auto_interstitials.h"

#include "engine/base/clock.h"
#include "engine/scene/delayed_call.h"
#include "framework/config/config_catalog.h"
#include "monetization/full_screen_ad.h"
#include "publisher/monitoring_utils.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static const AutoInterstitialsConfig& config() { return ConfigCatalog::Get<AutoInterstitialsConfig>(); }
static int currentLevel() { return MonitoringUtils::Instance().GetCurrentLevel().level; }
static double now() { return Clock::unscaledTime(); }
static void logLocked() { VimbelLog::Log("AUTO-SHOW", "LOCKED on ShowInterstitial"); }

bool AutoInterstitialsConfig::sparesPlayer() const {
    const VimbelCore* core = VimbelCore::Instance();
    // Without the core there is nothing to ask, and the player is not spared.
    return Enabled && core && core->CheckAdFreePeriod();
}

float secondsOfPlayUntil(std::int32_t total) {
    const VimbelCore* core = VimbelCore::Instance();
    // With a total of 1200 and a timeSpend of 300000, 900 seconds are missing. Without the core
    // the whole total is.
    return float(std::max<std::int64_t>(0, total - (core ? core->timeSpend / 1000 : 0)));
}

AutoInterstitials::AutoInterstitials(FullScreenAd& interstitial, Show show)
    : interstitial_(interstitial),
      show_(std::move(show)),
      firstTime_(now() + secondsOfPlayUntil(config().FirstDelay)) {
    // Decided once: nothing is subscribed or scheduled then, and no later change of config starts
    // it.
    if (!config().Enabled || config().sparesPlayer()) return;
    VimbelLog::Log("AUTO-SHOW", "Initializing Auto-Show Interstitials");
    handlers_.add(interstitial_.Displayed, &AutoInterstitials::whenDisplayed);
    if (config().Logic == "incremental")
        showInRhythm(float(config().FirstAfterStart));
    else if (config().Logic == "level_based")
        handlers_.add(Vimbel::OnLevelCompleted(), &AutoInterstitials::OnLevelCompleted);
}

void AutoInterstitials::whenDisplayed() {
    lastTime_ = now();
    lastLevel_ = currentLevel();
}

// Less than a whole second of the interval is none.
bool AutoInterstitials::isTimeReady() const {
    // With an Interval of 30, 29.5 seconds are enough and 29 are not. Before the first display
    // only firstTime_ counts.
    return now() >= firstTime_ && (!lastTime_ || now() - *lastTime_ > config().Interval - 1);
}

bool AutoInterstitials::isLevelReady(int level) const {
    const int first = config().FirstLevel, frequency = config().LevelFrequency;
    // With FirstLevel 1 and LevelFrequency 2, level 2 is the first to pass; after a display at
    // level 2, level 4 is the next.
    return now() >= firstTime_ && (first < 0 || level > first) &&
           (frequency < 0 || level - lastLevel_ >= frequency);
}

void AutoInterstitials::OnLevelCompleted() {
    // Both are worked out even if the first fails, because a refusal reports the two separately.
    const bool isLevel = isLevelReady(currentLevel()), isTime = isTimeReady();
    Params facts = Params::New()
                       .Set("time_since_last_time_ad_displayed", lastTime_ ? now() - *lastTime_ : 0)
                       .Set("added_time_value", 0)
                       .Set("last_displayed_ad_time", lastTime_.value_or(0))
                       .Set("is_interstitial_ready", int(interstitial_.isReady()));
    if (isLevel && isTime) {
        show_(InterstitialAdSource::LevelComplete);
        return Vimbel::Event("InterstitialEvent_ShowCalled", currentLevel(), facts);
    }
    logLocked();
    facts.Set("is_level_ready", toText(isLevel)).Set("is_timer_ready", toText(isTime));
    Vimbel::Event("InterstitialEvent_NotShowCalled", currentLevel(), facts);
}

void AutoInterstitials::showInRhythm(float seconds) {
    constexpr std::int32_t ShortestInterval = 10;  // a faster rhythm would leave no time to play
    if (config().Interval < ShortestInterval) return;
    next_ = callLater(nullptr, seconds, [this] {
        if (isTimeReady())
            show_(InterstitialAdSource::Other);
        else
            logLocked();
        // Goes on whether or not one was requested, so a missed turn waits for another whole
        // Interval.
        showInRhythm(float(config().Interval));
    });
}
