/*
 * Setters store their value, mark the path stale and queue the spline once; measuring waits until
 * a length or a place is asked for. Points are kept in the object's local space, and world
 * positions are converted on the way in and out. Two flags work apart: pathIsStale_ guards the
 * cached path, waitsForRebuild_ the queue that rebuildChanged() empties to tell listeners.
 */
#include "engine/splines/spline.h"

static std::vector<Ref<Spline>>& changedSplines() {
    static auto& all = *new std::vector<Ref<Spline>>;
    return all;
}

void Spline::kind(SplineKind kind) {
    kind_ = kind;
    changed();
}

void Spline::isClosed(bool isClosed) {
    isClosed_ = isClosed;
    changed();
}

// --- points ---

std::vector<SplinePoint> Spline::points(Space space) const {
    std::vector<SplinePoint> points = points_;
    if (space == Space::World) {
        for (SplinePoint& point : points) point.position = object().toWorld(point.position);
    }
    return points;
}

void Spline::points(std::span<const SplinePoint> points, Space space) {
    points_.assign(points.begin(), points.end());
    if (space == Space::World) {
        const Matrix4 toLocal = inverse(object().matrix());
        for (SplinePoint& point : points_) point.position = toLocal.point(point.position);
    }
    changed();
}

SplinePoint Spline::point(std::size_t index, Space space) const {
    SplinePoint point = points_.at(index);
    if (space == Space::World) point.position = object().toWorld(point.position);
    return point;
}

void Spline::point(std::size_t index, SplinePoint point, Space space) {
    if (space == Space::World) point.position = object().toLocal(point.position);
    points_.at(index) = point;
    changed();
}

void Spline::append(SplinePoint point, Space space) {
    // A blank slot comes first, then the indexed setter converts the position and reports the
    // change.
    points_.push_back({});
    this->point(points_.size() - 1, point, space);
}

void Spline::keepFirst(std::size_t count) {
    if (count >= points_.size()) return;
    points_.resize(count);
    changed();
}

// --- the path ---

const MeasuredPath& Spline::path() const {
    if (std::exchange(pathIsStale_, false)) path_.build(points_, kind_, isClosed_);
    return path_;
}

double Spline::length() const { return path().length() * object().scale().x; }

SplineSample Spline::at(double fraction) const {
    // path() runs before the argument is evaluated, so path_ is already rebuilt when its length is
    // read.
    SplineSample sample = path().at(fraction * path_.length());
    const Matrix4& place = object().matrix();
    sample.position = place.point(sample.position);
    sample.forward = normalized(place.direction(sample.forward));
    // Size has to be scaled while up is still in local space, because the next line replaces it.
    sample.size *= ::length(place.direction(sample.up));
    sample.up = normalized(place.direction(sample.up));
    return sample;
}

double Spline::nearest(Vector3 point) const {
    const double length = path().length();
    return length > 0 ? path_.nearest(object().toLocal(point)) / length : 0;
}

// --- telling others ---

void Spline::changed() {
    pathIsStale_ = true;
    if (!std::exchange(waitsForRebuild_, true)) changedSplines().push_back(this);
}

void Spline::rebuild() {
    // Cleared before the handlers run, so one that changes points queues the spline for another
    // round.
    waitsForRebuild_ = false;
    guarded("Spline", [this] { rebuilt(); });
}

// Splines that a handler changes are rebuilt as well before anything is drawn. The rounds are limited,
// because a handler might never stop changing them.
void Spline::rebuildChanged() {
    for (int round = 0; round < 8 && !changedSplines().empty(); ++round) {
        // Handlers append to a fresh list while this one is walked; an entry already rebuilt on
        // call has its flag down and is skipped.
        for (const Ref<Spline>& each : std::exchange(changedSplines(), {})) {
            if (each && each->waitsForRebuild_) each->rebuild();
        }
    }
}
