// The rules behind the purse: what is collected reaches it, and a first start finds a few coins there.
#pragma once

#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "framework/config.h"

class CurrencyFeature final : public Feature {
public:
    explicit CurrencyFeature(Contexts& contexts);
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

// What a won level pays, drawn by the number of levels won so far: the same level always pays the same.
class LevelCompleteCurrencySystem final : public ReactiveSystem<GameEntity> {
public:
    explicit LevelCompleteCurrencySystem(Contexts& contexts);

protected:
    bool Filter(GameEntity&) override { return true; }
    void Execute(Entities entities) override;

private:
    Contexts& contexts_;
};

struct PrefabLevelCurrencyConfig : Config {
    std::int32_t CurrencyFromLevelCompleteMin = 20, CurrencyFromLevelCompleteMax = 30;
    FIELDS(Config, CurrencyFromLevelCompleteMin, CurrencyFromLevelCompleteMax)
    const char* remote() const override {
        return "CurrencyFromLevelCompleteMin, CurrencyFromLevelCompleteMax";
    }
};
