// Where traps, propellers and spike balls will be dangerous, as a player knows it who has watched them for a
// while. They keep their time whatever the snakes do, so one look at a level tells it for every later play
// that goes by the same frames.
#pragma once

#include <optional>
#include <vector>

#include "engine/physics/collider.h"

class LevelStage;
class SnakeController;

class Forecast {
public:
    static constexpr double Frame = 0.05;  // seconds

    // Watches the level that has just been shown, for long enough to free all of its snakes.
    explicit Forecast(LevelStage& stage);

    bool isCalm() const { return dangers_.empty(); }
    // The middle of the next second in which the snake may be tapped at any moment and comes to no harm.
    std::optional<int> safeFrame(const SnakeController& snake, int now) const;

private:
    std::vector<std::vector<Solid>> dangers_;  // a list a frame
};
