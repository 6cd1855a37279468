// The base of the views of the league and the race. They outlast the level over which they opened, and their
// motions begin in enter(), when they are first seen.
#pragma once

#include "features/flow/popups/choice_popup.h"

class ContestPopupView : public ChoicePopupView {
public:
    Ref<PopupEntrance> Entrance;
    FIELDS(ChoicePopupView, Entrance)

    ContestPopupView() { EndsWithLevel = false; }
    void AddListeners() override {}

protected:
    // For a view that this one has opened above itself.
    void closeWith(GameEntity& other);
};
