/*
 * Loads, shows and reports one kind of full-screen advertisement, driven by the mediation's
 * events. A request marks its unit in loading_ until whenLoaded or whenLoadFailed clears it, and
 * each outcome decides which unit is asked for next. Show leaves a completion in showing_, which
 * finish resolves when the ad is hidden, fails or runs out of patience.
 */
#include "monetization/full_screen_ad.h"

#include "engine/scene/delayed_call.h"

// An advertisement that was asked for and doesn't appear must not keep the game waiting. Once it has been
// given up it mustn't appear either, as nobody would hear of its end.
static constexpr float DisplayPatienceSeconds = 10;

FullScreenAd::FullScreenAd(AdKind kind, std::vector<std::string> units, const RetryPeriods& retries,
                           std::string prebidSlot)
    : kind_(kind),
      units_(std::move(units)),
      retries_(retries),
      prebidSlot_(std::move(prebidSlot)),
      reports_(kind) {
    AdEvents& events = AdMediation::events(kind);
    handlers_.add(events.loaded, &FullScreenAd::whenLoaded);
    handlers_.add(events.loadFailed, &FullScreenAd::whenLoadFailed);
    handlers_.add(events.displayed, &FullScreenAd::whenDisplayed);
    handlers_.add(events.paid, &FullScreenAd::whenPaid);
    handlers_.add(events.clicked, &FullScreenAd::whenClicked);
    handlers_.add(events.rewarded, &FullScreenAd::whenRewarded);
    handlers_.add(events.hidden, &FullScreenAd::whenHidden);
    handlers_.add(events.displayFailed, &FullScreenAd::whenDisplayFailed);
}

// Asks the mediation afresh, since isLoaded_ may be out of date. The pointer goes into units_,
// which is const, so it stays good as long as this object.
const std::string* FullScreenAd::bestLoaded() const {
    const auto found = std::find_if(units_.begin(), units_.end(), &AdMediation::isReady);
    return found == units_.end() ? nullptr : &*found;
}

// A unit that isn't ours gives units_.size(), one past the last index.
std::size_t FullScreenAd::indexOf(const std::string& unit) const {
    return std::size_t(std::find(units_.begin(), units_.end(), unit) - units_.begin());
}

// --- loading ---

void FullScreenAd::request(std::size_t index) {
    // The index may run past the end and wraps: with three units, a failure of the last asks for
    // 3, which is unit 0. The list must not be empty, as its size is the divisor.
    const std::string& unit = units_[index % units_.size()];
    if (unit.empty()) return logWarning("FullScreenAd", "Can't load an empty AppOpen Ad Unit id");
    // A unit already under way isn't asked for twice, so overlapping chains of requests are
    // harmless here.
    if (!loading_.insert(unit).second) return;
    if (units_.size() > 1 && unit == units_[0]) reports_.beginCycle();
    reports_.tell(AdStep::Requested, {.unit = unit});
    // The slot is emptied as it is handed over. The callback holds copies of kind and unit and
    // doesn't touch this object.
    afterPrebid(std::exchange(prebidSlot_, ""), unit,
                [kind = kind_, unit] { AdMediation::load(kind, unit); });
}

void FullScreenAd::whenLoaded(const AdFacts& ad) {
    loading_.erase(ad.unit);
    isLoaded_ = true;
    retries_.restart();
    reports_.tell(AdStep::Loaded, ad);
    // With two units, loading the first asks for the second; loading the second gives next = 2 and
    // the chain stops.
    if (const std::size_t next = indexOf(ad.unit) + 1; next < units_.size()) request(next);
}

void FullScreenAd::whenLoadFailed(const std::string& unit, const AdFailure& failure) {
    loading_.erase(unit);
    logInfo("FullScreenAd",
            format("Ad load failed {0} with error {1} : {2}", unit, failure.codeName, failure.message));
    reports_.tell(AdStep::LoadFailed, {.unit = unit}, failure);
    retries_.retry([this, next = indexOf(unit) + 1] { request(next); });
}

// --- showing ---

bool FullScreenAd::checkReady() {
    const std::string* unit = bestLoaded();
    reports_.tellReadiness(unit ? *unit : units_.size() == 1 ? units_[0] : "", unit != nullptr);
    // Clearing isLoaded_ lets a lapsed ad trigger one reload, however often this is called.
    if (!unit && std::exchange(isLoaded_, false)) Load();
    return unit != nullptr;
}

Task<ShowAdResult> FullScreenAd::Show(AdPurpose purpose) {
    const std::string* unit = bestLoaded();
    if (unit) reports_.tellShowCall(*unit, purpose);
    if (!unit || !AdMediation::show(kind_, *unit, purpose.location))
        return ShowAdResult{.Message = "There is nothing to show"};
    isLoaded_ = false;
    // The timer copies the unit name for its report and takes the same path as a real display
    // failure.
    patience_ = callLater(nullptr, DisplayPatienceSeconds, [this, unit = *unit] {
                    AdMediation::cancelShow();
                    whenDisplayFailed({.message = "It never appeared"}, {.unit = unit});
                }).realTime();
    return showing_.emplace().task();
}

void FullScreenAd::finish(ShowAdResult result) {
    patience_.kill();
    // showing_ is emptied before it is resolved, so whoever wakes may call Show again, and a
    // second finish does nothing.
    if (const auto showing = std::exchange(showing_, std::nullopt)) showing->set(std::move(result));
}

void FullScreenAd::whenDisplayed(const AdFacts& ad) {
    patience_.kill();
    // Reset at display, so a reward from the previous ad can't count for this one.
    isRewarded_ = false;
    reports_.tell(AdStep::Displayed, ad);
    Displayed();
}

void FullScreenAd::whenRewarded(const AdFacts& ad) {
    isRewarded_ = true;
    reports_.tell(AdStep::Rewarded, ad);
}

void FullScreenAd::whenHidden(const AdFacts& ad) {
    reports_.tell(AdStep::Hidden, ad);
    finish({.Success = true, .Rewarded = isRewarded_});
    Load();
}

// The best unit has just proved useless, so the second best gets its chance.
void FullScreenAd::whenDisplayFailed(const AdFailure& failure, const AdFacts& ad) {
    // After unit 0 fails, unit 1 is asked for; with a single unit that wraps back to 0. After
    // another unit fails, the search starts again at the best.
    reports_.tell(AdStep::DisplayFailed, ad, failure);
    finish({.Message = failure.message});
    request(indexOf(ad.unit) == 0 ? 1 : 0);
}
