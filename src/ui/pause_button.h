// Stops the level's clock and opens the menu above it.
#pragma once

#include "ui/ui_button.h"

class PauseButton final : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    FIELDS(Behaviour, Button)

protected:
    void whenEnabled() override { Button->AddClickListener({this, &PauseButton::Pause}); }
    void whenDisabled() override { Button->RemoveClickListener({this, &PauseButton::Pause}); }

private:
    void Pause(UiButtonBase&);
};
