/*
 * Switches advertisements off for a number of days and on again when these are over. The period is
 * saved in the user data and mirrored in the app context, and a saved flag tells whether it is
 * running. After a restart restore has to come first, since followClock and secondsLeft take the
 * period from the context.
 */
#include "monetization/no_ads_period.h"

#include "components/app.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/sessions_service.h"
#include "framework/text/time_formatter.h"
#include "monetization/ad_service.h"

static constexpr std::string_view RunningKey = "NoAdsTempKey", DaysKey = "NoAdsTempDurationKey",
                                  StartKey = "PurchasedTimeStamp", PlayedBeforeKey = "NoAdsTempPlayedBefore";

static AdService& ads() {
    AdService* service = OskelnService::Instance().AdService.get();
    if (!service) throw std::runtime_error("There are no advertisements to switch off yet");
    return *service;
}

static float secondsPlayed() { return OskelnService::Instance().SessionsService->TotalSessionLength(); }

// Writes the saved data and the context together, so that what survives a restart matches what the
// game reads.
static void keep(float days, std::int64_t start) {
    UserData::Instance().SetFloat(DaysKey, days);
    UserData::Instance().SetString(StartKey, toText(start));
    app().ReplaceNoAdsDuration(days);
    app().ReplaceNoAdsStartTime(start);
}

static void run() {
    UserData::Instance().SetInt(RunningKey, 1);
    ads().AdsDisabled(true);
}

// A start that can't be read counts as now: the player has paid.
void NoAdsPeriod::restore() {
    UserData& data = UserData::Instance();
    // A period that has ended loses its flag but keeps its days, so the second condition brings
    // that one back as well and followClock can resume it.
    if (isRunning() || data.HasKey(DaysKey))
        keep(data.GetFloat(DaysKey), parseInteger(data.GetString(StartKey)).value_or(GetNowTimestamp()));
    if (isRunning())
        run();
    else
        app().isNoAdsOldUser(ads().AdsDisabled());
}

void NoAdsPeriod::begin(float days) {
    // Switched off without a running period means for good, and a period would take that away when
    // it ends.
    if (ads().AdsDisabled() && !isRunning()) return;
    keep(days, GetNowTimestamp());
    UserData::Instance().SetFloat(PlayedBeforeKey, secondsPlayed());
    run();
}

void NoAdsPeriod::makeEndless() {
    // Fetched first because it can throw, and then nothing has been deleted yet.
    AdService& service = ads();
    for (const std::string_view key : {RunningKey, DaysKey, StartKey, PlayedBeforeKey})
        UserData::Instance().DeleteKey(key);
    // Without a start time in the context followClock does nothing, so it can't switch
    // advertisements on again.
    if (app().hasNoAdsDuration()) app().RemoveNoAdsDuration();
    if (app().hasNoAdsStartTime()) app().RemoveNoAdsStartTime();
    app().isNoAdsOldUser(true);
    service.AdsDisabled(true);
}

void NoAdsPeriod::followClock() {
    // Acts only when the time left and the flag disagree. Exactly 0 seconds still counts as time
    // left.
    const bool hasTimeLeft = secondsLeft() >= 0;
    if (!app().hasNoAdsStartTime() || hasTimeLeft == isRunning()) return;
    if (hasTimeLeft) return run();
    UserData::Instance().DeleteKey(RunningKey);
    ads().AdsDisabled(false);
}

bool NoAdsPeriod::isRunning() {
    UserData& data = UserData::Instance();
    return data.HasKey(RunningKey) && data.GetInt(RunningKey) == 1;
}

// The play of a period that an earlier version has begun counts from now on.
std::int64_t NoAdsPeriod::secondsLeft() {
    if (!app().hasNoAdsStartTime()) return 0;
    const std::int64_t passed = GetNowTimestamp() - app().noAdsStartTime().Value;
    const float playedBefore = UserData::Instance().GetFloat(PlayedBeforeKey, secondsPlayed());
    // The larger of clock time and play time is used up. Of one day, 86400 seconds, an hour on the
    // clock with two hours played leaves 79200.
    return TimeUtils::DaysToSeconds(app().noAdsDuration().Value) -
           std::max(passed, std::int64_t(secondsPlayed() - playedBefore));
}
