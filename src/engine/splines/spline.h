// A smooth path along points, measured by its own length.
//
// Places on a path are fractions of its length, 0 at the first point and 1 at the last; a closed path runs on
// from its last point to its first. Points belong to the spline's object and move with it; an object with a
// spline is scaled evenly. Whatever is asked for is up to date with the points. What was laid along the path
// before follows when the path is rebuilt: on call, or once at the end of the frame in which points changed.
//
// A path that is extended straight ahead keeps its shape up to there: always when it is CatmullRom or Linear,
// and when its last three points lie in a line if it is a BSpline.
#pragma once

#include "engine/core/event.h"
#include "engine/scene/behaviour.h"
#include "engine/splines/measured_path.h"

class Spline final : public Behaviour {
public:
    enum class Space : std::uint8_t { World, Local };

    SplineKind kind() const { return kind_; }
    void kind(SplineKind kind);
    bool isClosed() const { return isClosed_; }
    void isClosed(bool isClosed);

    std::size_t pointCount() const { return points_.size(); }
    std::vector<SplinePoint> points(Space space = Space::World) const;
    void points(std::span<const SplinePoint> points, Space space = Space::World);
    SplinePoint point(std::size_t index, Space space = Space::World) const;
    void point(std::size_t index, SplinePoint point, Space space = Space::World);
    void append(SplinePoint point, Space space = Space::World);
    void keepFirst(std::size_t count);

    double length() const;
    SplineSample at(double fraction) const;
    double nearest(Vector3 point) const;  // the fraction at which the path comes nearest

    // Tells whoever follows the path. Never raised inside a change of points; handlers may change them again.
    Event<> rebuilt;
    void rebuild();
    static void rebuildChanged();  // the frame's part

    FIELDS(Behaviour, kind_, isClosed_, points_)

private:
    friend class SplineMesh;
    void changed();
    const MeasuredPath& path() const;

    SplineKind kind_ = SplineKind::BSpline;
    bool isClosed_ = false;
    std::vector<SplinePoint> points_;
    mutable MeasuredPath path_;
    mutable bool pathIsStale_ = true;
    bool waitsForRebuild_ = false;
};
