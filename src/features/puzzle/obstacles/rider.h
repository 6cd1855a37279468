// What sits on a snake goes where that part of its body goes: bombs, gems, keys, the ends of glue.
#pragma once

#include <vector>

#include "engine/splines/spline_positioner.h"

class CoilvaneEntity;
class SnakeController;
using Snakes = std::vector<SnakeController*>;

class Rider : public Behaviour {
public:
    Ref<::SplinePositioner> SplinePositioner;
    FIELDS(Behaviour, SplinePositioner)

    // None before it sits on one, after it left it, and when the snake is gone.
    SnakeController* snake() const;
    CoilvaneEntity* snakeEntity() const;
    std::int32_t snakeId() const;                       // −1 for none
    void ride(SnakeController& snake, double percent);  // 0 is the tail's end, 1 the head's
    void dismount();

protected:
    void whenDestroyed() override { dismount(); }

private:
    Ref<SnakeController> snake_;
};

// None for the id −1, which means nobody, and for one that no snake bears.
SnakeController* findSnake(const Snakes& snakes, std::int32_t id);
