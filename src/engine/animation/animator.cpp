/*
 * Switches an object between named motions, with play as the one way in. An endless state becomes
 * resting_; a finite one gets a callback that plays resting_ when it ends.
 */
#include "engine/animation/animator.h"

void StateAnimator::whenEnabled() {
    resting_ = Start;
    play(Start);
}

void StateAnimator::whenDisabled() {
    state_.clear();
    motion_.whenCompleted({});
    Motion::settle(motion_);
}

void StateAnimator::play(std::string_view state) {
    const auto found = States.find(state);
    if (!isRunning() || found == States.end()) return;
    // Has to come before settle, which completes a finite motion: the old callback could otherwise
    // start the resting state in the middle of this call.
    motion_.whenCompleted({});
    Motion::settle(motion_);
    state_ = found->first;
    motion_ = found->second.play(object());
    if (found->second.Loops < 0) {
        resting_ = state_;
        if (offset_ > 0) motion_.seek(offset_);
    } else if (resting_ != state_) {
        // Skipped when the finite state is itself the resting one, such as a finite Start, which
        // would otherwise repeat for ever.
        motion_.whenCompleted([this] { play(resting_); });
    }
}

void StateAnimator::set(std::string_view state, bool isTrue) {
    if (isTrue) return play(state);
    // A state that has ceased must not be what later motions return to.
    if (resting_ == state) resting_ = Start;
    const std::string opposite = "!" + std::string(state);
    play(States.contains(opposite) ? opposite : Start);
}

void StateAnimator::setNumber(std::string_view name, float value) {
    if (name != "Offset") return;
    offset_ = value;
    // Begins the resting motion anew, so that the new offset shows at once.
    if (!state_.empty() && state_ == resting_) play(resting_);
}
