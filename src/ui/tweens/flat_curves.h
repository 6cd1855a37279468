// Curves for laying things out on the screen's plane: their lengths leave the depth out, and a place on them
// is the curve's own parameter. To travel at an even speed through space, see bezier_spline.h.
#pragma once

#include "ui/tweens/bezier_spline.h"

namespace flat {

struct Line final : Behaviour {
    Vector3 P0, P1{1, 1, 0};
    FIELDS(Behaviour, P0, P1)
};

// One curve or a chain of them. Points 0, 3, 6 ... are knots; the two between them are the handles.
class BezierSpline final : public Behaviour {
public:
    int StepsPerCurve = 10;              // in which it is measured
    float VertexPathMinDistance = 0.1f;  // between two of the quantized distances
    FIELDS(Behaviour, points_, modes_, StepsPerCurve, VertexPathMinDistance)

    int CurveCount() const { return (ControlPointCount() - 1) / 3; }
    int ControlPointCount() const { return int(points_.size()); }
    Vector3 GetControlPoint(int index) const { return points_.at(std::size_t(index)); }
    void SetControlPoint(int index, Vector3 point);  // a knot takes its handles along
    BezierControlPointMode GetControlPointMode(int index) const {
        return modes_.at(std::size_t(index + 1) / 3);
    }
    void SetControlPointMode(int index, BezierControlPointMode mode);
    void AddCurve();
    void RemoveCurve();  // the last, unless it is the only one

    // Each curve has the same share of t.
    Vector3 GetLocalPoint(float t) const;
    Vector3 GetGlobalPoint(float t) const { return object().toWorld(GetLocalPoint(t)); }
    Vector3 GetTangent(float t) const;  // in the world
    static Vector3 GetNormal(Vector3 tangent) { return Quaternion::look(tangent) * Up; }
    static Vector3 GetBinormal(Vector3 tangent, Vector3 normal) { return cross(normal, tangent); }

    // These tell of the last measuring; whoever moves points measures again.
    void CalculateVertexPath();
    float SplineLength() const { return distances_.empty() ? 0 : distances_.back(); }
    const std::vector<float>& QuantizedDistances() const { return quantized_; }
    float GetTForDistance(float distance) const;

protected:
    void whenCreated() override { CalculateVertexPath(); }

private:
    std::pair<const Vector3*, float> curveAt(float t) const;  // its four points, and t within it
    std::vector<float> measure(int steps, const std::function<float(int)>& tOfStep) const;
    void EnforceMode(int index);

    std::vector<Vector3> points_{{0, 0, 0}, {1, 1, 0}, {2, 1, 0}, {3, 0, 0}};
    std::vector<BezierControlPointMode> modes_{2};
    std::vector<float> distances_, quantized_;
};

}  // namespace flat
