// What analytics and attribution learn of a purchase. Amounts are in the currency of the player's store.
#pragma once

#include "device/app_store.h"

struct PurchaseReport {
    const StoreProduct& product;
    std::string funnelId;  // the same for the start and the end of a purchase
    std::string entryPoint;
    bool isRestored = false;
    std::string failure;  // "user_cancelled"
    std::string details;  // in the store's words
};

double priceOf(const StoreProduct& product);
void TrackPurchaseStart(const PurchaseReport& report);
void trackPurchaseEnd(const PurchaseReport& report);
