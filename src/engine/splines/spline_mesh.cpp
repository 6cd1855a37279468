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

void writeRing(Mesh& mesh, const Ring& ring) {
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
        writeRing(mesh, ring);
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

// A ring of a body that is seen from above, also where its path climbs.
SplineSample upright(SplineSample at) {
    const Vector3 level = normalized(at.forward * Vector3{1, 0, 1});
    if (level == Vector3{}) return at;
    at.forward = level;
    at.up = Up;
    return at;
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

// Shapes the visible part of a body: finds where its rings stand, turns each into its place, and writes them.
class SplineMesh::Shaping {
public:
    Shaping(const SplineMesh& body, const MeasuredPath& path, double from, double to);

    void placeRings();
    void shapeRings();
    void write(Mesh& mesh) const;

private:
    struct Place {
        double distance;
        const SplineSample* known;
    };

    void placeTurns();
    void spread(double low, double high, double count);
    Ring ringAt(const Place& place) const;
    SplineSample brought(SplineSample at) const;
    SplineSample carriedOn(SplineSample at) const;

    const SplineMesh& body_;
    const MeasuredPath& path_;
    const bool isInSpace_ = !body_.isSeenFromAbove;
    const double from_, to_, length_ = to_ - from_, tailEnd_ = from_ + body_.tailLength * length_;
    double start_;                  // the tail's round end takes the rest
    std::optional<Matrix4> toOwn_;  // from the path's space, where that is another
    // They keep their memory for the next body.
    static inline std::vector<Place> places_;
    static inline std::vector<Ring> rings_;
};

SplineMesh::Shaping::Shaping(const SplineMesh& body, const MeasuredPath& path, double from, double to)
    : body_(body), path_(path), from_(from), to_(to) {
    const float tip = body.tailLength > 0 ? body.radius * path.at(from).size * body.thickness(0, length_) : 0;
    start_ = std::min(from + tip, to);
    const SceneObject &own = body.object(), &other = body.spline_->object();
    if (&own != &other) toOwn_ = inverse(own.matrix()) * other.matrix();
}

void SplineMesh::Shaping::placeRings() {
    const auto ringsOf = [](const BodyShape& shape, double along) {
        const double repeats = shape.length > 0 ? along / shape.length : 1;
        return std::clamp(repeats * double(shape.radii.size()) * RingsABulge, 1.0, 4096.0);
    };
    const auto spreadKeys = [this](const auto& keys) {
        for (const SplineKey& key : keys)
            spread(key.from * path_.length(), key.to * path_.length(), KeyRings);
    };
    const Fineness& fineness = isInSpace_ ? InSpace : OnBoards;
    const BodyShape *tail = body_.tail.get(), *middle = body_.body.get();
    places_.clear();
    placeTurns();
    if (body_.tailLength > 0)
        spread(start_, tailEnd_, tail ? ringsOf(*tail, tailEnd_ - from_) : fineness.tail);
    if (body_.neckLength > 0) spread(to_ - body_.neckLength, to_ - body_.neckLength / 2, fineness.neck);
    if (middle && middle->radii.size() > 1) spread(tailEnd_, to_, ringsOf(*middle, to_ - tailEnd_));
    spreadKeys(body_.offsets);
    spreadKeys(body_.sizes);
    places_.push_back({start_, nullptr});
    places_.push_back({to_, nullptr});
    std::ranges::sort(places_, {}, &Place::distance);
}

void SplineMesh::Shaping::placeTurns() {
    if (isInSpace_) {
        for (const double distance : easedTurns(path_, start_, to_)) places_.push_back({distance, nullptr});
        return;
    }
    for (const MeasuredPath::Mark& mark : path_.marks()) {
        if (mark.isTurn && mark.distance > start_ && mark.distance < to_)
            places_.push_back({mark.distance, &mark.at});
    }
}

void SplineMesh::Shaping::spread(double low, double high, double count) {
    const auto isTaken = [this](double distance) {
        return isInSpace_ && std::ranges::any_of(places_, [&](const Place& place) {
                   return std::abs(place.distance - distance) < LeastGapInSpace;
               });
    };
    for (int i = 0; i <= int(count); ++i) {
        const double distance = low + (high - low) * i / count;
        if (distance > start_ && distance < to_ && !isTaken(distance)) places_.push_back({distance, nullptr});
    }
}

void SplineMesh::Shaping::shapeRings() {
    rings_.clear();
    for (const Place& place : places_) {
        const bool isDouble = !rings_.empty() && place.distance - from_ - rings_.back().distance < 1e-3;
        if (!isDouble) rings_.push_back(ringAt(place));
    }
    for (std::size_t i = 1; i + 1 < rings_.size(); ++i) {
        const Ring &before = rings_[i - 1], &after = rings_[i + 1];
        rings_[i].slope = (after.radius - before.radius) / float(after.distance - before.distance);
    }
}

Ring SplineMesh::Shaping::ringAt(const Place& place) const {
    SplineSample at = place.known  ? *place.known
                      : isInSpace_ ? eased(path_, place.distance, to_)
                                   : path_.at(place.distance);
    at = brought(body_.deformed(at, place.distance / path_.length()));
    at = isInSpace_ ? carriedOn(at) : upright(at);
    const double along = place.distance - from_;
    Ring ring{at, body_.radius * at.size * body_.thickness(along, length_), 0, along, isInSpace_};
    if (isInSpace_ && body_.neckLength > 0)  // no marking is cut off by the head
        ring.bare = 1 - clamp01(float(to_ - place.distance) / body_.neckLength * 2 - 1);
    return ring;
}

SplineSample SplineMesh::Shaping::brought(SplineSample at) const {
    if (!toOwn_) return at;
    at.position = toOwn_->point(at.position);
    at.forward = normalized(toOwn_->direction(at.forward));
    at.up = normalized(toOwn_->direction(at.up));
    return at;
}

// In space the sides are carried on from ring to ring, and never wind around the body.
SplineSample SplineMesh::Shaping::carriedOn(SplineSample at) const {
    const Vector3 up = rings_.empty() ? at.up : rings_.back().at.up;
    at.up = normalized(up - at.forward * dot(up, at.forward));
    // Each ring begins half a side further on, so a body looks round where it runs to the eye.
    at.up = Quaternion::about(at.forward, 180.0f / TubeSides) * at.up;
    return at;
}

void SplineMesh::Shaping::write(Mesh& mesh) const {
    if (!body_.isOpen) writeDome(mesh, rings_.front(), false);
    for (const Ring& ring : rings_) writeRing(mesh, ring);
    const bool hasHead = isInSpace_ && body_.neckLength > 0;  // it covers the end
    if (!body_.isOpen && !hasHead) writeDome(mesh, rings_.back(), true);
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
        if ((to - from) * path.length() > 1e-3) {
            Shaping shaping(*this, path, from * path.length(), to * path.length());
            shaping.placeRings();
            shaping.shapeRings();
            shaping.write(*mesh_);
        }
    }
    join(*mesh_);
    mesh_->trianglesFromAbove.clear();
    if (isSeenFromAbove) joinFromAbove(*mesh_);
    mesh_->changed();
}
