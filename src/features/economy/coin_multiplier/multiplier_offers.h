// When the multiplier and its upgrade are offered: at the end of a won level, and one of them at most. The
// offer waits until the level's reward is paid, for it would lie over it.
//
// The upgrade is offered once, to those who use the bar. The multiplier is offered from a certain level on,
// and again every so many; after the first time a button leads to it until its time has run out, which it
// also does while the game is closed.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class ScriptableIapItem;

struct CoinMultiplierUpgradeService {
    static std::shared_ptr<ScriptableIapItem> GetIAPProduct();
    static GameEntity& CreateOfferPopup();
};
GameEntity& openCoinMultiplierOffer();
// What the won level has brought, if anything. `then` is called when the player has seen it.
void showLevelEndOffer(std::function<void()> then);
// The seconds of a day of that offer. Developers don't wait so long.
float offerDay();

// In this order in the game's list: the first that offers has the level's end to itself.
class CoinMultiplierUpgradeFeature final : public Feature {
public:
    explicit CoinMultiplierUpgradeFeature(Contexts& contexts);
};
class CoinMultiplierIapFeature final : public Feature {
public:
    explicit CoinMultiplierIapFeature(Contexts& contexts);
};

class LevelEndOfferSystem : public ReactiveSystem<GameEntity> {
public:
    explicit LevelEndOfferSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override { return entity.isLevelComplete(); }
    void Execute(Entities) final;
    virtual void consider() = 0;  // a level is won, and nothing is on offer yet
    void offer(GameEntity& (*openPopup)());

    GameContext& game_;
};

class CoinMultiplierUpgradeOfferSystem final : public LevelEndOfferSystem, public IInitializeSystem {
public:
    using LevelEndOfferSystem::LevelEndOfferSystem;
    void Initialize() override;

protected:
    void consider() override;
};

class OfferCoinMultiplierSystem final : public LevelEndOfferSystem, public IInitializeSystem {
public:
    using LevelEndOfferSystem::LevelEndOfferSystem;
    void Initialize() override;

protected:
    void consider() override;
};

class CoinMultiplierRecurrentOfferSystem final : public LevelEndOfferSystem {
public:
    using LevelEndOfferSystem::LevelEndOfferSystem;

protected:
    void consider() override;

private:
    std::int32_t levelsCompleted_ = -1;  // the first of a run only starts the count
};

class OfferTimeOutSystem final : public IInitializeSystem, public IExecuteSystem, public ITearDownSystem {
public:
    explicit OfferTimeOutSystem(Contexts& contexts) : game_(contexts.game) {}
    void Initialize() override;
    void Execute() override;
    void TearDown() override;

private:
    bool isRunning() const;
    void save(bool isPaused);

    GameContext& game_;
    double left_ = 0;  // seconds; a float of several days is too coarse to lose a frame's time
};
