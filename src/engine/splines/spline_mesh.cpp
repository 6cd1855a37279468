// A body is a row of rings. Those in the middle stand where the path turns, so they stay in place while the
// body slides over them and nothing shimmers; only those that shape the tail, the ends and the keys go along.

#include "engine/splines/spline_mesh.h"

#include "engine/graphics/mesh.h"
#include "engine/render/mesh_view.h"

namespace {

static_assert(TubeSides % 4 == 0, "or the outline seen from above isn't exact");
constexpr int KeyRings = 16;
constexpr int RingsABulge = 6;

// How many rings shape a part of the body. In space it is small on the screen, and fewer look the same.
struct Fineness {
    int dome;  // from the rim to the tip of a round end
    int tail, neck;
};
constexpr Fineness OnBoards{4, 8, 5}, InSpace{2, 5, 3};
constexpr double LeastGapInSpace = 0.45;  // between them and rings that are there already

struct Ring {
    SplineSample at;
    float radius;
    float slope;      // how fast the radius grows along the body
    double distance;  // from the tail
    bool tellsWay = false;
    float bare = 0;  // how much its markings have faded
};

struct Side {
    float right, up, around;
};

// Once around from the underside, the first side again at the end.
std::vector<Side> circle() {
    std::vector<Side> all;
    for (int i = 0; i <= TubeSides; ++i) {
        const float around = float(i) / float(TubeSides), angle = around * 2 * Pi;
        all.push_back({std::sin(angle), -std::cos(angle), around});
    }
    return all;
}

float smooth(float t) { return t * t * (3 - 2 * t); }

void write(Mesh& mesh, const Ring& ring) {
    static const std::vector<Side> sides = circle();
    const Vector3 right = ring.at.right(), up = ring.at.up;
    const float along = 1 / std::sqrt(1 + ring.slope * ring.slope);
    const Vector3 back = ring.at.forward * (-ring.slope * along);
    // A colour without opacity paints nothing, so it is free to tell the ink which way the body runs.
    const Vector3 way = ring.tellsWay ? (ring.at.forward + One) / 2 : One;
    const std::array<std::uint8_t, 4> color = bytesOf({way.x, way.y, way.z, ring.bare * 0.49f});
    for (const Side& side : sides) {
        const Vector3 out = right * side.right + up * side.up;
        mesh.vertices.push_back({.position = ring.at.position + out * ring.radius,
                                 .normal = out * along + back,
                                 .uv = {side.around, float(ring.distance)},
                                 .color = color,
                                 .radius = ring.radius / along});
    }
}

// A round end around the middle of a ring: half a ball, from its rim to its tip or the other way round.
void writeDome(Mesh& mesh, const Ring& rim, bool isFront) {
    const int rings = (mesh.isRound ? InSpace : OnBoards).dome;
    for (int i = 1; i <= rings; ++i) {
        const float angle = Pi / 2 * float(isFront ? i : rings + 1 - i) / float(rings);
        const float sine = (isFront ? 1.f : -1.f) * std::sin(angle),
                    cosine = std::max(1e-3f, std::cos(angle));
        Ring ring = rim;
        ring.tellsWay = false;
        ring.at.position += rim.at.forward * (rim.radius * sine);
        ring.radius = rim.radius * cosine;
        ring.slope = -sine / cosine;
        ring.distance += rim.radius * sine;
        write(mesh, ring);
    }
}

// Joins each ring with the next. Triangles of the first rings are the same in every body, so a change of
// their number only adds or takes some at the end.
void join(Mesh& mesh) {
    constexpr std::size_t Sides = TubeSides, Row = Sides + 1;
    const std::size_t rings = mesh.vertices.size() / Row;
    const std::size_t wanted = rings > 0 ? (rings - 1) * Sides * 6 : 0;
    for (std::size_t ring = mesh.triangles.size() / (Sides * 6); ring + 1 < rings; ++ring) {
        for (std::size_t side = 0; side < Sides; ++side) {
            const auto a = std::uint32_t(ring * Row + side), b = a + 1, c = a + std::uint32_t(Row), d = c + 1;
            mesh.triangles.insert(mesh.triangles.end(), {a, b, c, b, d, c});
        }
    }
    mesh.triangles.resize(wanted);
}

// From above, a ridge between the two flanks does for a body whose rings stand upright.
void joinFromAbove(Mesh& mesh) {
    constexpr std::uint32_t Row = TubeSides + 1, Quarter = TubeSides / 4;
    std::vector<std::uint32_t>& triangles = mesh.trianglesFromAbove;
    for (std::uint32_t ring = 0; ring + Row < mesh.vertices.size(); ring += Row) {
        for (const std::uint32_t a : {ring + Quarter, ring + 2 * Quarter}) {
            const std::uint32_t b = a + Quarter;
            triangles.insert(triangles.end(), {a, b, a + Row, b, b + Row, a + Row});
        }
    }
}

// The path with its corners rounded off, so that no bend is tighter than the body is thick. It is the mean of
// the path around each place; towards the head there is ever less to take it of, and the head stays in place.
constexpr double Easing = 3.2;
SplineSample eased(const MeasuredPath& path, double distance, double to) {
    constexpr int Halves = 4;
    const double reach = std::clamp(std::min(distance, to - distance), 0.0, Easing);
    SplineSample middle = path.at(distance);
    if (reach < 0.01) return middle;
    Vector3 sum = middle.position;
    SplineSample behind, ahead;
    for (int i = 1; i <= Halves; ++i) {
        behind = path.at(distance - reach * i / Halves);
        ahead = path.at(distance + reach * i / Halves);
        sum += (behind.position + ahead.position) * (i < Halves ? 1 : 0.5f);
    }
    middle.position = sum / (2 * Halves);
    const Vector3 forward = normalized(ahead.position - behind.position);
    if (forward != Vector3{}) middle.forward = forward;
    return middle;
}

// Where that path has turned by 12 degrees since the last such place, and where its straight parts end.
std::vector<double> easedTurns(const MeasuredPath& path, double from, double to) {
    constexpr double Step = 0.6;  // counted from the path's start, so that rings stay where they are
    const float least = std::cos(12 * DegreesToRadians);
    std::vector<double> turns;
    Vector3 last;
    for (double distance = std::ceil(from / Step) * Step; distance < to; distance += Step) {
        const Vector3 forward = eased(path, distance, to).forward;
        if (dot(forward, last) > least) continue;
        if (!turns.empty() && distance - turns.back() > 3 * Step) turns.push_back(distance - Step);
        turns.push_back(distance);
        last = forward;
    }
    return turns;
}

std::vector<SplineMesh*>& changedMeshes() {
    static auto& all = *new std::vector<SplineMesh*>;
    return all;
}

}  // namespace

float SplineKey::weight(double fraction) const {
    const double length = to - from;
    if (!(length > 0) || fraction < from || fraction > to) return 0;
    const float at = float((fraction - from) / length);
    const float rising = rise > 0 ? clamp01(at / rise) : 1, falling = fall > 0 ? clamp01((1 - at) / fall) : 1;
    return smooth(std::min(rising, falling));
}

float BodyShape::at(double along, double whole) const {
    if (radii.empty()) return 1;
    const bool isRepeated = length > 0;
    const double steps = double(isRepeated ? radii.size() : radii.size() - 1);
    const double place = std::max(0.0, along) / (isRepeated ? double(length) : std::max(whole, 1e-6)) * steps;
    const auto index = std::size_t(place);
    const auto radius = [&](std::size_t i) {
        return isRepeated ? radii[i % radii.size()] : radii[std::min(i, radii.size() - 1)];
    };
    return lerp(radius(index), radius(index + 1), smooth(float(place - double(index))));
}

SplineMesh::SplineMesh() : mesh_(std::make_shared<Mesh>()) {}
SplineMesh::~SplineMesh() = default;

void SplineMesh::whenCreated() {
    if (!spline_) spline_ = get<Spline>();
}

void SplineMesh::whenEnabled() {
    if (spline_) spline_->rebuilt += {this, &SplineMesh::rebuild};
    if (auto* view = get<MeshView>()) view->mesh(mesh_);
    rebuild();
}

void SplineMesh::whenDisabled() {
    if (spline_) spline_->rebuilt -= {this, &SplineMesh::rebuild};
    if (waitsForRebuild_) std::erase(changedMeshes(), this);
    waitsForRebuild_ = false;
}

void SplineMesh::spline(Spline* spline) {
    const bool follows = isRunning();
    if (follows) whenDisabled();
    spline_ = spline;
    if (follows) whenEnabled();
}

void SplineMesh::clip(double from, double to) {
    if (clipFrom_ == from && clipTo_ == to) return;
    clipFrom_ = from;
    clipTo_ = to;
    rebuild();
}

void SplineMesh::rebuild() {
    if (isRunning() && !std::exchange(waitsForRebuild_, true)) changedMeshes().push_back(this);
}

void SplineMesh::rebuildChanged() {
    for (SplineMesh* mesh : changedMeshes()) {
        mesh->waitsForRebuild_ = false;
        if (!mesh->isDestroyed()) mesh->build();
    }
    changedMeshes().clear();
}

// --- the body ---

SplineSample SplineMesh::deformed(SplineSample at, double fraction) const {
    Vector2 offset;
    for (const OffsetKey& key : offsets) offset += key.offset * key.weight(fraction);
    float size = 1;
    for (const SizeKey& key : sizes) size += key.size * key.weight(fraction);
    at.position = at.offset(offset);
    at.size *= std::max(0.f, size);
    return at;
}

SplineSample SplineMesh::at(double fraction) const {
    return spline_ ? deformed(spline_->at(fraction), fraction) : SplineSample{object().position()};
}

// Without a shape of its own a tail grows from a fine tip, quickly at first.
float SplineMesh::thickness(double along, double length) const {
    const double tailEnd = tailLength * length;
    float middle = body ? body->at(along - tailEnd, length - tailEnd) : 1;
    if (neckLength > 0)
        middle *= lerp(neck, 1.0f, smooth(clamp01(float(length - along) / neckLength * 2 - 1)));
    if (along >= tailEnd) return middle;
    return middle *
           (tail ? tail->at(along, tailEnd) : 0.22f + 0.78f * std::sin(Pi / 2 * float(along / tailEnd)));
}

void SplineMesh::build() {
    mesh_->isRound = !isSeenFromAbove;
    mesh_->vertices.clear();
    if (spline_) {
        // A slide may go beyond the end by a part of its last step; the body stays at the end and keeps its
        // length.
        const double over = std::max(0.0, clipTo_ - 1) + std::min(0.0, clipFrom_);
        const double from = std::max(0.0, clipFrom_ - over), to = std::min(1.0, clipTo_ - over);
        const MeasuredPath& path = spline_->path();
        if ((to - from) * path.length() > 1e-3) shape(path, from * path.length(), to * path.length());
    }
    join(*mesh_);
    mesh_->trianglesFromAbove.clear();
    if (isSeenFromAbove) joinFromAbove(*mesh_);
    mesh_->changed();
}

void SplineMesh::shape(const MeasuredPath& path, double from, double to) {
    struct Place {
        double distance;
        const SplineSample* known;
    };
    static std::vector<Place> places;
    static std::vector<Ring> rings;
    places.clear();
    rings.clear();

    const Fineness& fineness = isSeenFromAbove ? OnBoards : InSpace;
    const double length = to - from, tailEnd = from + tailLength * length;
    const float tip = tailLength > 0 ? radius * path.at(from).size * thickness(0, length) : 0;
    const double start = std::min(from + tip, to);  // the tail's round end takes the rest
    const auto isTaken = [&](double distance) {
        return !isSeenFromAbove && std::ranges::any_of(places, [&](Place place) {
            return std::abs(place.distance - distance) < LeastGapInSpace;
        });
    };
    const auto spread = [&](double low, double high, double count) {
        for (int i = 0; i <= int(count); ++i) {
            const double distance = low + (high - low) * i / count;
            if (distance > start && distance < to && !isTaken(distance))
                places.push_back({distance, nullptr});
        }
    };
    const auto ringsOf = [](const BodyShape& shape, double along) {
        const double repeats = shape.length > 0 ? along / shape.length : 1;
        return std::clamp(repeats * double(shape.radii.size()) * RingsABulge, 1.0, 4096.0);
    };
    if (isSeenFromAbove) {
        for (const MeasuredPath::Mark& mark : path.marks()) {
            if (mark.isTurn && mark.distance > start && mark.distance < to)
                places.push_back({mark.distance, &mark.at});
        }
    } else {
        for (const double distance : easedTurns(path, start, to)) places.push_back({distance, nullptr});
    }
    if (tailLength > 0) spread(start, tailEnd, tail ? ringsOf(*tail, tailEnd - from) : fineness.tail);
    if (neckLength > 0) spread(to - neckLength, to - neckLength / 2, fineness.neck);
    if (body && body->radii.size() > 1) spread(tailEnd, to, ringsOf(*body, to - tailEnd));
    for (const SplineKey& key : offsets) spread(key.from * path.length(), key.to * path.length(), KeyRings);
    for (const SplineKey& key : sizes) spread(key.from * path.length(), key.to * path.length(), KeyRings);
    places.push_back({start, nullptr});
    places.push_back({to, nullptr});
    std::sort(places.begin(), places.end(), [](Place a, Place b) { return a.distance < b.distance; });

    const bool isElsewhere = &spline_->object() != &object();
    const Matrix4 toOwn = isElsewhere ? inverse(object().matrix()) * spline_->object().matrix() : Matrix4{};
    for (const Place& place : places) {
        const double along = place.distance - from;
        if (!rings.empty() && along - rings.back().distance < 1e-3) continue;
        SplineSample at = place.known       ? *place.known
                          : isSeenFromAbove ? path.at(place.distance)
                                            : eased(path, place.distance, to);
        at = deformed(at, place.distance / path.length());
        if (isElsewhere) {
            at.position = toOwn.point(at.position);
            at.forward = normalized(toOwn.direction(at.forward));
            at.up = normalized(toOwn.direction(at.up));
        }
        if (const Vector3 level = normalized(at.forward * Vector3{1, 0, 1});
            isSeenFromAbove && level != Vector3{}) {
            at.forward = level;
            at.up = Up;
        }
        if (!isSeenFromAbove) {  // the sides are carried on from ring to ring, and never wind around the body
            const Vector3 up = rings.empty() ? at.up : rings.back().at.up;
            at.up = normalized(up - at.forward * dot(up, at.forward));
            // Each ring begins half a side further on, so a body looks round where it runs to the eye.
            at.up = Quaternion::about(at.forward, 180.0f / TubeSides) * at.up;
        }
        rings.push_back({at, radius * at.size * thickness(along, length), 0, along, !isSeenFromAbove});
        if (!isSeenFromAbove && neckLength > 0)  // no marking is cut off by the head
            rings.back().bare = 1 - clamp01(float(to - place.distance) / neckLength * 2 - 1);
    }
    for (std::size_t i = 1; i + 1 < rings.size(); ++i) {
        const Ring &before = rings[i - 1], &after = rings[i + 1];
        rings[i].slope = (after.radius - before.radius) / float(after.distance - before.distance);
    }

    if (!isOpen) writeDome(*mesh_, rings.front(), false);
    for (const Ring& ring : rings) write(*mesh_, ring);
    const bool hasHead = !isSeenFromAbove && neckLength > 0;  // it covers the end
    if (!isOpen && !hasHead) writeDome(*mesh_, rings.back(), true);
}
