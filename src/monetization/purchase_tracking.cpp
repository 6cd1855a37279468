/*
 * Reports the start and the end of a purchase to analytics and to the publisher, and the end also
 * to attribution unless the purchase was restored. An empty failure text means success: it decides
 * the attribution token, whether revenue is attached and which event the publisher gets.
 */
#include "monetization/purchase_tracking.h"

#include "engine/base/format.h"
#include "framework/config/framework_configs.h"
#include "framework/helpers/text_helpers.h"
#include "framework/reports/tracking.h"
#include "publisher/vimbel.h"

// A price that can't be read as a number is reported as 0 instead of stopping the report.
double priceOf(const StoreProduct& product) { return parseNumber(product.price).value_or(0); }

// The price without the part that the store takes.
static double netPriceOf(const StoreProduct& product) {
    // The commission is a fraction: a price of 10 with a commission of 0.3 gives about 7.
    return priceOf(product) * double(1 - Configs::Service->IapStoreCommission);
}

// "noads" of "com.company.game.NoAds".
static std::string shortId(const std::string& id) { return lowerCase(id.substr(id.rfind('.') + 1)); }

void TrackPurchaseStart(const PurchaseReport& report) {
    const StoreProduct& product = report.product;
    // An id without a dot is kept whole, because rfind then gives npos and npos + 1 is 0.
    track("purchase_start", 2,
          {{"item_id", shortId(product.id)},
           {"price", priceOf(product)},
           {"location", report.entryPoint},
           {"currency", product.currency},
           {"price", float(priceOf(product))},  // twice, as analytics has always had it
           {"funnel_id", report.funnelId},
           {"price_net", netPriceOf(product)}});
    Vimbel::Event("iap_item_tapped", -1,
                  Params::New().Set("item_name", product.id).Set("source", report.entryPoint));
}

static void attribute(const PurchaseReport& report) {
    const ScriptableServiceConfig& config = *Configs::Service;
    const StoreProduct& product = report.product;
    // A failed purchase has a token of its own and leaves transaction, revenue and currency unset,
    // so it can't count as income.
    AttributionEvent event{
        .token = report.failure.empty() ? config.AdjustPurchase : config.AdjustPurchaseFailed,
        .parameters = {
            {"product_id", product.id}, {"location", report.entryPoint}, {"result", report.failure}}};
    if (report.failure.empty()) {
        // The revenue is the net price, which equals the gross one only without a commission; the
        // type tells the receiver which it got. A price of 10 with a commission of 0.3 is sent as
        // revenue 7 and gross revenue 10.
        event.parameters.emplace_back("revenue_type", config.IapStoreCommission == 0 ? "gross" : "net");
        event.parameters.emplace_back("gross_revenue", toText(priceOf(product), "N"));
        event.transactionId = product.transaction;
        event.revenue = netPriceOf(product);
        event.currency = product.currency;
    }
    trackAttribution(event);
}

void trackPurchaseEnd(const PurchaseReport& report) {
    const StoreProduct& product = report.product;
    // A restored purchase was paid for earlier, so attributing it would count its revenue again.
    if (!report.isRestored) attribute(report);
    track("purchase_end", 1,
          {{"item_id", product.id},
           {"transaction_id", product.transaction},
           {"price", priceOf(product)},
           {"currency", product.currency},
           {"location", report.entryPoint},
           {"result", report.failure},
           {"funnel_id", report.funnelId},
           {"price_net", netPriceOf(product)},
           {"is_restore_purchase", toText(report.isRestored)}});
    Params parameters = Params::New().Set("item_name", product.id).Set("location", report.entryPoint);
    // Reason and details are added only on failure, so their presence marks one.
    if (!report.failure.empty()) parameters.Set("reason", report.failure).Set("details", report.details);
    Vimbel::Event(report.failure.empty() ? "iap_item_purchased" : "iap_item_failed", -1, parameters);
}
