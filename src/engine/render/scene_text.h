// Text that stands in the scene, upright in its object's plane and read along its x axis.
//
// Sizes are in the scene's units. Its room is a rectangle around the object.
#pragma once

#include "engine/graphics/painter.h"
#include "engine/render/drawable.h"
#include "engine/text/styled_text.h"

class SceneText : public Drawable, public StyledText {
public:
    SceneText();

    Color color() const { return color_; }
    void color(Color color) {
        color_ = color;
        isPainted_ = false;
    }
    float alpha() const { return color_.a; }
    void alpha(float alpha) { color(color_.withAlpha(alpha)); }
    Vector2 room() const { return room_; }
    void room(Vector2 room) {
        room_ = room;
        isPainted_ = false;
    }

    Box bounds() override;
    void draw() override;

    FIELDS(Drawable, text_, style_, font_, size_, color_, room_, shrinks_, wraps_, align_, outline_,
           characterSpacing_, wordSpacing_, lineSpacing_, paragraphSpacing_)

protected:
    void whenCreated() override;

private:
    void textChanged() override { isPainted_ = false; }
    void takeColor(Color ofStyle) override { color(ofStyle); }

    Color color_ = FromStyle;
    Vector2 room_{10, 2};
    bool isPainted_ = false;
    Painting painting_;
    Painter painter_;
};
