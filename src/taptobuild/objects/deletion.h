// Throwing things away, from a certain level on: an object that is dropped on the spawn button goes once the
// player has confirmed it.
#pragma once

#include "ecs/systems.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

class ObjectDeletionFeature final : public Feature {
public:
    ObjectDeletionFeature();
};

// About the object that its entity's ObjectToDelete names, which is back on its cell meanwhile.
class ObjectDeletionConfirmationPopupView final : public ModalUiPopup {
public:
    Ref<UiImage> ObjectImage;
    Ref<UiButtonBase> ConfirmButton, CancelButton;
    FIELDS(ModalUiPopup, ObjectImage, ConfirmButton, CancelButton)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
};

}  // namespace TapToBuild
