/*
 * Reports each wish to rate, then either opens the store's page directly or tries the small review
 * dialog first. The second way runs as a coroutine that goes on after RateOrganically() has
 * returned: it covers the screen, waits for the dialog, falls back to the page if it may, and
 * calls back at the end. Only this way sets the stored flag that IsAppRated() reads.
 */
#include "framework/services/app_rating_service.h"

#include "device/app_review.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "framework/helpers/web_request.h"
#include "framework/reports/tracking.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/popups_ui_service.h"

static constexpr const char* RatedKey = "Oskeln.AppRating.IsAppRated";
static constexpr float StorePatienceSeconds = 5;

static void trackRate(const std::string& trigger) {
    logDebug("Tracking", "TrackRate: " + trigger);
    track("rate", 1, {{"trigger", trigger}});
}

bool AppRatingService::IsAppRated() const { return PlayerPrefs::GetBool(RatedKey); }

void AppRatingService::RateUserInitiated(const std::string& trigger) {
    trackRate(trigger);
    openStore();
}

void AppRatingService::RateOrganically(const std::string& trigger, bool doStoreFallback,
                                       std::function<void()> onComplete) {
    trackRate(trigger);
    review(doStoreFallback, std::move(onComplete));
}

// The store may take its time to say whether it would show its dialog, but the player waits meanwhile. Once
// the dialog is there, it is he who takes his time.
static Task<bool> showReview() {
    // The callbacks hold copies of these, and setting a copy is what ends the wait here. The
    // phone's answer and the timer both set isReady; the first to come decides.
    const Completion<bool> isReady, wasShown;
    AppReview::request([isReady](bool ready) { isReady.set(ready); });
    callLater(nullptr, StorePatienceSeconds, [isReady] { isReady.set(false); }).realTime();
    if (!co_await isReady) co_return false;
    // No timer runs against the second wait, since by now the dialog may be open.
    AppReview::launch([wasShown](bool shown) { wasShown.set(shown); });
    co_return co_await wasShown;
}

// The callback is taken by value, so it lives in the coroutine's frame while the caller has long
// gone on.
Task<> AppRatingService::review(bool doStoreFallback, std::function<void()> onComplete) {
    // This copy keeps the interface alive over the wait and makes sure that the one that was
    // covered is the one that is uncovered, even if the service gets another meanwhile.
    const auto popups = OskelnService::Instance().PopupsUI;
    if (popups) popups->ShowAsyncLoading(true);
    const bool wasShown = co_await showReview();
    if (!wasShown && doStoreFallback) openStore();
    if (popups) popups->HideAsyncLoading();
    // Set whatever came of it, even when neither the dialog nor the page appeared.
    PlayerPrefs::SetBool(RatedKey, true);
    if (onComplete) onComplete();
}

void AppRatingService::openStore() { OpenPlayStore(Phone::package()); }

void OpenPlayStore(std::string_view appId) {
    Phone::open("market://details?" + toQueryString({{"id", std::string(appId)}}));
}
