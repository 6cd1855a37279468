// A board of snakes on a lattice, made so that it can always be solved.
//
// Snakes are laid in the reverse order of their leaving: each new one has a free way out over everything that
// lies already, and may cross what lies there in an arch. So the last one laid can always leave first, then
// the one before it, and so on. What an arch covers can't move before the arch has gone, so no order of taps
// leads to a dead end.
//
// A tube carries one snake over a body that would lie in its way for good. Nobody else's way touches its
// ends.
//
// A board in space has several layers. Its snakes run up and down as well, and nobody needs an arch.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/random.h"

struct Step {
    int x = 0, y = 0, layer = 0;
    bool operator==(const Step&) const = default;
};
constexpr Step operator+(Step a, Step b) { return {a.x + b.x, a.y + b.y, a.layer + b.layer}; }
constexpr Step operator-(Step a) { return {-a.x, -a.y, -a.layer}; }
constexpr Step operator-(Step a, Step b) { return a + -b; }

struct LaidSnake {
    struct Node {
        Step at;
        bool isArch = false;  // passes over another body here
    };
    struct Tube {
        Step entry, exit;
    };
    std::vector<Node> nodes;   // from the head to the tail
    Step ahead;                // where the head looks
    std::optional<Tube> tube;  // on its way out
    int color = 0;
};

// What one level is to be like.
struct Recipe {
    int id = 0;
    unsigned seed = 0;
    int snakes = 3;
    int width = 0, height = 0;  // of the lattice; 0: as large as that many snakes need
    int layers = 1;             // more than one: in space
    int shortest = 0, longest = 0;
    float tangle = 0.5f;  // 0: most snakes can leave at once; 1: each waits for others
    int tubes = 0;
    int keys = 0, ice = 0, glue = 0, bombs = 0, hungry = 0, gems = 0;
    int traps = 0, propellers = 0, balls = 0;  // one of these at most
};

class Board {
public:
    Board(const Recipe& recipe, Random& random);

    bool isComplete() const { return int(snakes_.size()) == recipe_.snakes && tubes() == recipe_.tubes; }
    const std::vector<LaidSnake>& snakes() const { return snakes_; }  // the last one leaves first
    // How hard it is: the longest row of snakes that wait for each other, and how many may leave at once.
    int depth() const;
    int freeSnakes() const;
    int arches() const;
    int tubes() const;
    float beauty() const;
    std::vector<int> blockersOf(int snake) const;
    bool isCrossed(Step at) const { return cell(at)->over >= 0; }
    bool isFree(Step at) const { return cell(at) && cell(at)->snake < 0 && !cell(at)->isTubeEnd; }
    bool isOpen(Step at) const { return !cell(at) || isFree(at); }  // as is all that lies around the board
    bool isWayOut(Step at) const;                                   // of anybody

private:
    struct Cell {
        int snake = -1;  // whose body lies here
        int over = -1;   // and whose arch passes above it
        bool isTubeEnd = false;
    };
    Cell* cell(Step at);
    const Cell* cell(Step at) const { return const_cast<Board*>(this)->cell(at); }
    bool isInSpace() const { return recipe_.layers > 1; }
    Step anyDirection() const;
    Step anySideOf(Step direction) const;
    bool canArchOver(Step at, Step direction) const;
    std::vector<Step> wayOf(const LaidSnake& snake) const;
    bool hasWayOut(LaidSnake& snake) const;
    LaidSnake grow() const;
    float worth(const LaidSnake& snake) const;
    void lay(const LaidSnake& snake);
    void paint();

    Recipe recipe_;
    Random* random_;
    std::vector<Cell> cells_;
    std::vector<LaidSnake> snakes_;
};
