// Snakes on a ground, laid so that they can always be solved.
//
// They are laid in the reverse order of their leaving: each new one has a free way out past everything that
// lies already, and crosses what lies there in arches. So the last one laid can always leave first, then
// the one before it, and so on. What an arch covers can't move before the arch has gone, so no order of taps
// leads to a dead end. Each snake is the best of thousands of walks. On a board with folds it lies in each of
// them.
#pragma once

#include "survey.h"

class Board {
public:
    Board(const Recipe& recipe, Random& random);

    const Ground& ground() const { return ground_; }
    const std::vector<LaidSnake>& snakes() const { return snakes_; }  // the last one leaves first
    const LaidSnake& snake(int index) const { return snakes_[std::size_t(index)]; }
    // Who must leave before it can: those who lie on its way out or on itself.
    const std::vector<int>& blockersOf(int snake) const { return blockers_[std::size_t(snake)]; }
    bool faces(int snake, int other) const;  // the other one lies in its way
    int aheadOf(int snake) const;            // whom it would bump into if it were tapped; -1 for nobody
    int crossingsOf(int snake) const { return crossings_[std::size_t(snake)]; }  // with others, over or under
    const Survey::Spot& spotAt(Vector2 point) const { return survey_.at(point); }

    // All snakes found room, and nothing stands on the ground for show.
    bool isComplete() const;
    bool isKnotted() const;  // hardly any snake of a complete board lies alone

private:
    bool layBestOfMany();
    std::vector<LaidSnake> allAround(const LaidSnake& snake) const;
    std::optional<LaidSnake> turned(const LaidSnake& snake, int folds) const;
    Ground::Start anyStart() const;
    float worthOfShape(const LaidSnake& candidate) const;
    std::optional<float> worthOfBlocking(const LaidSnake& candidate) const;
    bool liesBeside(const LaidSnake& candidate, int other) const;
    bool layOutline();
    void lay(LaidSnake snake);
    bool wantsPassers(int fixture) const;
    void paint();

    const Recipe& recipe_;
    Random& random_;
    Ground ground_;
    Survey survey_;
    std::vector<LaidSnake> snakes_;
    std::vector<std::vector<int>> blockers_;
    std::vector<int> crossings_;
    int pairs_ = 0;  // of snakes that could be glued
};
