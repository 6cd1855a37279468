// Coins for coming back: offered once in a run, with its first level or menu, until the day's gifts are
// taken. A day begins with the first start of the game on it.
#pragma once

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"

class DailyGiftFeature final : public Feature {
public:
    explicit DailyGiftFeature(Contexts& contexts);
};

class InitializeDailyGiftSystem final : public IInitializeSystem {
public:
    explicit InitializeDailyGiftSystem(Contexts& contexts) : coilvane_(contexts.coilvane) {}
    void Initialize() override;

private:
    CoilvaneContext& coilvane_;
};

class DailyGiftOfferSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit DailyGiftOfferSystem(Contexts& contexts);

protected:
    bool Filter(GameEntity&) override;
    void Execute(Entities) override;

private:
    Contexts& contexts_;
};

// For the debug console.
class DailyGiftCheats final : public IInitializeSystem {
public:
    void Initialize() override;
};
