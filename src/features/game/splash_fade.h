// The main scene comes under the picture of the start, which then melts away: the splash screen doesn't just
// snap to the board.
#pragma once

#include "engine/canvas/ui_group.h"

class SplashScreen final : public Behaviour {
public:
    Ref<UiGroup> Image;
    FIELDS(Behaviour, Image)

protected:
    void whenStarted() override;
};
