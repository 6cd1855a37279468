/*
 * Lays snakes one after another on a lattice, taking the best of many random candidates each time.
 * A candidate needs a straight way out that is free of the bodies laid before it, while its own
 * body may block theirs. So the last one laid can leave first, and knotInSpace turns the order
 * round at the end. If no candidate fits at some point, the whole knot is given up.
 */
#include "space.h"

#include "plane.h"

namespace {

using Nodes = std::vector<Vector3>;

constexpr int Candidates = 600;  // of which the best one is laid
constexpr float NodesForRoom = 0.15f;
constexpr int Shortest = 6, Longest = 9;  // in nodes
constexpr Vector3 Directions[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};

class Lattice {
public:
    Lattice(const Recipe& recipe, Random& random) : random_(random), layers_(recipe.layers) {
        // Room becomes nodes, shared among the layers: 20 snakes with a room of 51 on 2 layers
        // need 153 nodes, 76.5 a layer, so the side is 9.
        side_ = int(std::ceil(std::sqrt(float(recipe.snakes) * recipe.room * NodesForRoom / float(layers_))));
    }

    struct Snake {
        Nodes body, way;  // both from the head on
    };
    std::vector<Snake> snakes;

    bool layBestOfMany() {
        std::optional<Snake> best;
        float most = -Far;
        for (int i = 0; i < Candidates; ++i) {
            const std::optional<Snake> snake = anySnake();
            if (!snake || worth(*snake) <= most) continue;
            most = worth(*snake);
            best = snake;
        }
        if (!best) return false;
        // The way isn't taken, just the body: later snakes may lie across the way, and that is
        // what makes the knot.
        taken_.insert(taken_.end(), best->body.begin(), best->body.end());
        snakes.push_back(*best);
        return true;
    }

private:
    bool isInside(Vector3 at) const {
        // Layers are counted along y, so it has a bound of its own.
        return std::min({at.x, at.y, at.z}) >= 0 && std::max(at.x, at.z) < float(side_) &&
               at.y < float(layers_);
    }

    // The two nodes behind the head lie in a line, so that the body keeps its shape when it sets out.
    std::optional<Snake> anySnake() const {
        const Vector3 head{float(random_.integer(0, side_)), float(random_.integer(0, layers_)),
                           float(random_.integer(0, side_))};
        Vector3 direction = Directions[random_.integer(0, 6)];
        Snake snake;
        // The direction points from the head to the tail, so the way out runs against it to the
        // edge. A body met there was laid earlier and leaves later, so it would still be in the
        // way.
        for (Vector3 at = head - direction; isInside(at); at = at - direction) {
            if (contains(taken_, at)) return {};
            snake.way.push_back(at);
        }
        // The snake's own way is excluded too, or it would block itself.
        const auto suits = [&](Vector3 at) {
            return isInside(at) && !contains(taken_, at) && !contains(snake.body, at) &&
                   !contains(snake.way, at);
        };
        for (Vector3 at = head; snake.body.size() < 3; at = at + direction) {
            if (!suits(at)) return {};
            snake.body.push_back(at);
        }
        // A step that doesn't suit costs a try and another is drawn; the limit of 36 ends the
        // search in a dead end.
        for (int tries = 0; tries < 4 * Longest && int(snake.body.size()) < Longest; ++tries) {
            const Vector3 next = snake.body.back() + Directions[random_.integer(0, 6)];
            if (suits(next)) snake.body.push_back(next);
        }
        if (int(snake.body.size()) < Shortest) return {};
        return snake;
    }

    // It stands in the way of those who were still free, and keeps near the middle.
    float worth(const Snake& candidate) const {
        const auto blocks = [](const Nodes& bodies, const Snake& snake) {
            return std::ranges::any_of(snake.way, [&](Vector3 at) { return contains(bodies, at); });
        };
        // Snakes that are already blocked don't count, so a candidate gains by holding up those
        // that could still leave.
        const auto blocked = std::ranges::count_if(
            snakes, [&](const Snake& it) { return !blocks(taken_, it) && blocks(candidate.body, it); });
        const Vector3 middle = Vector3(float(side_ - 1), float(layers_ - 1), float(side_ - 1)) / 2;
        float apart = 0;
        for (const Vector3 at : candidate.body) apart += length(at - middle) / float(candidate.body.size());
        // Blocking 2 free snakes, with 4 nodes of way and a mean distance of 3 from the middle, is
        // worth 6 + 2.4 - 3 = 5.4.
        return 3 * float(blocked) + 0.6f * float(candidate.way.size()) - apart;
    }

    Random& random_;
    int layers_, side_;
    Nodes taken_;
};

}  // namespace

std::optional<SpaceKnot> knotInSpace(const Recipe& recipe, Random& random) {
    Lattice lattice(recipe, random);
    for (int i = 0; i < recipe.snakes; ++i) {
        if (!lattice.layBestOfMany()) return {};
    }
    SpaceKnot knot;
    // Bodies were built from the head on and are turned round as well, to run from tail to head.
    for (auto snake = lattice.snakes.rbegin(); snake != lattice.snakes.rend(); ++snake)
        knot.snakes.emplace_back(snake->body.rbegin(), snake->body.rend());
    return knot;
}
