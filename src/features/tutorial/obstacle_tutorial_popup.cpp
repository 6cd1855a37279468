// Explains something that is new on the board, with a little scene.

#include "engine/scene_picture.h"
#include "ui/modal_ui_popup.h"

// Several of them may wait beneath each other; a scene plays only while its popup is the one that is seen.
class ObstacleTutorialPopup final : public ModalUiPopup, public IModalDelegate {
public:
    Ref<ScenePicture> Lesson;
    FIELDS(ModalUiPopup, Lesson)

    void AddListeners() override { Lesson->enabled(true); }
    void RemoveListeners() override { Lesson->enabled(false); }
};
