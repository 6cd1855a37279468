// The rules behind the purse: what is collected reaches it, and a first start finds a few coins there.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class CurrencyFeature final : public Feature {
public:
    explicit CurrencyFeature(Contexts& contexts);
};

// Earlier versions had one currency, and no id in its keys.
class CurrencyUserDataMigrationSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

// Opens the canvas on which coins fly.
class InitializeFlyingCurrencySystem final : public IInitializeSystem {
public:
    explicit InitializeFlyingCurrencySystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;

private:
    Contexts& contexts_;
};

class CollectCurrencySystem final : public ReactiveSystem<GameEntity> {
public:
    explicit CollectCurrencySystem(Contexts& contexts);

protected:
    bool Filter(GameEntity& entity) override {
        return entity.hasCurrencyAmount() && entity.isCurrencyCollected();
    }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

class InitializeStartCoinsSystem final : public IInitializeSystem {
public:
    void Initialize() override;
};

class CurrencyCheats final : public IInitializeSystem {
public:
    void Initialize() override;
};
