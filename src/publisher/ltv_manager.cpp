/*
 * Keeps running sums of advertisement and purchase revenue in Preferences, saving after each
 * change, and passes advertisement revenue on to DravinEventUtils.
 */
#include "publisher/ltv_manager.h"

#include "engine/base/preferences.h"
#include "publisher/dravin_event_utils.h"

static constexpr const char* AdsKey = "LtvManagerltv_storage_key";
static constexpr const char* PurchasesKey = "LtvManageriap_ltv_storage_key";
static constexpr const char* ConversionKey = "LtvManagercv_history";

// Makes IsBuyer true after a purchase even if its revenue was 0. It is not stored, so in the next
// run the saved sum decides.
static bool hasBoughtNow = false;

float LtvManager::LifeTimeRevenue() { return Preferences::getFloat(AdsKey); }
float LtvManager::IapLifetimeRevenue() { return Preferences::getFloat(PurchasesKey); }
bool LtvManager::IsBuyer() { return hasBoughtNow || IapLifetimeRevenue() > 0; }
int LtvManager::ConversionValue() { return Preferences::getInt(ConversionKey, -1); }

void LtvManager::UpdateRevenue(float revenue) {
    // Stored before the events go out, so whatever reads LifeTimeRevenue while they are sent finds
    // the new sum.
    Preferences::setFloat(AdsKey, LifeTimeRevenue() + revenue);
    Preferences::save();
    DravinEventUtils::Instance().SendRevenueEvents(revenue);
    DravinEventUtils::Instance().CheckDynamicEvents();
}

void LtvManager::UpdateIAPRevenue(float revenue) {
    hasBoughtNow = true;
    Preferences::setFloat(PurchasesKey, IapLifetimeRevenue() + revenue);
    Preferences::save();
}

void LtvManager::UpdateConversionValue(int value) {
    Preferences::setInt(ConversionKey, value);
    Preferences::save();
}
