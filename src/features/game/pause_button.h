// Stops the level's clock and opens the menu above it. Where there is a map, it wears the map's icon.
#pragma once

#include "ui/controls/ui_button.h"

class PauseButton : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    Ref<UiImage> ButtonIcon;
    RefOrNone<UiImage> ButtonBackground;
    FIELDS(Behaviour, Button, ButtonIcon, ButtonBackground)

protected:
    void whenCreated() override;
    void whenEnabled() override { Button->AddClickListener({this, &PauseButton::Pause}); }
    void whenDisabled() override { Button->RemoveClickListener({this, &PauseButton::Pause}); }

    virtual bool IsWindowPooled() const { return true; }
    virtual void Pause(UiButtonBase& button);
    virtual std::string GetAssetName() const;
};
