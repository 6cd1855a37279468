// A popup that says something and has one button, which closes it.
//
//     CreateGamePopup(game, "GenericDebugPopup").AddGenericPopupData(words);
//
// Its words come with its entity. Where it has none, the template's own stand.
#pragma once

#include "ui/modal/modal_ui_popup.h"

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

// The same for popups that bring their own words and pictures.
class GenericPopupUiView : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiButton> ContinueButton;

    void AddListeners() override { ContinueButton->AddClickListener({this, &GenericPopupUiView::Continue}); }
    void RemoveListeners() override {
        ContinueButton->RemoveClickListener({this, &GenericPopupUiView::Continue});
    }

    FIELDS(ModalUiPopup, ContinueButton)

private:
    void Continue(UiButtonBase&) { Close(); }
};
