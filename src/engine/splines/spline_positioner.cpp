/*
 * Moves the target to a sample of the path, and does so again on each rebuild while the component
 * runs.
 */
#include "engine/splines/spline_positioner.h"

void SplinePositioner::whenEnabled() {
    if (Spline* path = spline()) path->rebuilt += {this, &SplinePositioner::update};
    update();
}

void SplinePositioner::whenDisabled() {
    if (Spline* path = spline()) path->rebuilt -= {this, &SplinePositioner::update};
}

void SplinePositioner::spline(Spline* spline) {
    const bool follows = isRunning();
    // Unhooks while spline_ is still the old path, since whenDisabled looks it up there.
    if (follows) SplinePositioner::whenDisabled();
    spline_ = spline;
    if (follows) SplinePositioner::whenEnabled();
}

void SplinePositioner::place(double fraction, double clipFrom, double clipTo) {
    fraction_ = fraction;
    clipFrom_ = clipFrom;
    clipTo_ = clipTo;
    update();
}

void SplinePositioner::offset(Vector2 offset) {
    offset_ = offset;
    update();
}

void SplinePositioner::update() {
    if (!spline_) return;
    // With a clip from 0.2 to 0.6, a fraction of 0.5 samples at 0.4.
    const SplineSample at = spline_->at(clipFrom_ + fraction_ * (clipTo_ - clipFrom_));
    SceneObject& moved = target();
    if (turns_) moved.rotation(at.rotation());
    moved.position(at.offset(offset_));
}
