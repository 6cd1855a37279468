// A line on a canvas, from point to point, with round ends and corners.
#pragma once

#include "engine/canvas/graphic.h"

class PictureLine final : public Graphic {
public:
    PictureLine() : Graphic(false) {}

    // In its own units, counted from its pivot.
    const std::vector<Vector2>& points() const { return points_; }
    void points(std::vector<Vector2> points);

    FIELDS(Graphic, points_, thickness_)

protected:
    void paint(Painting& painting) override;

private:
    std::vector<Vector2> points_;
    float thickness_ = 8;
};
