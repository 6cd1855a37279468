// Those who wait stand in rings: one for each thing that is waited for, one for those who look at the time,
// and one for those who have been woken and go on in step 4. A waiter lies in the memory of its coroutine, so
// waiting takes no memory of its own, and whoever is stopped has left every ring.

#include "engine/core/wait.h"

#include "engine/base/clock.h"

namespace {

struct Rings {
    RingLink coroutines, woken, timed, atFrameEnd;
};

Rings& rings() {
    static Rings& instance = *new Rings;  // outlives every static object that still waits
    return instance;
}

void moveAll(RingLink& from, RingLink& to) {
    while (!from.isAlone()) from.next()->joinBefore(to);
}

void resumeAll(RingLink& ring) {
    while (!ring.isAlone()) {
        auto& waiter = static_cast<Waiter&>(*ring.next());
        waiter.leave();
        waiter.coroutine->resume();
    }
}

}  // namespace

Cancellation Cancellation::linked(const Cancellation& outer) {
    Cancellation result;
    result.state_->outer = outer.state_;
    return result;
}

// --- coroutines ---

Coroutine::Coroutine(const Object* holds) : holds_(holds) { joinBefore(rings().coroutines); }

Coroutine::~Coroutine() {
    if (isGone_) *isGone_ = true;
}

void Coroutine::resume() {
    bool isGone = false;
    isGone_ = &isGone;
    handle_.resume();
    if (isGone) return;
    isGone_ = nullptr;
    if (isStopped_) handle_.destroy();
}

void Coroutine::stop() {
    isStopped_ = true;
    leave();
    if (!isGone_) handle_.destroy();
}

void WaitingList::wakeAll() { moveAll(all_, rings().woken); }

// --- time ---

TimedWait::TimedWait(Kind kind, double due, Cancellation cancellation, std::function<bool()> condition)
    : kind_(kind), due_(due), cancellation_(std::move(cancellation)), condition_(std::move(condition)) {}

void TimedWait::begin(Coroutine& waiting) {
    coroutine = &waiting;
    sinceFrame_ = Clock::frame();
    joinBefore(kind_ == EndOfFrame ? rings().atFrameEnd : rings().timed);
}

// Never in the frame in which it began: a whole pass of the game's systems lies between.
bool TimedWait::isOver() try {
    constexpr double Tolerance = 1e-6;  // a sum of frames may miss the round figure by a hair
    if (Clock::frame() <= sinceFrame_) return false;
    if (cancellation_.isCancelled()) return true;
    switch (kind_) {
        case Frames: return Clock::frame() - sinceFrame_ >= std::int64_t(due_);
        case Seconds: return Clock::time() >= due_ - Tolerance;
        case RealSeconds: return Clock::unscaledTime() >= due_ - Tolerance;
        case Condition: return (condition_ && condition_()) || Clock::time() >= due_ - Tolerance;
        case EndOfFrame: break;
    }
    return true;
} catch (...) {
    failure_ = std::current_exception();
    return true;
}

TimedWait Wait::frames(int count, const Cancellation& cancellation) {
    return {TimedWait::Frames, double(count), cancellation};
}
TimedWait Wait::seconds(float seconds, const Cancellation& cancellation) {
    return {TimedWait::Seconds, Clock::time() + double(seconds), cancellation};
}
TimedWait Wait::realSeconds(float seconds, const Cancellation& cancellation) {
    return {TimedWait::RealSeconds, Clock::unscaledTime() + double(seconds), cancellation};
}
TimedWait Wait::until(std::function<bool()> condition, double patience, const Cancellation& cancellation) {
    return {TimedWait::Condition, Clock::time() + patience, cancellation, std::move(condition)};
}
TimedWait Wait::until(std::function<bool()> condition, const Cancellation& cancellation) {
    return until(std::move(condition), Endless, cancellation);
}
TimedWait Wait::endOfFrame() { return {TimedWait::EndOfFrame, 0, nullptr}; }

void Wait::step() {
    RingLink asleep;
    moveAll(rings().timed, asleep);
    while (!asleep.isAlone()) {
        auto& wait = static_cast<TimedWait&>(*asleep.next());
        wait.joinBefore(rings().timed);
        if (wait.isOver()) wait.joinBefore(rings().woken);
    }
    resumeWoken();
}

void Wait::resumeWoken() { resumeAll(rings().woken); }

void Wait::finishFrame() {
    RingLink waiting;
    moveAll(rings().atFrameEnd, waiting);
    resumeAll(waiting);
}

void Wait::stopAll() {
    RingLink& all = rings().coroutines;
    while (!all.isAlone()) static_cast<Coroutine&>(*all.next()).stop();
}
