/*
 * Keeps two running revenue sums in the saved user data, one for advertisements and one for
 * purchases. Both public increases go through one private method that stores the new sum, raises
 * the event and then tracks the total, so listeners and analytics read the sums after the write.
 */
#include "monetization/ltv_service.h"

#include "engine/base/format.h"
#include "framework/reports/tracking.h"
#include "framework/saving/user_data.h"

static constexpr const char *AdLtvKey = "Oskeln.Ads.Ltv", *IapLtvKey = "Oskeln.Iap.Ltv";

double LtvService::AdLtv() const { return UserData::Instance().GetFloat(AdLtvKey); }
double LtvService::IapLtv() const { return UserData::Instance().GetFloat(IapLtvKey); }

void LtvService::IncreaseAdLtv(float amount) { increase(AdLtvKey, "Ltv", amount); }
void LtvService::IncreaseIapLtv(float amount) { increase(IapLtvKey, "Iap Ltv", amount); }

void LtvService::increase(const char* key, const char* name, float amount) {
    // Refused before the write, so the stored sum stays as it was. Zero passes and is reported
    // like any other amount.
    if (amount < 0)
        throw std::out_of_range(format("Cannot increase {0} by a negative amount {1}", name, amount));
    UserData::Instance().SetFloat(key, UserData::Instance().GetFloat(key) + amount);
    LtvChanged(AdLtv(), IapLtv());
    TrackLtv();
}

void LtvService::TrackLtv() const {
    const double total = AdLtv() + IapLtv();
    trackUserProperty("user_ltv", toText(total));
    track("user_ltv", 1, {{"value", total}, {"currency", "USD"}});
}
