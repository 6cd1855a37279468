/*
 * Puts up a copy of the scene, fades it in, lets it play, fades it out and starts over with a new
 * copy. Separately, prepare() finds the copy's camera and fits the picture to the pixels it
 * covers, and paint() shows that picture on the canvas.
 */
#include "engine/render/scene_picture.h"

#include "engine/canvas/ui_canvas.h"
#include "engine/platform/window.h"
#include "engine/render/drawing.h"
#include "engine/scene/tween.h"

// Beyond the sight of every other camera, and of the few scenes that may be up at the same time.
static Vector3 freePlace() {
    // The places run from 4000 to 5400 and then begin again, so a ninth scene gets the first one's
    // place.
    static unsigned count = 0;
    return {4000 + 200 * float(count++ % 8), 0, 0};
}

void ScenePicture::whenEnabled() {
    Drawing::add(*this);
    if (scene) playing_ = start(playAgainAndAgain());
}

void ScenePicture::whenDisabled() {
    Drawing::remove(*this);
    // The routine must end first, or it would go on to put up another copy.
    stop(playing_);
    if (stage_) stage_->destroy();
}

Routine ScenePicture::playAgainAndAgain() {
    constexpr float Fade = 0.25f;
    while (true) {
        stage_ = &scene.instantiate(freePlace(), {});
        Tween::fade(*this, 1, Fade).from(0.0);
        co_await Wait::seconds(seconds);
        Tween::fade(*this, 0, Fade);
        co_await Wait::seconds(Fade);
        stage_->destroy();
    }
}

const ViewCamera* ScenePicture::prepare() {
    ViewCamera* camera = stage_ ? stage_->getBelow<ViewCamera>() : nullptr;
    const UiCanvas* canvas = object().getAbove<UiCanvas>();
    if (!camera || !canvas) return nullptr;
    const Vector2 wanted = rect().rect().size() * canvas->pixelsPerUnit();
    const Vector2Int size{int(wanted.x), int(wanted.y)};
    if (size.x < 1 || size.y < 1) return nullptr;
    if (picture_.resize(size)) repaint();
    // A share of the window: 480 pixels in a window 1920 wide give 0.25.
    camera->viewport = {0, 0, wanted.x / float(Window::size().x), wanted.y / float(Window::size().y)};
    return camera;
}

void ScenePicture::paint(Painting& painting) {
    constexpr Rect UpsideDown{0, 1, 1, -1};
    if (picture_.target())
        painting.picture(rect().rect(), picture_.target().texture(), UpsideDown, color(), color(), 1);
}
