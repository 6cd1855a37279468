#include "ground.h"

#include <cmath>

namespace {

using Fixture = Ground::Fixture;

constexpr int PlacesTried = 60;  // for one fixture
constexpr int LaneLength = 4;

// Both run from −1 to 1.
bool isInside(Shape shape, float x, float y) {
    switch (shape) {
        case Shape::Plain: return true;
        case Shape::Round: return std::hypot(x, y) < 1.02f;
        case Shape::Diamond: return std::abs(x) + std::abs(y) < 1.15f;
        case Shape::Ring: return std::hypot(x, y) < 1.08f && std::hypot(x, y) > 0.4f;
        case Shape::Cross: return std::abs(x) < 0.5f || std::abs(y) < 0.42f;
        case Shape::Heart:
            return y > 0.35f ? std::hypot(std::abs(x) - 0.52f, (y - 0.45f) * 0.9f) < 0.5f
                             : std::abs(x) < std::min(1.0f, 0.95f * (y + 1.08f));
    }
    return true;
}

void extend(std::vector<Step>& path, Step direction, int steps) {
    for (int i = 0; i < steps; ++i) path.push_back(path.back() + direction);
}

// A tube bends once or twice. Both of its ends run straight, so that a snake comes out along the lattice.
Fixture draw(Fixture::Kind kind, Step middle, Random& random) {
    if (kind == Fixture::Propeller) return {kind, {middle}};
    const Step first = Directions[random.integer(0, FlatDirections)];
    Fixture fixture{kind, {middle - first - first}};
    extend(fixture.nodes, first, kind == Fixture::Trap ? LaneLength - 1 : 2);
    if (kind == Fixture::Trap) return fixture;
    extend(fixture.nodes, random.chance(0.5f) ? rightOf(first) : -rightOf(first), 2);
    if (random.chance(0.4f)) extend(fixture.nodes, first, 2);
    return fixture;
}

// What must stay free of bodies around it: the nodes before a tube's mouths, and all that an arm sweeps.
std::vector<Step> clearingOf(const Fixture& fixture) {
    const std::vector<Step>& nodes = fixture.nodes;
    if (fixture.kind == Fixture::Trap) return {};
    if (fixture.kind == Fixture::Tube)
        return {nodes[0] + nodes[0] - nodes[1], nodes.back() + nodes.back() - nodes.end()[-2]};
    std::vector<Step> around;
    for (const Step side : {Step{0, 1}, Step{1, 0}, Step{0, -1}, Step{-1, 0}}) {
        around.push_back(nodes[0] + side);
        around.push_back(nodes[0] + side + rightOf(side));
    }
    return around;
}

}  // namespace

Ground::Ground(const Recipe& recipe, Random& random)
    : width_(recipe.width),
      height_(recipe.height),
      layers_(recipe.layers),
      places_(std::size_t(width_ * height_ * layers_)) {
    cutOut(recipe.shape);
    for (int i = 0; i < recipe.propellers; ++i) add(Fixture::Propeller, random);
    for (int i = 0; i < recipe.tubes; ++i) add(Fixture::Tube, random);
    for (int i = 0; i < recipe.traps; ++i) add(Fixture::Trap, random);
}

int Ground::indexOf(Step at) const {
    if (at.x < 0 || at.y < 0 || at.layer < 0) return -1;
    if (at.x >= width_ || at.y >= height_ || at.layer >= layers_) return -1;
    return (at.layer * height_ + at.y) * width_ + at.x;
}

int Ground::room() const { return int(std::ranges::count(places_, Use::Open, &Place::use)); }

void Ground::cutOut(Shape shape) {
    const auto scaled = [](int node, int nodes) { return float(2 * node + 1) / float(nodes) - 1; };
    for (int i = 0; i < size(); ++i) {
        if (!isInside(shape, scaled(i % width_, width_), scaled(i / width_ % height_, height_)))
            places_[std::size_t(i)].use = Use::Clear;
    }
}

void Ground::add(Fixture::Kind kind, Random& random) {
    for (int i = 0; i < PlacesTried; ++i) {
        const Step middle{random.integer(3, width_ - 3), random.integer(3, height_ - 3)};
        if (tryToAdd(draw(kind, middle, random))) return;
    }
    isComplete_ = false;
}

bool Ground::tryToAdd(const Fixture& fixture) {
    const std::vector<Step> clearing = clearingOf(fixture);
    const auto isOpen = [this](Step at) { return mayHoldBody(at); };
    if (!std::ranges::all_of(fixture.nodes, isOpen) || !std::ranges::all_of(clearing, isOpen)) return false;
    const int index = int(fixtures_.size());
    for (const Step at : fixture.nodes)
        place(at) = {fixture.kind == Fixture::Trap ? Use::Clear : Use::Solid, index};
    for (const Step at : clearing) place(at) = {Use::Clear, index};
    fixtures_.push_back(fixture);
    return true;
}

std::optional<Ground::Way> Ground::wayOut(Step head, Step ahead) const {
    Way way;
    const auto meet = [&](int fixture) {
        if (!contains(way.meets, fixture)) way.meets.push_back(fixture);
    };
    for (Step at = head + ahead; indexOf(at) >= 0; at = at + ahead) {
        way.nodes.push_back(at);
        const auto [use, index] = place(at);
        if (index < 0) continue;
        auto [kind, nodes] = fixtures_[std::size_t(index)];
        if (at == nodes.back()) std::ranges::reverse(nodes);
        const bool isAtEnd = at == nodes.front();

        if (kind == Fixture::Propeller) {
            if (use == Use::Solid || way.nodes.size() == 1) return {};
            meet(index);
        } else if (kind == Fixture::Trap) {  // it catches where it rests, at either end of its lane
            if (contains(nodes, at + ahead) || way.nodes.size() == 1) return {};
            if (isAtEnd) meet(index);
        } else if (use == Use::Solid) {
            if (!isAtEnd || at + ahead != nodes[1] || contains(way.meets, index)) return {};
            meet(index);
            at = nodes.back();
            ahead = at - nodes.end()[-2];
        }
    }
    return way;
}
