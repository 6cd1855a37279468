#include "monetization/auto_interstitials.h"

#include "engine/clock.h"
#include "engine/delayed_call.h"
#include "framework/config_catalog.h"
#include "monetization/advertising.h"
#include "publisher/monitoring_utils.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"

static const AutoInterstitialsConfig& config() { return ConfigCatalog::Get<AutoInterstitialsConfig>(); }
static int currentLevel() { return MonitoringUtils::Instance().GetCurrentLevel().level; }

AutoInterstitials::AutoInterstitials(Advertising& ads) : ads_(ads) {
    const VimbelCore* core = VimbelCore::Instance();
    const double played = core ? double(core->timeSpend / 1000) : 0;
    firstTime_ = Clock::monotonicSeconds() + std::max(0.0, config().FirstDelay - played);
    if (!config().Enabled || (core && core->CheckAdFreePeriod())) return;
    if (config().Logic == "incremental")
        showInRhythm(float(config().FirstAfterStart));
    else if (config().Logic == "level_based")
        Vimbel::OnLevelCompleted() += {this, &AutoInterstitials::OnLevelCompleted};
}

AutoInterstitials::~AutoInterstitials() {
    Vimbel::OnLevelCompleted() -= {this, &AutoInterstitials::OnLevelCompleted};
    next_.kill();
}

void AutoInterstitials::whenShown() {
    lastTime_ = Clock::monotonicSeconds();
    lastLevel_ = currentLevel();
}

bool AutoInterstitials::isTimeReady() const {
    const double now = Clock::monotonicSeconds();
    return now >= firstTime_ && now - lastTime_ > config().Interval - 1;
}

bool AutoInterstitials::isLevelReady(int level) const {
    const int first = config().FirstLevel, frequency = config().LevelFrequency;
    return Clock::monotonicSeconds() >= firstTime_ && (first < 0 || level > first) &&
           (frequency < 0 || level - lastLevel_ >= frequency);
}

void AutoInterstitials::OnLevelCompleted() {
    const bool isLevel = isLevelReady(currentLevel()), isTime = isTimeReady();
    if (isLevel && isTime) {
        Vimbel::Event("InterstitialEvent_ShowCalled", currentLevel());
        return ads_.ForceShowInterstitial({"auto", "level_complete"}, {});
    }
    Vimbel::Event("InterstitialEvent_NotShowCalled", currentLevel(),
                  Params::New()
                      .Set("is_level_ready", isLevel ? "True" : "False")
                      .Set("is_timer_ready", isTime ? "True" : "False"));
}

void AutoInterstitials::showInRhythm(float seconds) {
    next_ = callLater(nullptr, seconds, [this] {
        if (isTimeReady()) ads_.ForceShowInterstitial({"auto", "rhythm"}, {});
        showInRhythm(float(std::max(1, config().Interval)));
    });
}
