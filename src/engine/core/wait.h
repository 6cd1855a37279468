// What a task or a routine waits for.
//
//     co_await Wait::frame();                                   a whole pass of systems lies between
//     co_await Wait::seconds(0.5f);
//     co_await Wait::until([&] { return level.isReady(); });
//     co_await Wait::until([&] { return call.isDone(); }, 10);  but for ten seconds at most
//     co_await Wait::realSeconds(30, cancellation);             or until somebody cancels
//
// Whoever waits goes on in step 4 of a frame and nowhere else, never inside the call that ends its wait. A
// cancelled wait ends like any other; ask the cancellation when it matters.
#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <limits>
#include <memory>

#include "engine/core/object.h"

// Asks others to give up. Copies mean the same; nullptr is one that never comes.
class Cancellation {
public:
    Cancellation() : state_(std::make_shared<State>()) {}
    Cancellation(std::nullptr_t) {}
    // One of its own that is also cancelled with the outer one.
    static Cancellation linked(const Cancellation& outer);

    void cancel() const {
        if (state_) state_->isCancelled = true;
    }
    bool isCancelled() const {
        for (const State* state = state_.get(); state; state = state->outer.get()) {
            if (state->isCancelled) return true;
        }
        return false;
    }

private:
    struct State {
        bool isCancelled = false;
        std::shared_ptr<State> outer;
    };
    std::shared_ptr<State> state_;
};

// A member of a ring; it leaves the ring when it dies.
class RingLink {
public:
    RingLink() = default;
    RingLink(const RingLink&) = delete;
    RingLink& operator=(const RingLink&) = delete;
    ~RingLink() { leave(); }

    bool isAlone() const { return next_ == this; }
    RingLink* next() const { return next_; }
    void leave() {
        next_->previous_ = previous_;
        previous_->next_ = next_;
        next_ = previous_ = this;
    }
    void joinBefore(RingLink& other) {
        leave();
        previous_ = other.previous_;
        next_ = &other;
        previous_->next_ = other.previous_ = this;
    }

private:
    RingLink* next_ = this;
    RingLink* previous_ = this;
};

// The part of a running function that can wait: the base of what stands behind tasks and routines.
class Coroutine : public RingLink {
public:
    void resume();
    // Its local values end now or, when it is just running, as soon as it waits again.
    void stop();
    bool isStopped() const { return isStopped_; }

protected:
    explicit Coroutine(const Object* holds);
    ~Coroutine();
    std::coroutine_handle<> handle_;

private:
    Hold<const Object> holds_;
    bool* isGone_ = nullptr;  // told to whoever is running it
    bool isStopped_ = false;
};

// A place in a queue. It lies in the memory of whoever waits and leaves the queue together with it.
class Waiter : public RingLink {
public:
    Coroutine* coroutine = nullptr;
};

class WaitingList {
public:
    void add(Waiter& waiter, Coroutine& coroutine) {
        waiter.coroutine = &coroutine;
        waiter.joinBefore(all_);
    }
    void wakeAll();  // they go on in step 4

private:
    RingLink all_;
};

// A wait that is looked at in every frame.
class TimedWait : public Waiter {
public:
    enum Kind : std::uint8_t { Frames, Seconds, RealSeconds, Condition, EndOfFrame };
    TimedWait(Kind kind, double due, Cancellation cancellation, std::function<bool()> condition = {});

    bool await_ready() { return cancellation_.isCancelled() || (condition_ && condition_()); }
    template <class P>
    void await_suspend(std::coroutine_handle<P> handle) {
        begin(handle.promise());
    }
    void await_resume() {
        if (failure_) std::rethrow_exception(failure_);
    }

private:
    friend class Wait;
    void begin(Coroutine& coroutine);
    bool isOver();

    Kind kind_;
    double due_;
    std::int64_t sinceFrame_ = 0;
    Cancellation cancellation_;
    std::function<bool()> condition_;
    std::exception_ptr failure_;  // of the condition
};

// Tweens can be awaited; one goes on however the tween ended.
class Tween;
struct TweenState;
class TweenWait : public Waiter {
public:
    explicit TweenWait(const Tween& tween);
    bool await_ready() const;
    template <class P>
    void await_suspend(std::coroutine_handle<P> handle) {
        begin(handle.promise());
    }
    void await_resume() {}

private:
    void begin(Coroutine& coroutine);
    std::shared_ptr<TweenState> tween_;
};
inline TweenWait operator co_await(const Tween& tween) { return TweenWait(tween); }

class Wait {
public:
    static TimedWait frame() { return frames(1); }
    static TimedWait frames(int count, const Cancellation& cancellation = nullptr);
    static TimedWait seconds(float seconds, const Cancellation& cancellation = nullptr);
    static TimedWait realSeconds(float seconds, const Cancellation& cancellation = nullptr);
    static constexpr double Endless = std::numeric_limits<double>::infinity();
    // Doesn't wait at all when the condition holds already. Patience is counted in seconds of the game's
    // time; whoever has some asks afterwards whether the condition holds.
    static TimedWait until(std::function<bool()> condition, double patience,
                           const Cancellation& cancellation = nullptr);
    static TimedWait until(std::function<bool()> condition, const Cancellation& cancellation = nullptr);
    static TimedWait cancelled(const Cancellation& cancellation) { return until({}, cancellation); }
    // After layout and drawing, when the dead of this frame are gone.
    static TimedWait endOfFrame();

    // For the frame: step 4, once more for those whom a tween woke, the very end, and the end of everything.
    static void step();
    static void resumeWoken();
    static void finishFrame();
    static void stopAll();
};
