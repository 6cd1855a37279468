// An image on a canvas: a sprite or a rounded shape, tinted, filled in part, pressed.
//
// Without a sprite it is a plain rectangle in its colour; an invisible one makes a touch area.
#pragma once

#include "engine/canvas/graphic.h"
#include "engine/core/placement.h"
#include "engine/graphics/material.h"
#include "engine/graphics/sprite.h"

// From where a picture is filled when its fill is below 1.
enum class FillFrom : std::uint8_t { Left, Right, Bottom, Top, Around };
const char* enumNames(FillFrom);

class Picture : public Graphic {
public:
    Picture() : Graphic(true) {}

    const std::shared_ptr<Sprite>& sprite() const { return sprite_; }
    void sprite(std::shared_ptr<Sprite> sprite) { change(sprite_, std::move(sprite)); }
    // As large as its sprite.
    void useNativeSize();

    float fill() const { return fill_; }
    void fill(float part) { change(fill_, clamp01(part)); }

    // Multiplied with the colour towards the lower edge.
    Color lowerTint() const { return lowerTint_; }
    void lowerTint(Color color) { change(lowerTint_, color); }

    // Pressed, a thick shape sinks onto its edge, and all below the picture with it.
    void isPressed(bool pressed) { change(isPressed_, pressed); }
    Vector2 shift() const override { return {0, -sunk()}; }

    // Values that change how it is drawn: _Grayscale, _ColorOverlay with _OverlayAmount, _OffsetX and
    // _OffsetY of the sprite, _ShineLocation (where a glint stands, 0 to 1 from left to right), and
    // _StencilComp (6: it is seen where the masks above it show nothing). Shared by all who wear it, until
    // ownMaterial() takes a copy.
    const std::shared_ptr<Material>& material() const { return material_; }
    void material(std::shared_ptr<Material> material);
    Material& ownMaterial();
    const Material* shownMaterial() const override { return material_.get(); }

    FIELDS(Graphic, sprite_, keepsShape_, fill_, fillFrom_, lowerTint_, borders_, shadow_, material_)

protected:
    void whenDisabled() override;
    void paint(Painting& painting) override;
    // May move the corners of what was painted, four a quad: bottom left, top left, top right, bottom right.
    // A sprite with borders has nine quads, column by column from the left, each from the bottom.
    virtual void bend(std::vector<PaintVertex>&) {}

private:
    template <class T>
    void change(T& value, T to) {
        if (value == to) return;
        value = std::move(to);
        repaint();
    }
    float sunk() const;
    void paintSprite(Painting& painting, Rect rect);
    void paintWithBorders(Painting& painting, Rect rect);

    std::shared_ptr<Sprite> sprite_;
    std::shared_ptr<const GpuTexture> texture_;  // what its painting refers to
    Margins borders_;                            // of the sprite, which don't stretch, in its pixels
    std::shared_ptr<Material> material_;
    bool hasOwnMaterial_ = false;
    float shadow_ = 0;  // a soft one below a sprite, as far down as this; shapes have their own
    Color lowerTint_;
    float fill_ = 1;
    FillFrom fillFrom_ = FillFrom::Left;
    bool keepsShape_ = false;  // the sprite's proportions, in the middle of the rectangle
    bool isPressed_ = false;
};
