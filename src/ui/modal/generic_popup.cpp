/*
 * Puts the words that an entity carries into the popup's labels and ties its button to the
 * closing.
 */
#include "ui/modal/generic_popup.h"

#include "components/game.h"

void GenericPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    if (!entity.hasGenericPopupData()) return;
    const GenericPopupData& words = *entity.genericPopupData().Value;
    // An empty text leaves its label alone, so a caller can replace just some of the words.
    if (!words.Title.empty()) Title->SetStaticText(words.Title);
    if (!words.Description.empty()) Description->SetStaticText(words.Description);
    if (!words.ButtonText.empty()) OkButton->Label->SetStaticText(words.ButtonText);
}

void GenericPopupView::AddListeners() { OkButton->AddClickListener({this, &GenericPopupView::OnOkButton}); }
void GenericPopupView::RemoveListeners() { OkButton->RemoveAllClickListeners(); }
