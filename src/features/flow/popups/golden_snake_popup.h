// The golden snake has left the board: a popup says so, and its multiplier bar pays for it.
#pragma once

#include "ecs/systems.h"
#include "features/flow/popups/level_complete_popup.h"

class GoldenSnakeFeature final : public Feature {
public:
    GoldenSnakeFeature();
};

class GoldenSnakeCollectedPopup final : public PraisePopupView {
public:
    Ref<InteractiveCoinMultiplierView> Bar;
    FIELDS(PraisePopupView, Bar)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override {}

protected:
    void enter(TweenSequence& entrance) override;

private:
    void advertiseAndContinue();
    void settleDebt();

    std::int32_t owed_ = 0;
};
