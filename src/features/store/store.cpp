/*
 * Opens the store's popup unless the store is switched off or already open, and turns purchase
 * requests on game entities into calls to the in-app purchase service.
 */
#include "features/store/store.h"

#include "features/levels/coilvane_config.h"
#include "features/store/store_screen.h"
#include "framework/oskeln_service.h"
#include "monetization/iap_service.h"
#include "ui/modal_service.h"
#include "ui/opening_views.h"

void OpenStore() {
    if (!Configs::Coilvane->StoreEnabled || ModalService::Instance().HasModal<StoreMainScreenView>()) return;
    CreateModalPopup(Contexts::sharedInstance().game, "StoreMainScreen");
}

ResolveStoreOfferPurchaseSystem::ResolveStoreOfferPurchaseSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::RequestStorePurchase().Added()}) {}

void ResolveStoreOfferPurchaseSystem::Execute(Entities requests) {
    // Requests that arrive together are passed on one by one, even for the same product.
    for (GameEntity& request : requests)
        OskelnService::Instance().Iap->PurchaseProduct(request.requestStorePurchase().Value, "store");
}
