// A popup that says something and has one button, which closes it.
//
//     CreateGamePopup(game, "GenericDebugPopup").AddGenericPopupData(words);
//
// Its words come with its entity. Without any, the template's own stand.
#pragma once

#include "ui/modal_ui_popup.h"

class GenericPopupData {
public:
    const std::string Title, Description, ButtonText;
};

class GenericPopupView : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiLabel> Title, Description;
    Ref<UiButton> OkButton;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override;

    FIELDS(ModalUiPopup, Title, Description, OkButton)

protected:
    virtual void OnOkButton(UiButtonBase&) { Close(); }
};
