// A popup fades and grows in the middle of the screen.
//
//     struct ForceUpdatePopupView : ModalUiPopup, IModalDelegate {
//         Ref<UiButton> UpdateButton;
//         FIELDS(ModalUiPopup, UpdateButton)
//         void AddListeners() override { UpdateButton->AddClickListener(…); }
//         void RemoveListeners() override { UpdateButton->RemoveAllClickListeners(); }
//     };
//
// The back key does nothing while a popup without a back button is open.
#pragma once

#include "ui/modal/modal_ui_view.h"

class ModalUiPopup : public ModalUiView {
public:
    bool Animate = true;  // false: it is there and gone at once

    void Link(Contexts& contexts, GameEntity& entity) override;

    FIELDS(ModalUiView, Animate)

protected:
    TweenSequence motionTo(ModalState state) override;
    Delegate<> withoutWayBack() override { return {this, &ModalUiPopup::BlockGoBack}; }

private:
    void BlockGoBack() {}
};
