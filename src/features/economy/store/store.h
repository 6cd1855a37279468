// The store, as everyone sees it who sends the player there or sells through it.
//
//     if (!CurrencyService::TryTakeGoldCurrency(price)) OpenStore();
//     game().CreateEntity().AddRequestStorePurchase(product);
//
// However a purchase ends, the Game context has PurchaseSuccessful or PurchaseFailed for one frame then.
#pragma once

#include "ecs/systems.h"

// Above whatever is open. Nothing happens while the store is switched off or open already.
void OpenStore();

class StoreFeature final : public Feature {
public:
    StoreFeature();
};
