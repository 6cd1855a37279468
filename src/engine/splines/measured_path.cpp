/*
 * Turns points with sizes into a chain of cubic pieces and finds places on it by distance from the
 * start. build has cut make the pieces and measure walk them, which leaves a table of marks, each
 * a distance with its place, direction and size. at looks a distance up between two marks and
 * refines it on the piece itself; nearest searches the marks and then calls at. Both count on
 * build having left at least one mark.
 */
#include "engine/splines/measured_path.h"

// at works out piece and parameter from a mark's index, so measure must set exactly this many for
// each piece and one at the very end: 3 pieces make 25 marks, and mark 10 lies on piece 1 at 2 /
// 8.
static constexpr int MarksAPiece = 8;

const char* enumNames(SplineKind) { return "CatmullRom, BSpline, Bezier, Linear"; }

SplinePoint SplinePoint::fromJson(const Json& json) {
    if (json.size() != 3 && json.size() != 4) throw JsonError("a point is [x, y, z] or [x, y, z, size]");
    const auto number = [&](std::size_t i) { return float(json[i].asNumber()); };
    return {{number(0), number(1), number(2)}, float(json[3].asNumber(1))};
}

Json SplinePoint::toJson() const { return Json::list({position.x, position.y, position.z, size}); }

// The part of a direction that is square to the way forward; what is square anyway when nothing is left.
static Vector3 squareTo(Vector3 forward, Vector3 direction) {
    const Vector3 square = direction - forward * dot(direction, forward);
    if (dot(square, square) > 1e-8f) return normalized(square);
    return normalized(cross(forward, std::abs(forward.y) > 0.9f ? Right : Up));
}

// --- a piece ---

double MeasuredPath::Cubic::speed(double t) const {
    const Vector4 v = slope(t);
    return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
}

// Gauss's rule with three places; a piece is measured in short parts, on which that is exact to nine digits.
double MeasuredPath::Cubic::length(double from, double to) const {
    const double half = (to - from) / 2, middle = from + half, side = half * 0.7745966692414834;
    // At an even speed of 6, the part from 0 to 1/8 gives 0.0625 * 18 * 6 / 9 = 0.75.
    return half * (5 * speed(middle - side) + 8 * speed(middle) + 5 * speed(middle + side)) / 9;
}

// --- from points to pieces ---

void MeasuredPath::build(std::span<const SplinePoint> points, SplineKind kind, bool isClosed) {
    pieces_.clear();
    marks_.clear();
    cut(points, kind, isClosed);
    measure(isClosed);
    // Fewer than two points, or a length that isn't finite, make the path a single place at
    // distance 0.
    if (!marks_.empty() && std::isfinite(length())) return;
    marks_.clear();
    SplineSample alone;
    if (!points.empty()) alone = {.position = points[0].position, .size = points[0].size};
    marks_.push_back({0, alone, true});
}

void MeasuredPath::cut(std::span<const SplinePoint> points, SplineKind kind, bool isClosed) {
    const int count = int(points.size());
    if (count < 2) return;
    const auto given = [&](int i) {
        const SplinePoint& p = points[std::size_t(i)];
        return Vector4{p.position.x, p.position.y, p.position.z, p.size};
    };
    // Beyond an open end the path is thought to go straight on.
    const auto point = [&](int i) {
        if (isClosed) return given((i + count) % count);
        if (i < 0) return given(0) * 2 - given(1);
        if (i >= count) return given(count - 1) * 2 - given(count - 2);
        return given(i);
    };
    const auto chord = [](Vector4 a, Vector4 b) {
        const Vector4 v = b - a;
        // The floor keeps the divisions by chords defined where two points coincide.
        return std::max(1e-9, std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z));
    };
    const int last = isClosed ? count : count - 1;

    if (kind == SplineKind::Bezier) {
        // Neighbouring pieces share a point: 7 open points make 2 pieces, and so do 6 closed ones,
        // the second ending at point 0.
        for (int i = 0; i < last; i += 3) {
            // A rest of one or two points makes a line or a simpler curve.
            const int rest = std::min(3, last - i);
            const Vector4 from = point(i), to = point(i + rest);
            Vector4 out = point(i + 1), in = point(i + 2);
            if (rest == 1) {
                out = from + (to - from) * (1 / 3.0);
                in = from + (to - from) * (2 / 3.0);
            }
            // The one control point becomes two, each two thirds of the way to it from an end: 0,
            // 3, 6 gives 2 and 4. in goes first, as the next line overwrites out.
            if (rest == 2) {
                in = to + (out - to) * (2 / 3.0);
                out = from + (out - from) * (2 / 3.0);
            }
            pieces_.push_back(
                {from, (out - from) * 3, (from - out * 2 + in) * 3, to - from + (out - in) * 3});
        }
        return;
    }
    for (int i = 0; i < last; ++i) {
        const Vector4 before = point(i - 1), from = point(i), to = point(i + 1), after = point(i + 2);
        if (kind == SplineKind::Linear) {
            pieces_.push_back({from, to - from, {}, {}});
        } else if (kind == SplineKind::BSpline) {
            // This curve passes by its points: 0, 3 and 12 in a row start it at 24 / 6 = 4, not 3.
            // As point goes straight on beyond an open end, such a path still begins at its first
            // point.
            pieces_.push_back({(before + from * 4 + to) * (1 / 6.0), (to - before) * 0.5,
                               (before - from * 2 + to) * 0.5,
                               (after - before + (from - to) * 3) * (1 / 6.0)});
        } else {
            // The slopes go by the distances between the points, so one that is far away bends nothing here.
            const double a = chord(before, from), b = chord(from, to), c = chord(to, after);
            // With points at 0, 1 and 4 on a line, a is 1 and b is 3, so out is 3 - 3 + 3 = 3: the
            // length of the piece, and so an even speed.
            const Vector4 out = (from - before) * (b / a) - (to - before) * (b / (a + b)) + (to - from);
            const Vector4 in = (to - from) - (after - from) * (b / (b + c)) + (after - to) * (b / c);
            pieces_.push_back({from, out, (to - from) * 3 - out * 2 - in, (from - to) * 2 + out + in});
        }
    }
}

// --- from pieces to marks ---

void MeasuredPath::measure(bool isClosed) {
    if (pieces_.empty()) return;
    marks_.reserve(pieces_.size() * MarksAPiece + 1);
    double distance = 0;
    Vector3 forward = Forward, up = Up;
    // No real size comes near -1, so the first mark is always a turn.
    SplineSample lastTurn{.size = -1};
    const auto mark = [&](const Cubic& piece, double t, Vector4 slope) {
        const Vector3 way = normalized(Vector3(float(slope.x), float(slope.y), float(slope.z)));
        if (way != Vector3{}) forward = way;
        // Up is carried along, so that nothing flips where the path climbs steeply, and drawn gently towards
        // the true up wherever that has a meaning.
        up = squareTo(forward, squareTo(forward, up) + 0.2f * (Up - forward * forward.y));
        const Vector4 p = piece.at(t);
        const float size = std::max(0.f, float(p.size));
        // Compared with the last turn and not the last mark, so that small bends add up; 0.992 is
        // the cosine of about 7 degrees.
        const bool isTurn = dot(forward, lastTurn.forward) < 0.992f || std::abs(size - lastTurn.size) > 0.05f;
        if (isTurn && !marks_.empty()) marks_.back().isTurn = true;  // what was straight stays so up to here
        marks_.push_back({distance, {{float(p.x), float(p.y), float(p.z)}, forward, up, size}, isTurn});
        if (isTurn) lastTurn = marks_.back().at;
    };
    for (std::size_t i = 0; i < pieces_.size(); ++i) {
        const Cubic& piece = pieces_[i];
        // Where two pieces meet at an angle, the mark looks half-way between them.
        Vector4 slope = piece.slope(0);
        if (i > 0 || isClosed) {
            const Cubic& before = i > 0 ? pieces_[i - 1] : pieces_.back();
            const double in = before.speed(1), out = piece.speed(0);
            // Each slope is brought to length 1 first, or the faster piece would pull the
            // direction its way.
            if (in > 0 && out > 0) slope = slope * (1 / out) + before.slope(1) * (1 / in);
        }
        mark(piece, 0, slope);
        for (int step = 1; step <= MarksAPiece; ++step) {
            const double t = double(step) / MarksAPiece;
            distance += piece.length(t - 1.0 / MarksAPiece, t);
            // The mark at a piece's end is left to the next one's start, or to the line after the
            // loop, at the same distance.
            if (step < MarksAPiece) mark(piece, t, piece.slope(t));
        }
    }
    mark(pieces_.back(), 1, pieces_.back().slope(1));
}

// --- places ---

SplineSample MeasuredPath::at(double distance) const {
    // Put this way round, the test also sends a distance that isn't a number to the start.
    if (!(distance > 0)) return marks_.front().at;
    if (distance >= length()) return marks_.back().at;
    // Marks that share a distance are passed together, so to is truly farther along than from and
    // the division below never meets 0.
    const auto after = std::upper_bound(marks_.begin(), marks_.end(), distance,
                                        [](double d, const Mark& mark) { return d < mark.distance; });
    const Mark &from = after[-1], &to = after[0];
    const int index = int(&from - marks_.data());
    const Cubic& piece = pieces_[std::size_t(index / MarksAPiece)];
    const double low = double(index % MarksAPiece) / MarksAPiece, high = low + 1.0 / MarksAPiece;
    const double rest = distance - from.distance, part = rest / (to.distance - from.distance);

    double t = low + (high - low) * part;
    for (int round = 0; round < 8; ++round) {
        // Newton's steps: the length gone too far, divided by the speed, is how much t must go
        // back. The clamp keeps it between the two marks.
        const double error = piece.length(low, t) - rest;
        if (std::abs(error) < 1e-7) break;
        t = std::clamp(t - error / std::max(piece.speed(t), 1e-9), low, high);
    }
    const Vector4 p = piece.at(t), v = piece.slope(t);
    SplineSample sample{{float(p.x), float(p.y), float(p.z)}, {}, {}, std::max(0.f, float(p.size))};
    sample.forward = normalized(Vector3(float(v.x), float(v.y), float(v.z)));
    if (sample.forward == Vector3{}) sample.forward = from.at.forward;
    sample.up = squareTo(sample.forward, lerp(from.at.up, to.at.up, float(part)));
    return sample;
}

double MeasuredPath::nearest(Vector3 point) const {
    const auto gap = [&](Vector3 place) { return dot(place - point, place - point); };
    std::size_t best = 0;
    for (std::size_t i = 1; i < marks_.size(); ++i) {
        if (gap(marks_[i].at.position) < gap(marks_[best].at.position)) best = i;
    }
    double low = marks_[best > 0 ? best - 1 : 0].distance;
    double high = marks_[std::min(best + 1, marks_.size() - 1)].distance;
    for (int round = 0; round < 24; ++round) {
        const double a = low + (high - low) / 3, b = high - (high - low) / 3;
        // Each round drops the third at the worse end, and after 24 about 0.00006 of the span is
        // left. This counts on the gap having a single low between the neighbours of the best
        // mark.
        if (gap(at(a).position) < gap(at(b).position))
            high = b;
        else
            low = a;
    }
    return (low + high) / 2;
}
