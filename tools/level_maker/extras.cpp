#include "extras.h"

#include <numeric>

namespace {

using Seat = Extras::Seat;

constexpr int GemKinds = 6;
constexpr int Elbowroom = 2;  // steps between two things that ride

class Chooser {
public:
    Chooser(const Board& board, Random& random)
        : board_(board), random_(random), bare_(board.snakes().size()) {
        std::iota(bare_.begin(), bare_.end(), 0);
        firstGemKind_ = random.integer(0, GemKinds);
    }

    Extras extras;

    // Neighbours in the order of leaving, neither of which waits for the other.
    bool addGlue() {
        const auto right = take([&](int snake) {
            return contains(bare_, snake - 1) && !contains(board_.blockersOf(snake - 1), snake) &&
                   jointOf(snake);
        });
        if (!right) return false;
        const Extras::Glue glue = *jointOf(*right);
        std::erase(bare_, glue.left.snake);
        extras.glues.push_back({occupy(glue.right), occupy(glue.left)});
        return true;
    }

    // A key rides on the middle of its snake.
    bool addLock(int padlocks) {
        const auto held = takeSeat([&](int snake) { return leavingBefore(snake) > padlocks; });
        if (!held) return false;
        Extras::Lock& lock = extras.locks.emplace_back(Extras::Lock{*held});
        for (int i = 0; i < padlocks; ++i) {
            const auto key =
                take([&](int snake) { return snake > held->snake && isVisible(middleOf(snake)); });
            if (!key) return false;
            lock.keys.push_back(occupy(middleOf(*key)).snake);
        }
        return true;
    }

    bool addIce() {
        const auto snake = take([&](int it) { return leavingBefore(it) > 0 && isVisible(middleOf(it)); });
        if (!snake) return false;
        occupy(middleOf(*snake));
        extras.ice.push_back({*snake, std::min(leavingBefore(*snake), random_.integer(2, 5))});
        return true;
    }

    bool addBomb() {
        const auto seat = takeSeat([&](int snake) { return isBlocked(snake); });
        if (seat) extras.bombs.push_back({*seat, 3 + leavingBefore(seat->snake) / 4});
        return seat.has_value();
    }

    // One that is worth watching: it faces somebody, or somebody faces it.
    bool addHungry() {
        const auto snake = take([&](int it) { return facesSomebody(it) || isFaced(it); });
        if (snake) extras.hungry.push_back(*snake);
        return snake.has_value();
    }

    // The level is won with its last gem, so the first one rides on the snake that leaves last.
    bool addGem() {
        const int last = bare_.empty() ? -1 : std::ranges::min(bare_);
        const auto seat = takeSeat([&](int snake) { return !extras.gems.empty() || snake <= last + 1; });
        if (seat) extras.gems.push_back({*seat, (firstGemKind_ + int(extras.gems.size()) / 2) % GemKinds});
        return seat.has_value();
    }

private:
    // Any snake that has nothing yet, and suits.
    template <class F>
    std::optional<int> take(F&& suits) {
        random_.shuffle(bare_);
        const auto found = std::ranges::find_if(bare_, suits);
        if (found == bare_.end()) return {};
        const int snake = *found;
        bare_.erase(found);
        return snake;
    }

    template <class F>
    std::optional<Seat> takeSeat(F&& suits) {
        const auto snake = take([&](int it) { return suits(it) && seatOn(it); });
        if (!snake) return {};
        return occupy(*seatOn(*snake));
    }

    Seat occupy(Seat seat) {
        occupied_.push_back(placeOf(seat));
        return seat;
    }

    const std::vector<LaidSnake::Node>& nodesOf(int snake) const { return board_.snake(snake).nodes; }
    Step placeOf(Seat seat) const { return nodesOf(seat.snake)[std::size_t(seat.node)].at; }
    Seat middleOf(int snake) const { return {snake, int(nodesOf(snake).size()) / 2}; }
    int leavingBefore(int snake) const { return int(board_.snakes().size()) - 1 - snake; }
    bool isBlocked(int snake) const { return !board_.blockersOf(snake).empty(); }

    bool faces(int snake, int other) const {
        return std::ranges::any_of(board_.snake(snake).way.nodes,
                                   [&](Step at) { return board_.snake(other).liesOn(at); });
    }
    bool facesSomebody(int snake) const {
        return std::ranges::any_of(board_.blockersOf(snake), [&](int other) { return faces(snake, other); });
    }
    bool isFaced(int snake) const {
        for (int other = 0; other < snake; ++other) {
            if (faces(other, snake)) return true;
        }
        return false;
    }

    bool isVisible(Seat seat) const {
        const Step at = placeOf(seat);
        return !board_.isCrossed(at) && std::ranges::none_of(occupied_, [&](Step other) {
            return stepsBetween(at, other) <= Elbowroom;
        });
    }

    // Where the body runs straight, as near to its middle as can be.
    std::optional<Seat> seatOn(int snake) const {
        for (int node = middleOf(snake).node; node > 1; --node) {
            const Step before = placeOf({snake, node - 1}), after = placeOf({snake, node + 1});
            if ((before.x == after.x || before.y == after.y) && isVisible({snake, node}))
                return Seat{snake, node};
        }
        return {};
    }

    // Where it lies side by side with the one that leaves next.
    std::optional<Extras::Glue> jointOf(int snake) const {
        for (Seat right{snake, 2}; right.node + 2 < int(nodesOf(snake).size()); ++right.node) {
            for (Seat left{snake - 1, 2}; left.node + 2 < int(nodesOf(snake - 1).size()); ++left.node) {
                if (stepsBetween(placeOf(right), placeOf(left)) == 1 && isVisible(right) && isVisible(left))
                    return Extras::Glue{right, left};
            }
        }
        return {};
    }

    const Board& board_;
    Random& random_;
    std::vector<int> bare_;
    std::vector<Step> occupied_;
    int firstGemKind_;
};

template <class F>
bool times(int count, F&& add) {
    while (count-- > 0) {
        if (!add()) return false;
    }
    return true;
}

}  // namespace

// What is hardest to place comes first.
std::optional<Extras> chooseExtras(const Recipe& recipe, const Board& board, Random& random) {
    Chooser chooser(board, random);
    const bool isComplete = times(recipe.glue, [&] { return chooser.addGlue(); }) &&
                            times(recipe.doubleKeys, [&] { return chooser.addLock(2); }) &&
                            times(recipe.keys, [&] { return chooser.addLock(1); }) &&
                            times(recipe.hungry, [&] { return chooser.addHungry(); }) &&
                            times(recipe.bombs, [&] { return chooser.addBomb(); }) &&
                            times(recipe.ice, [&] { return chooser.addIce(); }) &&
                            times(recipe.gems, [&] { return chooser.addGem(); });
    if (!isComplete) return {};
    return chooser.extras;
}
