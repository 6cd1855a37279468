/*
 * Paints a picture into its rectangle in one of three ways: as a rounded shape, which also serves
 * when there is no sprite, as one textured piece, or as nine pieces whose borders keep their size.
 * paint() first settles the texture and the rectangle, then chooses the way, and passes the
 * finished vertices to bend(). The texture is held from one painting to the next and let go when
 * the picture is disabled.
 */
#include "engine/canvas/picture.h"

#include "engine/graphics/rounded_shape.h"
#include "engine/scene/ui_rect.h"

const char* enumNames(FillFrom) { return "Left, Right, Bottom, Top, Around"; }

void Picture::useNativeSize() {
    if (sprite_) rect().size(sprite_->size());
}

void Picture::material(std::shared_ptr<Material> material) {
    material_ = std::move(material);
    hasOwnMaterial_ = false;
}

Material& Picture::ownMaterial() {
    // Only the first call copies the shared values; later ones return the same material, so
    // changes to it stay with this picture. Setting another material clears the flag, and the next
    // call copies again.
    if (!std::exchange(hasOwnMaterial_, true)) {
        const std::shared_ptr<Material> shared = std::move(material_);
        material_ = std::make_shared<Material>();
        if (shared) material_->values = shared->values;
    }
    return *material_;
}

// A little of the edge stays, so that the shape still stands on something. What has none gives way a little
// too.
float Picture::sunk() const {
    if (!isPressed_) return 0;
    const RoundedShape* shape = sprite_ ? sprite_->shape() : nullptr;
    // A shape with depth 10 sinks by 8.
    return shape && shape->depth > 0 ? shape->depth * 0.8f : 6;
}

void Picture::whenDisabled() {
    // The painting refers to the texture that is let go here, so it has to be made anew before it
    // is shown again.
    if (std::exchange(texture_, nullptr)) repaint();
}

void Picture::paint(Painting& painting) {
    // Stands before the early return, so that a picture changed to a shape or to no sprite lets go
    // of its former texture even while invisible.
    texture_ = sprite_ && !sprite_->shape() ? sprite_->borrowTexture() : nullptr;
    if (color().a <= 0 || fill_ <= 0) return;
    Rect rect = this->rect().rect();
    if (keepsShape_ && sprite_) {
        const Vector2 size = sprite_->size();
        // The smaller scale makes both sides fit: a sprite of 200 by 100 in a square of 100 is
        // shown as 100 by 50, in the middle.
        const float scale = std::min(rect.width / size.x, rect.height / size.y);
        const Vector2 shown = size * scale, corner = rect.center() - shown / 2;
        rect = {corner.x, corner.y, shown.x, shown.y};
    }
    if (!sprite_ || sprite_->shape()) {
        RoundedShape::Look look{.tint = color(), .lowerTint = color() * lowerTint_, .sunk = sunk()};
        switch (fillFrom_) {
            case FillFrom::Left: look.fill.x = fill_; break;
            // The sign tells the side from which the shape is filled: positive from the left or
            // bottom, negative from the right or top.
            case FillFrom::Right: look.fill.x = -fill_; break;
            case FillFrom::Bottom: look.fill.y = fill_; break;
            case FillFrom::Top: look.fill.y = -fill_; break;
            case FillFrom::Around: look.turn = fill_; break;
        }
        static const RoundedShape plain = [] {
            RoundedShape shape;
            shape.radius = 0;
            return shape;
        }();
        (sprite_ ? *sprite_->shape() : plain).paint(painting, rect, look);
    } else if (borders_ == Margins{}) {
        paintSprite(painting, rect);
    } else {
        paintWithBorders(painting, rect);
    }
    bend(painting.vertices());
}

void Picture::paintSprite(Painting& painting, Rect rect) {
    Rect part{0, 0, 1, 1};  // counted from the top
    const float rest = 1 - fill_;
    switch (fillFrom_) {
        case FillFrom::Right:
            // Rectangle and texture part are cut alike, so the picture is uncovered, not squeezed.
            // At a width of 200 and a fill of 0.25, x moves by 150, part.x becomes 0.75, and the
            // next case narrows both to a quarter.
            rect.x += rect.width * rest;
            part.x = rest;
            [[fallthrough]];
        case FillFrom::Left:
            rect.width *= fill_;
            part.width = fill_;
            break;
        case FillFrom::Top:
            rect.y += rect.height * rest;
            rect.height *= fill_;
            part.height = fill_;
            break;
        case FillFrom::Bottom:
            rect.height *= fill_;
            part.y = rest;
            part.height = fill_;
            break;
        case FillFrom::Around: break;
    }
    // Painted first, so that it lies beneath the picture, and cut by the same part. It fades along
    // with the picture's alpha.
    if (shadow_ > 0) {
        const Rect below{rect.x, rect.y - shadow_, rect.width, rect.height};
        painting.silhouette(below, *texture_, part, Color::hex(0x0b2f42, 0.35f * alpha()));
    }
    const float turn = fillFrom_ == FillFrom::Around ? fill_ : 1;
    painting.picture(rect, *texture_, part, color(), color() * lowerTint_, turn);
}

void Picture::paintWithBorders(Painting& painting, Rect rect) {
    const Vector2 size = sprite_->size();
    const float x[] = {rect.x, rect.x + borders_.left, rect.max().x - borders_.right, rect.max().x};
    const float y[] = {rect.y, rect.y + borders_.bottom, rect.max().y - borders_.top, rect.max().y};
    const float u[] = {0, borders_.left / size.x, 1 - borders_.right / size.x, 1};
    // The rows go upwards but the texture is counted from the top, so v falls from 1 to 0. That is
    // why a part below begins at v[row + 1].
    const float v[] = {1, 1 - borders_.bottom / size.y, borders_.top / size.y, 0};
    const Color lower = color() * lowerTint_;
    // The colour at a given height of the whole rectangle. Neighbouring rows get the same tint
    // where they meet, so the shading runs through all three without a step.
    const auto tint = [&](float at) {
        return lerp(lower, color(), rect.height > 0 ? (at - rect.y) / rect.height : 1);
    };
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) {
            const Rect part{u[column], v[row + 1], u[column + 1] - u[column], v[row] - v[row + 1]};
            painting.picture({x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]}, *texture_,
                             part, tint(y[row + 1]), tint(y[row]));
        }
    }
}
