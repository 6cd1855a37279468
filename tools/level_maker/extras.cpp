#include "extras.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr int GemKinds = 6;

class Chooser {
public:
    Chooser(const Board& board, Random& random)
        : board_(board), random_(random), free_(board.snakes().size()) {
        std::iota(free_.begin(), free_.end(), 0);
    }

    // Any snake without anything that suits; −1 for none.
    template <class F>
    int take(F&& suits) {
        random_.shuffle(free_);
        const auto found = std::ranges::find_if(free_, suits);
        if (found == free_.end()) return -1;
        const int snake = *found;
        free_.erase(found);
        return snake;
    }
    bool isFree(int snake) const { return std::ranges::find(free_, snake) != free_.end(); }

    // How many have left by the time it can.
    int before(int snake) const { return int(board_.snakes().size()) - 1 - snake; }

private:
    const Board& board_;
    Random& random_;
    std::vector<int> free_;
};

// A place in the middle of a body that runs straight and that nobody crosses.
int openNode(const Board& board, int snake) {
    const std::vector<LaidSnake::Node>& nodes = board.snakes()[std::size_t(snake)].nodes;
    for (std::size_t i = nodes.size() / 2; i > 1; --i) {
        const Step before = nodes[i - 1].at, after = nodes[i + 1].at;
        const bool isStraight = before.x == after.x || before.y == after.y;
        if (isStraight && !nodes[i].isArch && !board.isCrossed(nodes[i].at)) return int(i);
    }
    return -1;
}

// Where two bodies lie side by side.
std::optional<Extras::Glue> joint(const Board& board, int right, int left) {
    const auto& a = board.snakes()[std::size_t(right)].nodes;
    const auto& b = board.snakes()[std::size_t(left)].nodes;
    for (std::size_t i = 2; i + 1 < a.size(); ++i) {
        for (std::size_t j = 2; j + 1 < b.size(); ++j) {
            const int apart = std::abs(a[i].at.x - b[j].at.x) + std::abs(a[i].at.y - b[j].at.y);
            if (apart == 1 && !board.isCrossed(a[i].at) && !board.isCrossed(b[j].at))
                return Extras::Glue{{right, int(i)}, {left, int(j)}};
        }
    }
    return {};
}

// All paths that the board has room for. Right before a head there is none.
std::vector<std::vector<Step>> trapPaths(const Recipe& recipe, const Board& board) {
    const auto isFaced = [&](Step at) {
        return std::ranges::any_of(
            board.snakes(), [&](const LaidSnake& snake) { return snake.nodes[0].at + snake.ahead == at; });
    };
    std::vector<std::vector<Step>> paths;
    for (int x = 0; x < recipe.width; ++x) {
        for (int y = 0; y < recipe.height; ++y) {
            if (!board.isFree({x, y}) || !board.isWayOut({x, y}) || isFaced({x, y})) continue;
            for (const Step way : {Step{0, 1}, Step{1, 0}, Step{0, -1}, Step{-1, 0}}) {
                std::vector<Step> path{{x, y}};
                for (Step at = path[0] + way; path.size() < 5 && board.isFree(at); at = at + way) {
                    if (isFaced(at)) break;
                    path.push_back(at);
                    if (path.size() > 2 && !board.isWayOut(at)) paths.push_back(path);
                }
            }
        }
    }
    return paths;
}

// Where an arm can turn, and reaches a way out beside its hub.
std::vector<Step> hubsOn(const Recipe& recipe, const Board& board) {
    std::vector<Step> hubs;
    for (int x = 0; x < recipe.width; ++x) {
        for (int y = 0; y < recipe.height; ++y) {
            bool isOpen = !board.isWayOut({x, y}), reaches = false;
            for (int side = -1; side <= 1; ++side) {
                for (int up = -1; up <= 1; ++up) isOpen &= board.isOpen({x + side, y + up});
                reaches |= board.isWayOut({x + side, y}) || board.isWayOut({x, y + side});
            }
            if (isOpen && reaches) hubs.push_back({x, y});
        }
    }
    return hubs;
}

}  // namespace

Extras::Extras(const Recipe& recipe, const Board& board, Random& random) {
    Chooser chooser(board, random);
    // Neighbours in the order of leaving, neither of which waits for the other.
    for (int i = 0; i < recipe.glue; ++i) {
        std::optional<Glue> found;
        const int right = chooser.take([&](int snake) {
            if (snake == 0 || !chooser.isFree(snake - 1)) return false;
            const std::vector<int> waitsFor = board.blockersOf(snake - 1);
            if (std::ranges::find(waitsFor, snake) != waitsFor.end()) return false;
            found = joint(board, snake, snake - 1);
            return found.has_value();
        });
        if (right < 0) return;
        chooser.take([&](int snake) { return snake == right - 1; });
        glues.push_back(*found);
    }
    for (int i = 0; i < recipe.keys; ++i) {
        const int held =
            chooser.take([&](int snake) { return chooser.before(snake) > 1 && openNode(board, snake) >= 0; });
        const int key = chooser.take([&](int snake) { return snake > held; });
        if (held < 0 || key < 0) return;
        locks.push_back({held, key, openNode(board, held)});
    }
    for (int i = 0; i < recipe.ice; ++i) {
        const int snake = chooser.take([&](int snake) { return chooser.before(snake) > 0; });
        if (snake < 0) return;
        ice.push_back({snake, std::min(chooser.before(snake), random.integer(1, 5))});
    }
    for (int i = 0; i < recipe.bombs; ++i) {
        const int snake = chooser.take([&](int snake) { return chooser.before(snake) > 0; });
        if (snake < 0) return;
        bombs.push_back({snake, 3 + chooser.before(snake) / 4});
    }
    for (int i = 0; i < recipe.hungry; ++i) {
        const int snake = chooser.take([&](int snake) { return chooser.before(snake) > 0; });
        if (snake < 0) return;
        hungry.push_back(snake);
    }
    const int firstKind = random.integer(0, GemKinds);
    for (int i = 0; i < recipe.gems; ++i) {
        const int snake = chooser.take([](int) { return true; });
        if (snake < 0) return;
        gems.push_back({snake, (firstKind + i / 2) % GemKinds});
    }
    if (recipe.traps > 0) {
        if (const auto paths = trapPaths(recipe, board); !paths.empty()) traps.push_back(random.pick(paths));
    }
    if (recipe.propellers > 0) {
        if (const auto hubs = hubsOn(recipe, board); !hubs.empty()) propellers.push_back(random.pick(hubs));
    }
}

bool Extras::isComplete(const Recipe& recipe) const {
    return int(locks.size()) == recipe.keys && int(ice.size()) == recipe.ice &&
           int(glues.size()) == recipe.glue && int(bombs.size()) == recipe.bombs &&
           int(hungry.size()) == recipe.hungry && int(gems.size()) == recipe.gems &&
           int(traps.size()) == recipe.traps && int(propellers.size()) == recipe.propellers;
}
