// A little scene that plays on a canvas, like a film.
//
// The scene is a template with a camera whose "enabled" is false, so that it stays out of the window. It is
// put up far from everything else for as long as the picture is active.
#pragma once

#include "engine/canvas/graphic.h"
#include "engine/render/camera.h"
#include "engine/render/kept_picture.h"
#include "engine/scene/routine.h"
#include "engine/scene/template.h"

class ScenePicture final : public Graphic {
public:
    ScenePicture() : Graphic(false) {}

    TemplateOf<SceneObject> scene;
    float seconds = 5;  // after which it fades and begins again
    FIELDS(Graphic, scene, seconds)

protected:
    void whenEnabled() override;
    void whenDisabled() override;
    void paint(Painting& painting) override;

private:
    friend class Drawing;
    Routine playAgainAndAgain();
    // The camera, with a viewport and targets of the picture's size; none while there is nothing to draw.
    const ViewCamera* prepare();

    Ref<SceneObject> stage_;
    Routine playing_;
    KeptPicture picture_;
};
