// A small sheet of user interface that stands in the scene: a price tag over a house.
//
//     {"WorldCanvas": {"order": 100}, "rect": "center 320x120", "at": [0, 3, 0], "scale": 0.03}
//
// Its rectangles count in units of its own, which its scale brings to the world's size. It is drawn among the
// flat pictures, by its order. Touches reach it after the canvases over the screen, and before those of them
// whose order is negative.
#pragma once

#include "engine/canvas/ui_canvas.h"
#include "engine/render/drawable.h"

class ViewCamera;

class WorldCanvas final : public Drawable, public PlacedCanvas {
public:
    bool needsRect() const override { return true; }

    Box bounds() override;
    void draw() override;
    Vector2 toPixel(Vector3 inWorld) const override;
    Vector3 toWorld(Vector2 pixel) const override;

    FIELDS(Drawable)

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override;

private:
    const SceneObject& sheetRoot() const override { return object(); }
    std::pair<int, float> touchRank() const override;
    const ViewCamera* camera() const;  // the topmost one that sees it
};
