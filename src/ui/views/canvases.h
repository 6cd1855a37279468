// The two sheets on which all interface stands, and the camera behind them.
//
// The game's views stand on the game canvas; what concerns the whole application stands above them on the
// application's. Each has a region for its content, free of notches, and one behind and one before it that
// reach to the edges of the screen.
#pragma once

#include "ecs/systems.h"
#include "ui/views/zunder_view.h"

class SafeCanvasView final : public ZunderView {
public:
    Ref<ZunderView> UnsafeBackground, Content, UnsafeForeground;
    FIELDS(ZunderView, UnsafeBackground, Content, UnsafeForeground)
};

// Before all others, so that every feature can open views from the beginning.
class InitCanvasesSystem final : public IInitializeSystem {
public:
    explicit InitCanvasesSystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;

private:
    Contexts& contexts_;
};
