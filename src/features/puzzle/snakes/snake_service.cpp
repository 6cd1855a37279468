#include "features/puzzle/snakes/snake_service.h"

#include "ecs/contexts.h"

using Is = CoilvaneMatcher;

Group<CoilvaneEntity>& SnakeService::GetRemainingSnakesGroup() {
    static const auto remaining =
        Is::AllOf(Is::Snake()).NoneOf(Is::SnakeOutOfScreen(), Is::SnakeLeavingScreen());
    return board().GetGroup(remaining);
}

Group<CoilvaneEntity>& SnakeService::GetOnScreenMovingSnakes() {
    static const auto moving =
        Is::AllOf(Is::Snake(), Is::SnakeMoving()).NoneOf(Is::SnakeOutOfScreen(), Is::SnakeLeavingScreen());
    return board().GetGroup(moving);
}

Group<CoilvaneEntity>& SnakeService::GetUnfreedSnakes() {
    static const auto unfreed =
        Is::AllOf(Is::Snake())
            .NoneOf(Is::SnakeOutOfScreen(), Is::SnakeLeavingScreen(), Is::SnakeMarkedWithRocket());
    return board().GetGroup(unfreed);
}

Group<CoilvaneEntity>& SnakeService::GetDeadSnakes() { return board().GetGroup(Is::SnakeDead()); }
