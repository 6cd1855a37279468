// Snakes on a ground, laid so that they can always be solved.
//
// They are laid in the reverse order of their leaving: each new one has a free way out over everything that
// lies already, and may cross what lies there in an arch. So the last one laid can always leave first, then
// the one before it, and so on. What an arch covers can't move before the arch has gone, so no order of taps
// leads to a dead end.
//
// A board in space has several layers. Its snakes run up and down as well, and nobody needs an arch.
#pragma once

#include "ground.h"

struct LaidSnake {
    struct Node {
        Step at;
        bool isArch = false;  // passes over another body here
    };
    std::vector<Node> nodes;  // from the head to the tail
    Ground::Way way;
    int color = 0;

    bool liesOn(Step at) const { return std::ranges::find(nodes, at, &Node::at) != nodes.end(); }
};

class Board {
public:
    Board(const Recipe& recipe, Random& random);

    const Ground& ground() const { return ground_; }
    const std::vector<LaidSnake>& snakes() const { return snakes_; }  // the last one leaves first
    const LaidSnake& snake(int index) const { return snakes_[std::size_t(index)]; }
    // Who must leave before it can: those who lie on its way out or on itself.
    std::vector<int> blockersOf(int snake) const;
    bool isCrossed(Step at) const { return cell(at).over >= 0; }

    // All snakes found room, and nothing stands on the ground for show.
    bool isComplete() const;
    // A full board with crossings that waits as long as it should.
    float beauty() const;

private:
    struct Cell {
        int snake = -1;  // whose body lies here
        int over = -1;   // and whose arch passes above it
    };
    Cell& cell(Step at) { return cells_[std::size_t(ground_.indexOf(at))]; }
    const Cell& cell(Step at) const { return cells_[std::size_t(ground_.indexOf(at))]; }
    bool isFree(Step at) const { return ground_.mayHoldBody(at) && cell(at).snake < 0; }
    bool isInSpace() const { return recipe_->layers > 1; }

    bool layBestOfMany();
    std::optional<LaidSnake> sprout() const;
    void grow(LaidSnake& snake) const;
    bool tryToGrow(LaidSnake& snake, Step direction) const;
    bool canArchOver(Step at, Step direction) const;
    Step anyDirection() const;
    Step anySideOf(Step direction) const;
    float worth(const LaidSnake& candidate, const std::vector<int>& stillFree) const;
    int passersOf(int fixture) const;
    void fillGaps();
    void lengthen(int snake);
    void paint();
    int depth() const;

    const Recipe* recipe_;
    Random* random_;
    Ground ground_;
    std::vector<Cell> cells_;
    std::vector<LaidSnake> snakes_;
};
