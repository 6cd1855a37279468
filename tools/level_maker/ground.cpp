/*
 * Sizes a board, stands tubes, traps and propellers on it at random places, and then tells for a
 * given head whether it has a way out and which fixtures it meets there. The constructor settles
 * the half size first, because both the drawing of a fixture and the test for its room rely on it.
 * A fixture is added only if its clearing keeps off the edge and off the earlier ones. After that
 * the ground stays as it is, and wayOut follows a straight line, through one tube at most, and
 * puts the other fixtures to passes.
 */
#include "ground.h"

namespace {

using Fixture = Ground::Fixture;

constexpr float Tallness = 1.14f;  // of a board, as a phone shows it
constexpr float RoomOfAFixture = 55;
constexpr int PlacesTried = 200;  // for one fixture
constexpr float LaneLength = 5;
constexpr float Exact = 0.05f;                    // a way that is aimed
constexpr float PassingBy = 1.7f;                 // a way that plainly misses a tube or a trap
constexpr float BesideHub = 1.75f, Sweep = 3.3f;  // of a propeller

// Goes on from the last node, so the path must hold one already. The direction comes back changed,
// so the next piece joins on without a kink; the turn is spread evenly over the strides.
void extend(Path& path, Vector2& direction, float length, float turn = 0) {
    for (int i = 0; i < strides(length); ++i) {
        direction = bent(direction, turn / float(strides(length)));
        path.push_back(path.back() + direction * Stride);
    }
}

// A tube bends once and has straight ends.
Fixture draw(Fixture::Kind kind, Vector2 start, Random& random) {
    // A propeller keeps just this one node, its hub.
    Fixture fixture{kind, {start}};
    Vector2 direction = heading(random.real(0, FullTurn));
    if (kind == Fixture::Trap) extend(fixture.path, direction, LaneLength);
    if (kind == Fixture::Tube) {
        extend(fixture.path, direction, 2);
        const float turn = random.real(1.1f, 1.9f);
        extend(fixture.path, direction, 4, random.chance(0.5f) ? turn : -turn);
        extend(fixture.path, direction, 2);
    }
    return fixture;
}

// Looking out of that end.
Ground::Start mouthOf(const Path& tube, bool isFirst) {
    if (isFirst) return {tube[0], normalized(tube[0] - tube[1])};
    return {tube.back(), normalized(tube.back() - tube.end()[-2])};
}

}  // namespace

float Ground::Way::distanceTo(Vector2 point) const {
    float least = Far;
    for (const Stretch& stretch : stretches) least = std::min(least, stretch.distanceTo(point));
    return least;
}

Ground::Ground(const Recipe& recipe, Random& random) : outline_(outlineOf(recipe)) {
    const float area = float(recipe.snakes + 1) * recipe.room +
                       float(recipe.tubes + recipe.traps + recipe.propellers) * RoomOfAFixture;
    // The area is the width times 1.14 times the width: 456 gives a width of 20 and a half size of
    // 10 by 11.4.
    if (outline_.pieces.empty()) halfSize_ = Vector2{1, Tallness} * std::sqrt(area / Tallness) / 2;
    // A square fits onto itself after a quarter turn, which the taller board would not.
    if (recipe.fold > 2) halfSize_ = Vector2{1, 1} * std::sqrt(area) / 2;
    // The box stays centred on the origin, so the farther side of a lopsided picture sets the half
    // size for both.
    for (const Outline::Piece& piece : outline_.pieces) {
        for (const Vector2 node : piece.nodes)
            halfSize_ = {std::max(halfSize_.x, std::abs(node.x)), std::max(halfSize_.y, std::abs(node.y))};
    }
    for (int i = 0; i < recipe.propellers; ++i) add(Fixture::Propeller, random);
    for (int i = 0; i < recipe.tubes; ++i) add(Fixture::Tube, random);
    for (int i = 0; i < recipe.traps; ++i) add(Fixture::Trap, random);
}

bool Ground::isInside(Vector2 point) const {
    if (!outline_.pieces.empty()) return outline_.holds(point);
    return std::abs(point.x) < halfSize_.x && std::abs(point.y) < halfSize_.y;
}

void Ground::add(Fixture::Kind kind, Random& random) {
    for (int i = 0; i < PlacesTried; ++i) {
        const Fixture fixture = draw(kind, random.inCircle() * halfSize_, random);
        if (hasRoomFor(fixture)) return fixtures_.push_back(fixture);
    }
    // Nothing is thrown: the ground goes on without this fixture, and its owner has to ask
    // isComplete.
    isComplete_ = false;
}

// Each point of the clearing is pushed away from the board's centre by the reach and must still be
// inside. Between two fixtures the reaches add up: a tube's 1.7 and a propeller's 3.5 keep their
// points at least 5.2 apart.
bool Ground::hasRoomFor(const Fixture& fixture) const {
    const auto [clearing, reach] = clearingOf(fixture);
    return std::ranges::all_of(clearing, [&, reach = reach](Vector2 point) {
        const auto isNear = [&](const Fixture& other) {
            const auto [its, itsReach] = clearingOf(other);
            return distanceTo(its, point) < reach + itsReach;
        };
        return isInside(point + normalized(point) * reach) && std::ranges::none_of(fixtures_, isNear);
    });
}

std::pair<Path, float> Ground::clearingOf(const Fixture& fixture) {
    if (fixture.kind == Fixture::Propeller) return {fixture.path, Sweep + 0.2f};
    Path path = fixture.path;
    if (fixture.kind == Fixture::Trap) return {path, 2};
    // A point one unit ahead of either mouth keeps the entrance open too. The mouths are read from
    // fixture.path, since the copy has a new last node after the first round.
    for (const bool isFirst : {true, false}) {
        const auto [mouth, out] = mouthOf(fixture.path, isFirst);
        path.push_back(mouth + out);
    }
    return {path, 1.7f};
}

// The head is set back by 3 to 9 units on the very line that wayOut accepts: into a mouth, over a
// trap's last node, or 1.75 to one side of a hub. Whether that spot is on the board or free isn't
// looked at here.
Ground::Start Ground::facing(const Fixture& fixture, Random& random) {
    const bool isFirst = random.chance(0.5f);
    const float away = random.real(3, 9);
    if (fixture.kind == Fixture::Tube) {
        const auto [mouth, out] = mouthOf(fixture.path, isFirst);
        return {mouth + out * away, -out};
    }
    if (fixture.kind == Fixture::Trap) {
        const Vector2 ahead = heading(random.real(0, FullTurn));
        return {fixture.path.back() - ahead * away, ahead};
    }
    const Vector2 ahead = heading(float(random.integer(0, 4)) * FullTurn / 4);
    return {fixture.path[0] + leftOf(ahead) * (isFirst ? BesideHub : -BesideHub) - ahead * away, ahead};
}

Stretch Ground::toTheEdge(Start start) const {
    constexpr float Beyond = 2;
    // How far one must go until this coordinate is 2 beyond its edge. From 4, with a half size of
    // 10 and 0.5 gained per unit, that is (12 - 4) / 0.5 = 16; with -0.5 it is 32. A coordinate
    // that hardly changes gives Far, so that the other one decides.
    const auto reach = [](float from, float ahead, float half) {
        return std::abs(ahead) < 1e-4f ? Far : (std::copysign(half + Beyond, ahead) - from) / ahead;
    };
    return {start.head, start.ahead,
            std::min(reach(start.head.x, start.ahead.x, halfSize_.x),
                     reach(start.head.y, start.ahead.y, halfSize_.y))};
}

std::optional<Ground::Way> Ground::wayOut(Start start) const {
    Way way{{toTheEdge(start)}};
    int tube = -1;
    // The tube is looked for before anything else, because entering it cuts the first stretch
    // short, and that stretch must have its final length when the other fixtures are checked.
    for (int i = 0; i < int(fixtures_.size()) && tube < 0; ++i) {
        const auto& [kind, path] = fixtures_[std::size_t(i)];
        if (kind != Fixture::Tube) continue;
        for (const bool isFirst : {true, false}) {
            const auto [mouth, out] = mouthOf(path, isFirst);
            // The line must hit the mouth within 0.05 and run against its outward direction to
            // within some eight degrees.
            if (way.stretches[0].distanceTo(mouth) > Exact || dot(out, start.ahead) > -0.99f) continue;
            way.stretches[0].length = length(mouth - start.head);
            way.stretches.push_back(toTheEdge(mouthOf(path, !isFirst)));
            way.meets.push_back(tube = i);
            break;
        }
    }
    // The tube that is taken is left out, since its own nodes lie too near to the stretches.
    for (int i = 0; i < int(fixtures_.size()); ++i) {
        for (std::size_t leg = 0; i != tube && leg < way.stretches.size(); ++leg) {
            if (!passes(way.stretches[leg], i, way)) return {};
        }
    }
    return way;
}

// A fixture that is near enough to matter goes into way.meets before it is judged. On false the
// list is left like that, which does no harm as wayOut then drops the whole way.
bool Ground::passes(const Stretch& stretch, int fixture, Way& way) const {
    const auto& [kind, path] = fixtures_[std::size_t(fixture)];
    const auto isPassedBy = [&](Vector2 node) { return stretch.distanceTo(node) >= PassingBy; };
    if (kind == Fixture::Tube) return std::ranges::all_of(path, isPassedBy);

    const float first = stretch.distanceTo(path.front()), last = stretch.distanceTo(path.back());
    if (kind == Fixture::Propeller ? first > Sweep : std::ranges::all_of(path, isPassedBy)) return true;
    way.meets.push_back(fixture);
    if (way.stretches.size() > 1) return false;  // nobody can time a passage that begins in a tube
    if (kind == Fixture::Propeller) return std::abs(first - BesideHub) < Exact;
    // The way must cross the last node and stay more than 4 from the first. Square across a lane
    // of 5 it does; at 30 degrees to the lane it comes within 2.5 of the first node and is
    // refused.
    return last < Exact && first > LaneLength * 0.8f;
}
