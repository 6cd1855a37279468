// A chain of Bezier curves that something travels at an even speed.
//
// Points 0, 3, 6 ... are anchors, which the chain passes; the two between them are the handles that bend it.
// An anchor's mode ties its two handles together. Places on the chain are fractions of its length.
#pragma once

#include <variant>

#include "engine/scene/behaviour.h"
#include "ui/tweens/timeline_tween.h"

enum class BezierControlPointMode : std::int32_t {
    Free,
    Aligned,  // in one line through the anchor
    Mirrored  // and equally far from it
};
inline const char* enumNames(BezierControlPointMode) { return "Free, Aligned, Mirrored"; }

class BezierSpline final : public Behaviour {
public:
    Vector3 GetWorldPoint(float t) const;
    Vector3 GetWorldDirection(float t) const;

    int ControlPointCount() const { return int(points_.size()); }
    int CurveCount() const { return int(points_.size()) / 3; }
    const std::vector<Vector3>& Points() const { return points_; }  // in own space, as all that follow
    float TotalLength() const { return totalLength_; }
    float ArcLength(float t, int curve) const;

    // Moving an anchor takes its handles along.
    void SetControlPoint(int index, Vector3 point);
    BezierControlPointMode GetControlPointMode(int index) const { return modes_[modeOf(index)]; }
    void SetControlPointMode(int index, BezierControlPointMode mode);
    void AddCurve(Vector3 firstHandle, Vector3 secondHandle, Vector3 anchor);
    void RemoveCurve(int curve);
    void RemoveCurvePoint(int index);
    bool Loop() const { return loop_; }
    void Loop(bool loop);
    void RecalculateCurveLengths() { measure(lengthCalculationEpsilon_); }
    void RecalculateCurveLengthsWithSubdivisions(int subdivisions) { measure(subdivisions); }
    void Reset();  // to one straight curve, ten units of the world long

    FIELDS(Behaviour, points_, modes_, loop_, lengthCalculationEpsilon_)

protected:
    void whenCreated() override;

private:
    struct Place {
        const Vector3* curve;  // its four points
        float t;
    };
    void measure(std::variant<float, int> precisionOrPieces);
    Place at(float t) const;
    static std::size_t modeOf(int index) { return std::size_t(index + 1) / 3; }
    // The handles of an anchor; where a closed chain begins, one of them stands at its end.
    int handleBefore(int anchor) const { return anchor > 0 ? anchor - 1 : ControlPointCount() - 2; }
    int handleAfter(int anchor) const { return anchor + 1 < ControlPointCount() ? anchor + 1 : 1; }
    bool isOpenEnd(int anchor) const { return !loop_ && (anchor == 0 || anchor == ControlPointCount() - 1); }
    void EnforceMode(int index);
    void closeLoop();

    std::vector<Vector3> points_{{0, 0, 0}, {4, 0, 0}, {6, 0, 0}, {10, 0, 0}};
    std::vector<BezierControlPointMode> modes_{2};
    std::vector<float> lengths_;
    float totalLength_ = 0;
    bool loop_ = false;
    float lengthCalculationEpsilon_ = 0.1f;
};

enum class AlignVector : std::int32_t { Forward, Up, Right };
inline const char* enumNames(AlignVector) { return "Forward, Up, Right"; }

// Moves an object along a chain; beyond its end it begins again.
class SplineMover final : public TweenBase {
public:
    Ref<SceneObject> target;
    Ref<BezierSpline> Spline;
    float startValue = 0, endValue = 1;
    bool AlignWithPath = false;
    ::AlignVector AlignVector = ::AlignVector::Forward;  // what looks ahead then

    void SetFactor(float factor) override;

    FIELDS(TweenBase, target, Spline, startValue, endValue, AlignWithPath, AlignVector)
};
