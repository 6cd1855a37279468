// The line of the figure's arm: bend points that the hand leaves behind, and a smooth curve along them.
#pragma once

#include <vector>

#include "engine/base/math.h"

namespace Grabber {

class Arm {
public:
    struct Shape {
        float bendLength = 1;  // a piece that has grown so long stays, and the next one begins
        int segments = 2;      // of the curve, for each bend
        int smoothing = 1;     // passes over the curve
    };

    Arm() = default;
    Arm(Shape shape, Vector3 shoulder, Vector3 hand);

    void AddPoint(Vector3 hand);
    // Shortens the curve from the hand's end; the bend points mean nothing from then on.
    void pullBack(float length);
    bool isHome() const { return std::ssize(visiblePoints_) <= shape_.segments; }

    const std::vector<Vector3>& points() const { return points_; }
    const std::vector<Vector3>& visiblePoints() const { return visiblePoints_; }  // at least two

private:
    void UpdateLine();

    Shape shape_;
    std::vector<Vector3> points_, visiblePoints_;
};

}  // namespace Grabber
