/*
 * Writes a price at once, and once more when a store that was not yet initialized is ready.
 */
#include "ui/controls/price_text.h"

#include "framework/services/oskeln_service.h"

static Task<> followStore(Ref<UiLabel> label, std::shared_ptr<ScriptableIapItem> product) {
    const auto store = OskelnService::Instance().Iap;
    // The label may be gone before the store opens, which ends the wait too, without writing
    // anything.
    co_await Wait::until([=] { return !label || store->IsInitialized(); });
    if (label) label->SetStaticText(store->GetProductPrice(*product));
}

void showPrice(UiLabel& label, std::shared_ptr<ScriptableIapItem> product) {
    const auto store = OskelnService::Instance().Iap;
    // Without a store or a product the placeholder stays, as nothing is awaited then.
    label.SetStaticText(store && product ? store->GetProductPrice(*product) : "$???");
    if (store && product && !store->IsInitialized()) followStore(&label, std::move(product));
}
