/*
 * Turns neighbouring points into rounded boxes laid along x, then moves each box's four newest
 * vertices into place, where overlapping round ends close the corners.
 */
#include "engine/canvas/picture_line.h"

void PictureLine::points(std::vector<Vector2> points) {
    points_ = std::move(points);
    repaint();
}

// Each stretch is a pill, painted along x and then turned into its place.
void PictureLine::paint(Painting& painting) {
    const float radius = thickness_ / 2;
    for (std::size_t i = 1; i < points_.size(); ++i) {
        const Vector2 start = points_[i - 1], way = points_[i] - start;
        const float distance = length(way);
        // Equal neighbours have no direction, and dividing by their distance would spoil the
        // corners.
        if (distance == 0) continue;
        painting.box({-radius, -radius, distance + thickness_, thickness_}, {color(), color(), radius});
        const Vector2 along = way / distance, across{-along.y, along.x};
        for (PaintVertex& corner : std::span(painting.vertices()).last(4))
            corner.position = start + along * corner.position.x + across * corner.position.y;
    }
}
