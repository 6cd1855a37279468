#include "monetization/no_ads_period.h"

#include "components/app.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "framework/saving/user_data.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/time_formatter.h"
#include "monetization/ad_service.h"

static constexpr std::string_view RunningKey = "NoAdsTempKey", DaysKey = "NoAdsTempDurationKey",
                                  StartKey = "PurchasedTimeStamp";

static AdService& ads() {
    AdService* service = OskelnService::Instance().AdService.get();
    if (!service) throw std::runtime_error("There are no advertisements to switch off yet");
    return *service;
}

static void run(float days, std::int64_t start) {
    UserData& data = UserData::Instance();
    data.SetInt(RunningKey, 1);
    data.SetFloat(DaysKey, days);
    data.SetString(StartKey, toText(start));
    app().ReplaceNoAdsDuration(days);
    app().ReplaceNoAdsStartTime(start);
    ads().AdsDisabled(true);
}

static void forget() {
    for (const std::string_view key : {RunningKey, DaysKey, StartKey}) UserData::Instance().DeleteKey(key);
    if (app().hasNoAdsDuration()) app().RemoveNoAdsDuration();
    if (app().hasNoAdsStartTime()) app().RemoveNoAdsStartTime();
}

// A start that can't be read counts as now: the player has paid.
void NoAdsPeriod::restore() {
    UserData& data = UserData::Instance();
    if (isStored())
        run(data.GetFloat(DaysKey), parseInteger(data.GetString(StartKey)).value_or(GetNowTimestamp()));
    else
        app().isNoAdsOldUser(ads().AdsDisabled());
}

void NoAdsPeriod::begin(float days) {
    if (!ads().AdsDisabled() || isStored()) run(days, GetNowTimestamp());
}

void NoAdsPeriod::makeEndless() {
    AdService& service = ads();
    forget();
    app().isNoAdsOldUser(true);
    service.AdsDisabled(true);
}

void NoAdsPeriod::end() {
    forget();
    ads().AdsDisabled(false);
}

bool NoAdsPeriod::isStored() {
    UserData& data = UserData::Instance();
    return data.HasKey(RunningKey) && data.GetInt(RunningKey) == 1;
}

std::int64_t NoAdsPeriod::secondsLeft() {
    if (!app().hasNoAdsStartTime()) return 0;
    const std::int64_t passed = GetNowTimestamp() - app().noAdsStartTime().Value;
    return TimeUtils::DaysToSeconds(app().noAdsDuration().Value) - passed;
}
