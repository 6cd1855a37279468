#include "monetization/full_screen_ad.h"

#include "engine/delayed_call.h"

// An advertisement that was asked for and doesn't appear must not keep the game waiting.
static constexpr float DisplayPatienceSeconds = 10;

FullScreenAd::FullScreenAd(AdKind kind, std::vector<std::string> units, RetryPeriods retries)
    : kind_(kind), units_(std::move(units)), retries_(std::move(retries)), reports_(kind) {
    AdEvents& events = AdMediation::events(kind);
    events.loaded += {this, &FullScreenAd::whenLoaded};
    events.loadFailed += {this, &FullScreenAd::whenLoadFailed};
    events.displayed += {this, &FullScreenAd::whenDisplayed};
    events.paid += {this, &FullScreenAd::whenPaid};
    events.clicked += {this, &FullScreenAd::whenClicked};
    events.rewarded += {this, &FullScreenAd::whenRewarded};
    events.hidden += {this, &FullScreenAd::whenHidden};
    events.displayFailed += {this, &FullScreenAd::whenDisplayFailed};
}

FullScreenAd::~FullScreenAd() {
    AdEvents& events = AdMediation::events(kind_);
    events.loaded -= {this, &FullScreenAd::whenLoaded};
    events.loadFailed -= {this, &FullScreenAd::whenLoadFailed};
    events.displayed -= {this, &FullScreenAd::whenDisplayed};
    events.paid -= {this, &FullScreenAd::whenPaid};
    events.clicked -= {this, &FullScreenAd::whenClicked};
    events.rewarded -= {this, &FullScreenAd::whenRewarded};
    events.hidden -= {this, &FullScreenAd::whenHidden};
    events.displayFailed -= {this, &FullScreenAd::whenDisplayFailed};
    retry_.kill();
    patience_.kill();
}

const std::string* FullScreenAd::bestLoaded() const {
    const auto found = std::find_if(units_.begin(), units_.end(), &AdMediation::isReady);
    return found == units_.end() ? nullptr : &*found;
}

std::size_t FullScreenAd::indexOf(const std::string& unit) const {
    return std::size_t(std::find(units_.begin(), units_.end(), unit) - units_.begin());
}

void FullScreenAd::request(std::size_t unit) {
    const std::string& name = units_[unit % units_.size()];
    isLoading_ = true;
    if (units_.size() > 1 && name == units_[0]) reports_.beginCycle();
    reports_.tell(AdStep::Requested, {.unit = name});
    AdMediation::load(kind_, name);
}

void FullScreenAd::whenLoaded(const AdFacts& ad) {
    isLoading_ = false;
    retries_.restart();
    reports_.tell(AdStep::Loaded, ad);
    if (const std::size_t next = indexOf(ad.unit) + 1; next < units_.size()) request(next);
}

void FullScreenAd::whenLoadFailed(const std::string& unit, const AdFailure& failure) {
    isLoading_ = false;
    logInfo("FullScreenAd", unit + " didn't load: " + failure.message);
    reports_.tell(AdStep::LoadFailed, {.unit = unit}, failure);
    retry_.kill();
    retry_ = callLater(nullptr, retries_.next(), [this, next = indexOf(unit) + 1] { request(next); });
    retry_.realTime();
}

Task<ShowAdResult> FullScreenAd::Show(std::string placement) {
    const std::string* unit = bestLoaded();
    if (unit) reports_.tell(AdStep::ShowCalled, {.unit = *unit});
    if (!unit || !AdMediation::show(kind_, *unit, placement)) {
        return ShowAdResult{.Message = "There is nothing to show"};
    }
    patience_ =
        callLater(nullptr, DisplayPatienceSeconds, [this] { finish({.Message = "It never appeared"}); });
    patience_.realTime();
    return showing_.emplace().task();
}

void FullScreenAd::finish(ShowAdResult result) {
    patience_.kill();
    if (const auto showing = std::exchange(showing_, std::nullopt)) showing->set(std::move(result));
}

void FullScreenAd::whenDisplayed(const AdFacts& ad) {
    patience_.kill();
    isRewarded_ = false;
    reports_.tell(AdStep::Displayed, ad);
}

void FullScreenAd::whenRewarded(const AdFacts& ad) {
    isRewarded_ = true;
    reports_.tell(AdStep::Rewarded, ad);
}

// The report comes before the next request, which makes another placement of the unit.
void FullScreenAd::whenHidden(const AdFacts& ad) {
    reports_.tell(AdStep::Hidden, ad);
    finish({.Success = true, .Rewarded = isRewarded_});
    Load();
}

// The best unit has just proved useless, so the second best gets its chance.
void FullScreenAd::whenDisplayFailed(const AdFailure& failure, const AdFacts& ad) {
    reports_.tell(AdStep::DisplayFailed, ad, failure);
    finish({.Message = failure.message});
    request(indexOf(ad.unit) == 0 ? 1 : 0);
}
