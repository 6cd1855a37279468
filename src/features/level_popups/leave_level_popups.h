// Asks before a level is begun anew.
#pragma once

#include "ui/modal_ui_popup.h"

class CoilvaneLevelRetryPopupView final : public ModalUiPopup, public IModalDelegate {
public:
    Ref<UiButtonBase> TryAgainButton;

    void AddListeners() override;
    // OnTryAgain() calls this as well, before anything else, so that the button works only once.
    void RemoveListeners() override { TryAgainButton->RemoveAllClickListeners(); }

    FIELDS(ModalUiPopup, TryAgainButton)

private:
    void OnTryAgain(UiButtonBase& button);
};
