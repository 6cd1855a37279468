#include "extras.h"

#include <numeric>

namespace {

using Seat = Extras::Seat;

constexpr int GemKinds = 6;
constexpr float Elbowroom = 3.4f;  // between two things that ride
constexpr float GlueReach = 2.4f;
constexpr int Neck = strides(4), Tail = strides(4);  // nothing rides there

class Chooser {
public:
    Chooser(const Board& board, Random& random)
        : board_(board), random_(random), bare_(board.snakes().size()) {
        std::iota(bare_.begin(), bare_.end(), 0);
        firstGemKind_ = random.integer(0, GemKinds);
    }

    Extras extras;

    // Two that lie side by side. Both leave in the turn of the first, so the other's way must be free by
    // then.
    bool addGlue() {
        random_.shuffle(bare_);
        for (const int right : bare_) {
            for (const int left : bare_) {
                const auto isGone = [&](int blocker) { return blocker > right; };
                if (left >= right || meetsFixture(left) || meetsFixture(right) ||
                    !std::ranges::all_of(board_.blockersOf(left), isGone))
                    continue;
                const std::optional<Extras::Glue> glue = jointOf(right, left);
                if (!glue) continue;
                extras.glues.push_back({occupy(glue->right), occupy(glue->left)});
                std::erase_if(bare_, [&](int snake) {
                    return snake == glue->right.snake || snake == glue->left.snake;
                });
                return true;
            }
        }
        return false;
    }

    // A key rides on the middle of its snake.
    bool addLock(int padlocks) {
        const auto held = takeSeat([&](int snake) { return leavingBefore(snake) > padlocks; }, padlocks);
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

    // Only bumps burn its match, and a level spares few moves for them. So it rides where as many are to be
    // feared as set it off.
    bool addBomb(int ticks) {
        const auto seat = takeSeat([&](int snake) { return bumpsWith(snake) >= ticks; });
        if (seat) extras.bombs.push_back({*seat, ticks});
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
    std::optional<Seat> takeSeat(F&& suits, int places = 1) {
        const auto snake = take([&](int it) { return suits(it) && seatOn(it, places); });
        if (!snake) return {};
        const Seat seat = *seatOn(*snake, places);
        for (int i = 0; i < places; ++i) occupy(seat.further(i));
        return seat;
    }

    Seat occupy(Seat seat) {
        occupied_.push_back(placeOf(seat));
        return seat;
    }

    int sizeOf(int snake) const { return board_.snake(snake).size(); }
    Vector2 placeOf(Seat seat) const { return board_.snake(seat.snake).at(seat.node); }
    Seat middleOf(int snake) const { return {snake, sizeOf(snake) / 2}; }
    int leavingBefore(int snake) const { return int(board_.snakes().size()) - 1 - snake; }
    bool meetsFixture(int snake) const { return !board_.snake(snake).way.meets.empty(); }

    bool faces(int snake, int other) const { return board_.faces(snake, other); }
    bool facesSomebody(int snake) const {
        return std::ranges::any_of(board_.blockersOf(snake), [&](int other) { return faces(snake, other); });
    }
    bool isFaced(int snake) const {
        for (int other = 0; other < snake; ++other) {
            if (faces(other, snake)) return true;
        }
        return false;
    }
    // How many taps on snakes that nothing holds would end in a bump with it.
    std::ptrdiff_t bumpsWith(int snake) const {
        return std::ranges::count_if(bare_, [&](int tapped) {
            const int ahead = board_.aheadOf(tapped);
            return ahead >= 0 && (tapped == snake || ahead == snake);
        });
    }

    bool isVisible(Seat seat) const {
        const Vector2 at = placeOf(seat);
        const Survey::Spot& spot = board_.spotAt(at);
        return !spot.isNearCrossing && !spot.isNearHead && distanceTo(occupied_, at) > Elbowroom;
    }

    // As near to the middle of the body as can be, with room for so many things in a row.
    std::optional<Seat> seatOn(int snake, int places) const {
        for (int away = 0; away < sizeOf(snake); ++away) {
            const Seat seat{snake, middleOf(snake).node + (away % 2 ? -away : away) / 2};
            const Seat last = seat.further(places - 1);
            if (seat.node >= Neck && last.node < sizeOf(snake) - Tail && isVisible(seat) && isVisible(last))
                return seat;
        }
        return {};
    }

    std::optional<Extras::Glue> jointOf(int one, int other) const {
        for (Seat right{one, Neck}; right.node < sizeOf(one) - Tail; ++right.node) {
            for (Seat left{other, Neck}; left.node < sizeOf(other) - Tail; ++left.node) {
                if (length(placeOf(right) - placeOf(left)) < GlueReach && isVisible(right) && isVisible(left))
                    return Extras::Glue{right, left};
            }
        }
        return {};
    }

    const Board& board_;
    Random& random_;
    std::vector<int> bare_;
    Path occupied_;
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
                            times(recipe.ice, [&] { return chooser.addIce(); }) &&
                            times(recipe.bombs, [&] { return chooser.addBomb(recipe.tangle < 1 ? 2 : 1); }) &&
                            times(recipe.gems, [&] { return chooser.addGem(); });
    if (!isComplete) return {};
    return chooser.extras;
}
