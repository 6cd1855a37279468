// A picture that fills the window behind all that a camera sees, wherever the two stand.
//
// It is fitted once and copied from then on, which costs a frame next to nothing. Of several backdrops the
// one with the highest order shows, and only to cameras that ask for one.
#pragma once

#include "engine/graphics/painter.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/behaviour.h"

class Backdrop : public Behaviour {
public:
    std::shared_ptr<Sprite> sprite;  // keeps its shape; what is too much is cut off at both ends
    int order = 0;
    FIELDS(Behaviour, sprite, order)

    static Backdrop* shown();
    void draw();  // on the current target, which is as large as the window

protected:
    virtual void paint(Painting& painting, Vector2 window);  // in pixels
    void whenEnabled() override;
    void whenDisabled() override;

    const GpuTexture* texture();             // none for a drawn shape
    Vector2 partSeen(Vector2 window) const;  // of the picture, when it just fills the window

private:
    std::shared_ptr<const GpuTexture> texture_;
    Painting painting_;
    Painter painter_;
};
