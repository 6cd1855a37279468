// Shows a flat picture where its object stands, facing back along the object's forward direction: 100 pixels
// are one unit. The picture may also be laid on a bent sheet.
#pragma once

#include "engine/graphics/mesh.h"
#include "engine/render/drawable.h"

class SpriteView : public Drawable {
public:
    SpriteView();

    const std::shared_ptr<Sprite>& sprite() const { return sprite_; }
    void sprite(std::shared_ptr<Sprite> sprite) { sprite_ = std::move(sprite); }
    Color color() const { return color_; }
    void color(Color color) { color_ = color; }

    bool liesFlat = false;        // facing up instead, with its upper edge ahead
    std::shared_ptr<Mesh> sheet;  // one unit wide and high; none: a plane

    Box bounds() override;
    void draw() override;

    FIELDS(Drawable, sprite_, color_, liesFlat, sheet)

protected:
    void whenDisabled() override;

private:
    Matrix4 place() const;  // of a square one unit wide

    std::shared_ptr<Sprite> sprite_;
    std::shared_ptr<const GpuTexture> texture_;  // while it is shown
    Color color_;
};
