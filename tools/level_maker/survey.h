// What lies near each spot of a board, noted in a fine grid, so that a step of a new snake costs one look.
#pragma once

#include <cstdint>

#include "laid_snake.h"

class Survey {
public:
    static constexpr float Sight = 4;  // bodies further away aren't noted

    struct Spot {
        float nearest = Sight, second = Sight;  // the distances to two stretches of body
        std::int16_t snake = -1, node = 0;      // of the nearest
        bool isBarred = false;                  // to bodies
        bool isNearHead = false;
        bool isNearCrossing = false;
    };

    explicit Survey(const Ground& ground);

    const Spot& at(Vector2 point) const {
        const int x = int((point.x - corner_.x) * SpotsInAWidth),
                  y = int((point.y - corner_.y) * SpotsInAWidth);
        return x < 0 || y < 0 || x >= width_ || y >= height_ ? Outside : spots_[std::size_t(y * width_ + x)];
    }
    void note(const LaidSnake& snake, int index);

private:
    static constexpr float SpotsInAWidth = 5;
    static const Spot Outside;

    Vector2 placeOf(int x, int y) const {
        return corner_ + Vector2{float(x) + 0.5f, float(y) + 0.5f} / SpotsInAWidth;
    }
    template <class F>
    void around(Vector2 point, float radius, F&& visit);

    Vector2 corner_;
    int width_, height_;
    std::vector<Spot> spots_;
};
