/*
 * Opens the store and turns purchase requests into calls to the purchase service. Whoever sells
 * something just creates an entity with the product, and the system here picks it up.
 */
#include "features/economy/store/store.h"

#include "components/game.h"
#include "ecs/reactive_system.h"
#include "features/economy/store/store_screen.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/services/oskeln_service.h"
#include "monetization/iap_service.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

void OpenStore() {
    if (!Configs::Coilvane->StoreEnabled || ModalService::Instance().HasModal<StoreMainScreenView>()) return;
    CreateModalPopup(game(), "StoreMainScreen");
}

namespace {

struct ResolveStoreOfferPurchaseSystem final : ReactiveSystem<GameEntity> {
    ResolveStoreOfferPurchaseSystem()
        : ReactiveSystem(game(), {GameMatcher::RequestStorePurchase().Added()}) {}

    void Execute(Entities requests) override {
        // Each request starts a purchase of its own, so two requests for one product in the same
        // pass make two calls.
        for (GameEntity& request : requests)
            OskelnService::Instance().Iap->PurchaseProduct(request.requestStorePurchase().Value, "store");
    }
};

}  // namespace

StoreFeature::StoreFeature() { Add<ResolveStoreOfferPurchaseSystem>(); }
