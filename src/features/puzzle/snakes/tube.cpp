/*
 * Lays a tube's spline through its configured points and hands those points out in either
 * direction.
 */
#include "features/puzzle/snakes/tube.h"

void Tube::Setup(std::shared_ptr<TubeConfig> config) {
    tubeConfig = std::move(config);
    Computer->kind(tubeConfig->SplineType.kind());
    SplineExtensions::SetPoints(*Computer, tubeConfig->GetPoints(), 1);
    Computer->rebuild();
}

std::vector<SplinePoint> Tube::GetPoints(bool shouldReverse) const {
    std::vector<SplinePoint> points = Computer->points();
    // Turns a copy, so the spline keeps its own order.
    if (shouldReverse) std::ranges::reverse(points);
    return points;
}
