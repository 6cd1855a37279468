// A page under a tab that, unlike a swipeable one, has to set itself up and to answer its tab's choice.
#pragma once

#include "engine/canvas/controls.h"

class TabScreen : public Behaviour {
public:
    virtual void Initialize() = 0;
    virtual void OnForeground() = 0;  // its tab has been chosen
    virtual void OnVisible();
    virtual void OnHidden();

    Vector2 GetAnchoredPosition() const;

    FIELDS(Behaviour)
};
