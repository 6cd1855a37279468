// Whatever can be seen or touched on a canvas: the base of pictures and texts.
//
// A graphic keeps what it painted until something about it changes; the canvas places it anew when it moves
// or fades. Whoever changes what a graphic shows calls repaint().
#pragma once

#include "engine/graphics/painting.h"
#include "engine/scene/behaviour.h"

class Material;

class Graphic : public Behaviour {
public:
    Color color() const { return color_; }
    void color(Color color) {
        if (color_ == color) return;
        color_ = color;
        repaint();
    }
    float alpha() const { return color_.a; }
    void alpha(float alpha) { color(color_.withAlpha(alpha)); }

    // Whether a touch ends here instead of falling through to what lies below. What is invisible still
    // catches; what is disabled doesn't.
    bool catchesTouches() const { return catchesTouches_; }
    void catchesTouches(bool catches) { catchesTouches_ = catches; }

    bool needsRect() const final { return true; }

    void repaint() { isStale_ = true; }
    // What it shows, in its own units; brought up to date by painted(), which counts how often that changed.
    std::uint32_t painted();
    const Painting& painting() const { return painting_; }
    // How far it and all below it are drawn from their place, in own units: a pressed button sinks.
    virtual Vector2 shift() const { return {}; }
    // Values for the drawing; none: as it is.
    virtual const Material* shownMaterial() const { return nullptr; }

    FIELDS(Behaviour, color_, catchesTouches_)

protected:
    explicit Graphic(bool catchesTouches) : catchesTouches_(catchesTouches) {}
    virtual void paint(Painting& painting) = 0;

private:
    Color color_;
    bool catchesTouches_;
    bool isStale_ = true;
    std::uint32_t painted_ = 0;
    Rect paintedRect_;
    Painting painting_;
};
