// Keeps an object at a place on a path.
//
// The place is a fraction of the clip window, which itself is a part of the path: a rider at 0.5 stays in the
// middle of a body that slides, while only the window moves.
#pragma once

#include "engine/splines/spline.h"

class SplinePositioner : public Behaviour {
public:
    Spline* spline() const { return spline_.get(); }
    void spline(Spline* spline);  // none: the object stays where it is
    double fraction() const { return fraction_; }
    void fraction(double fraction) { place(fraction, clipFrom_, clipTo_); }
    double clipFrom() const { return clipFrom_; }
    double clipTo() const { return clipTo_; }
    void clip(double from, double to) { place(fraction_, from, to); }
    // Both at once, which moves the object only once.
    void place(double fraction, double clipFrom, double clipTo);
    Vector2 offset() const { return offset_; }  // to the right of the path and above it
    void offset(Vector2 offset);
    // What is moved: another object, or by default the own one.
    SceneObject& target() const { return target_ ? *target_ : object(); }

    // Places the object again; happens by itself whenever the path is rebuilt.
    void update();

    FIELDS(Behaviour, spline_, target_, fraction_, clipFrom_, clipTo_, offset_, turns_)

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    RefOrNone<Spline> spline_;
    RefOrNone<SceneObject> target_;
    double fraction_ = 0, clipFrom_ = 0, clipTo_ = 1;
    Vector2 offset_;
    bool turns_ = true;  // also looks along the path
};
