/*
 * Keeps a raster of spots over the ground and a rim around it, and marks in them what lies near.
 * The constructor bars what is outside the ground or close to the outline and the fixtures. After
 * that, note enters one laid snake at a time: how near its body comes, and where its head and
 * crossings need room. Both go through around, which visits the spots within a radius.
 */
#include "survey.h"

namespace {

constexpr float Rim = 3;              // around the ground, where ways out still pass bodies
constexpr float HeadRoom = 1.95f;     // from a head to any other body
constexpr float CrossingRoom = 2.3f;  // from one crossing to the next
constexpr float OutlineRoom = 1.9f;
// That is 10 nodes.
constexpr int OneStretch = strides(5);  // nodes of a body that are further apart are told apart

}  // namespace

const Survey::Spot Survey::Outside{.isBarred = true};

template <class F>
void Survey::around(Vector2 point, float radius, F&& visit) {
    const Vector2 low = (point - corner_ - Vector2{radius, radius}) * SpotsInAWidth;
    // The 2 extra spots make up for rounding down at both ends.
    const int span = int(2 * radius * SpotsInAWidth) + 2;
    for (int y = std::max(int(low.y), 0); y < std::min(int(low.y) + span, height_); ++y) {
        for (int x = std::max(int(low.x), 0); x < std::min(int(low.x) + span, width_); ++x) {
            const float distance = length(placeOf(x, y) - point);
            if (distance < radius) visit(spots_[std::size_t(y * width_ + x)], distance);
        }
    }
}

// The corner is negative, so minus twice its value is the full width: a half size of 10 gives a
// corner at -13 and 26 widths. The members must be declared in this order, as each size is worked
// out from those before it.
Survey::Survey(const Ground& ground)
    : corner_(-ground.halfSize() - Vector2{Rim, Rim}),
      width_(int(-2 * corner_.x * SpotsInAWidth)),
      height_(int(-2 * corner_.y * SpotsInAWidth)),
      spots_(std::size_t(width_ * height_)) {
    for (int i = 0; i < width_ * height_; ++i)
        spots_[std::size_t(i)].isBarred = !ground.isInside(placeOf(i % width_, i / width_));
    const auto bar = [this](const Path& path, float reach) {
        for (const Vector2 point : path)
            around(point, reach, [](Spot& spot, float) { spot.isBarred = true; });
    };
    bar(ground.outline().border, OutlineRoom);
    for (const Ground::Fixture& fixture : ground.fixtures()) std::apply(bar, Ground::clearingOf(fixture));
}

void Survey::note(const LaidSnake& snake, int index) {
    for (int node = 0; node < snake.size(); ++node) {
        around(snake.at(node), Sight, [&](Spot& spot, float distance) {
            // Without this, the next node of the same body would pass for a second body nearby.
            const bool isSameStretch = spot.snake == index && node - spot.node <= OneStretch;
            // Has to come before nearest is overwritten. With nearest at 1.0, a new distance of
            // 0.4 moves the 1.0 to second, while 1.5 goes to second itself.
            if (!isSameStretch) spot.second = std::min(spot.second, std::max(distance, spot.nearest));
            if (distance >= spot.nearest) return;
            spot.nearest = distance;
            spot.snake = std::int16_t(index);
            spot.node = std::int16_t(node);
        });
    }
    // The tongue needs its room too.
    for (const Vector2 point : {snake.at(0), snake.at(0) + snake.way.stretches[0].direction * 0.6f})
        around(point, HeadRoom, [](Spot& spot, float) { spot.isNearHead = true; });
    for (const LaidSnake::Crossing& crossing : snake.crossings)
        around(snake.at(crossing.node), CrossingRoom, [](Spot& spot, float) { spot.isNearCrossing = true; });
}
