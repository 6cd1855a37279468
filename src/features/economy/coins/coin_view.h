// A coin that pops up where a snake left the board: it rises, spins and is gone.
#pragma once

#include "ui/views/zunder_view.h"

class CoinView final : public ZunderView {
public:
    Ref<SceneObject> Coin;
    Vector3 PositionOffset{0, 4, 0}, RotationOffset{0, 720, 0};

    void Link(Contexts& contexts, GameEntity& entity) override;

    FIELDS(ZunderView, Coin, PositionOffset, RotationOffset)
};
