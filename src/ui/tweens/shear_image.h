// A picture that leans: its upper edge is moved against the lower one, and its sides against each other.
#pragma once

#include "engine/canvas/picture.h"

class ShearImage final : public Picture {
public:
    Vector2 shear() const { return shear_; }
    void shear(Vector2 shear) {
        shear_ = shear;
        repaint();
    }

    FIELDS(Picture, shear_, shearPivot_)

protected:
    void bend(std::vector<PaintVertex>& corners) override;

private:
    Vector2 shear_, shearPivot_;  // the pivot, which stays, as a part of the rectangle
};
