/*
 * Builds the delay as a tween sequence: pause, then call.
 */
#include "engine/scene/delayed_call.h"

Tween callLater(const Object* owner, float seconds, std::function<void()> call) {
    return TweenSequence(owner).interval(seconds).call(std::move(call));
}
