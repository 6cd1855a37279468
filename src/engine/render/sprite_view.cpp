/*
 * Draws one picture on a plane or on a bent sheet. bounds() and draw() both go through place(), so
 * the box fits what is shown.
 */
#include "engine/render/sprite_view.h"

#include "engine/graphics/mesh.h"
#include "engine/render/drawing.h"

SpriteView::SpriteView() {
    static const auto flat = [] {
        auto material = std::make_shared<Material>();
        material->shader = Shader::Flat;
        return material;
    }();
    material(flat);
}

// A picture of 320 by 120 pixels is scaled by 3.2, 1.2 and 3.2: depth follows the width.
Matrix4 SpriteView::place() const {
    const Vector2 size = sprite_ ? sprite_->size() / 100 : Vector2{};
    static const Quaternion flat = Quaternion::euler({90, 0, 0});
    return object().matrix() * Matrix4::placed({}, liesFlat ? flat : Quaternion{}, {size.x, size.y, size.x});
}

void SpriteView::whenDisabled() {
    // The next draw() borrows it again.
    texture_ = nullptr;
    Drawable::whenDisabled();
}

Box SpriteView::bounds() { return place() * (sheet ? sheet->bounds() : Box{{}, {0.5f, 0.5f, 0}}); }

void SpriteView::draw() {
    texture_ = sprite_ ? sprite_->borrowTexture() : nullptr;
    if (!texture_) return;
    if (sheet)
        Drawing::mesh(*this, sheet->onGpu(), place(), color_, texture_.get());
    else
        Drawing::picture(*this, place(), color_, *texture_);
}
