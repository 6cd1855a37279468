// Explains something that is new on the board, with a little scene.

#include "engine/render/scene_picture.h"
#include "features/puzzle/tutorial/tutorial_views.h"

// Several of them may wait beneath each other; a scene plays only while its popup is the one that is seen.
class ObstacleTutorialPopup final : public BaseTutorialPopupUiView {
public:
    Ref<ScenePicture> Lesson;
    FIELDS(BaseTutorialPopupUiView, Lesson)

    void AddListeners() override {
        BaseTutorialPopupUiView::AddListeners();
        Lesson->enabled(true);
    }
    void RemoveListeners() override {
        BaseTutorialPopupUiView::RemoveListeners();
        Lesson->enabled(false);
    }
};
