// When the multiplier and its upgrade are offered: at the end of a won level, and one of them at most. The
// offer waits until the level's reward is paid, for it would lie over it.
//
// The upgrade is offered once, to those who use the bar. The multiplier is offered from a certain level on,
// and again every so many; after the first time a button leads to it until its time has run out, which it
// also does while the game is closed.
#pragma once

#include "ecs/systems.h"

class ScriptableIapItem;

struct CoinMultiplierUpgradeService {
    static std::shared_ptr<ScriptableIapItem> GetIAPProduct();
    static GameEntity& CreateOfferPopup();
    static bool isForSale();
};
GameEntity& openCoinMultiplierOffer();
// What the won level has brought, if anything. `then` is called when the player has seen it.
void showLevelEndOffer(std::function<void()> then);
// The seconds of a day of that offer. Developers don't wait so long.
float offerDay();

// In this order in the game's list: the first that offers has the level's end to itself.
class CoinMultiplierUpgradeFeature final : public Feature {
public:
    CoinMultiplierUpgradeFeature();
};
class CoinMultiplierIapFeature final : public Feature {
public:
    CoinMultiplierIapFeature();
};
