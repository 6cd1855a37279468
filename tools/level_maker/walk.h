// One try at a snake: from a head that has a free way out, backwards in strides, bending as the recipe says.
// It keeps its distance from every body, but where it crosses one squarely.
#pragma once

#include "survey.h"

class Walk {
public:
    Walk(const Survey& survey, const std::vector<LaidSnake>& laid, Bends bends, Random& random)
        : survey_(survey), laid_(laid), bends_(bends), random_(random) {}

    static bool isFree(const Survey& survey, const Ground::Way& way);
    bool hasRoomForHead(Vector2 head) const;
    // As long as it gets, up to that many nodes; it ends in the open. The next walk writes over it.
    const LaidSnake& from(Ground::Way way, int mostNodes);

private:
    // The body that the walk is about to cross, or has just crossed.
    struct Near {
        int snake = -1, node = 0;
    };

    bool tryStep(Vector2 direction);
    Near ownBodyNear(Vector2 point) const;
    bool mayCross(Near near, Vector2 direction) const;
    void noteCrossing(Near near, Vector2 from, Vector2 to);
    const LaidSnake& snake(int index) const {
        return index == int(laid_.size()) ? snake_ : laid_[std::size_t(index)];
    }

    const Survey& survey_;
    const std::vector<LaidSnake>& laid_;
    const Bends bends_;
    Random& random_;
    LaidSnake snake_;
    int nodesInTheOpen_ = 0;
    int lastCrossing_ = 0;
};
