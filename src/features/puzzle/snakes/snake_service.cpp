/*
 * Sorts the board's snakes by the flags on their entities, so a snake joins or leaves a group when
 * it starts to slide, leaves the screen or is marked. The matchers with exclusions are built on
 * the first call and reused after that.
 */
#include "features/puzzle/snakes/snake_service.h"

#include "ecs/contexts.h"

Group<CoilvaneEntity>& SnakeService::GetRemainingSnakesGroup() {
    static const auto remaining =
        CoilvaneMatcher::AllOf(CoilvaneMatcher::Snake())
            .NoneOf(CoilvaneMatcher::SnakeOutOfScreen(), CoilvaneMatcher::SnakeLeavingScreen());
    return board().GetGroup(remaining);
}

Group<CoilvaneEntity>& SnakeService::GetOnScreenMovingSnakes() {
    static const auto moving =
        CoilvaneMatcher::AllOf(CoilvaneMatcher::Snake(), CoilvaneMatcher::SnakeMoving())
            .NoneOf(CoilvaneMatcher::SnakeOutOfScreen(), CoilvaneMatcher::SnakeLeavingScreen());
    return board().GetGroup(moving);
}

Group<CoilvaneEntity>& SnakeService::getUnfreedSnakes() {
    // A snake marked with a rocket still counts as remaining, but drops out here.
    static const auto unfreed =
        CoilvaneMatcher::AllOf(CoilvaneMatcher::Snake())
            .NoneOf(CoilvaneMatcher::SnakeOutOfScreen(), CoilvaneMatcher::SnakeLeavingScreen(),
                    CoilvaneMatcher::SnakeMarkedWithRocket());
    return board().GetGroup(unfreed);
}

Group<CoilvaneEntity>& SnakeService::GetDeadSnakes() {
    return board().GetGroup(CoilvaneMatcher::SnakeDead());
}
