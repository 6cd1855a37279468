// The store, as everyone sees it who sends the player there or sells through it.
//
//     if (!CurrencyService::TryTakeGoldCurrency(price)) OpenStore();
//     contexts.game.CreateEntity().AddRequestStorePurchase(product);
//
// However a purchase ends, the Game context has PurchaseSuccessful or PurchaseFailed for one frame then.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

// Above whatever is open. Nothing happens while the store is switched off or open already.
void OpenStore();

struct ResolveStoreOfferPurchaseSystem final : ReactiveSystem<GameEntity> {
    ResolveStoreOfferPurchaseSystem();

    bool Filter(GameEntity& request) override { return request.hasRequestStorePurchase(); }
    void Execute(Entities requests) override;
};

class StoreFeature final : public Feature {
public:
    StoreFeature() { Add<ResolveStoreOfferPurchaseSystem>(); }
};
