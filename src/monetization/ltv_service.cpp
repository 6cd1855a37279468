#include "monetization/ltv_service.h"

#include "engine/format.h"
#include "framework/user_data.h"
#include "monetization/tracking.h"

void LtvService::increase(const char* key, float amount) {
    if (amount < 0) throw std::invalid_argument("Nobody is worth less than before: " + toText(amount));
    UserData::Instance().SetFloat(key, UserData::Instance().GetFloat(key) + amount);
    TrackLtv();
}

void LtvService::TrackLtv() const {
    UserData& data = UserData::Instance();
    const double total = double(data.GetFloat("Oskeln.Ads.Ltv")) + double(data.GetFloat("Oskeln.Iap.Ltv"));
    trackUserProperty("user_ltv", toText(total));
    track("user_ltv", 1, {{"value", total}, {"currency", "USD"}});
}
