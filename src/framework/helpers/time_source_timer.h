// A stopwatch on any kind of time, which tasks can wait on.
//
//     TimeSourceTimer timer(&scaledTime);
//     co_await timer.StartAndAwaitReach(TimeSpan::ofSeconds(2));      // longer, when somebody pauses it
//
// It outlives the waits on it. To wait and no more, see Wait::seconds().
#pragma once

#include <functional>

#include "engine/base/clock.h"
#include "engine/core/task.h"

using TimeSource = std::function<TimeSpan()>;  // since whenever
inline TimeSpan scaledTime() { return TimeSpan::ofSeconds(Clock::time()); }
inline TimeSpan unscaledTime() { return TimeSpan::ofSeconds(Clock::unscaledTime()); }
inline TimeSpan stopwatchTime() { return TimeSpan::ofSeconds(Clock::monotonicSeconds()); }

// A time that runs at a pace of its own, for as long as its owner ticks it once a frame.
struct TimeContext {
    bool isScaled = true;  // slows down with the game's time as well
    float TimeScale = 0, DeltaTime = 0;
    TimeSpan Time;

    void Tick() {
        DeltaTime = (isScaled ? Clock::delta() : Clock::unscaledDelta()) * TimeScale;
        Time = Time + TimeSpan::ofSeconds(DeltaTime);
    }
};

class TimeSourceTimer {
public:
    // Without a source it never starts and has reached everything: for those who want no waiting.
    explicit TimeSourceTimer(TimeSource source = {}) : source_(std::move(source)) {}

    bool Started() const { return state_ != Idle; }
    bool Paused() const { return state_ == Resting; }
    TimeSpan Time() const { return state_ == Running ? source_() - start_ : rested_; }
    bool HasReached(TimeSpan time) const { return !source_ || (Started() && time < Time()); }

    void Start() {
        if (state_ == Idle && source_) run();
    }
    void Pause() {
        if (state_ != Running) return;
        rested_ = Time();
        state_ = Resting;
    }
    void Resume() {
        if (state_ == Resting) run();
    }
    void Reset() { *this = TimeSourceTimer(source_); }
    void Restart() {
        Reset();
        Start();
    }

    Task<> AwaitReach(TimeSpan time, Cancellation cancellation = nullptr) const {
        co_await Wait::until([this, time] { return HasReached(time); }, cancellation);
    }
    Task<> AwaitSpan(TimeSpan span, Cancellation cancellation = nullptr) const {
        return AwaitReach(Time() + span, cancellation);
    }
    Task<> StartAndAwaitReach(TimeSpan time, Cancellation cancellation = nullptr) {
        Start();
        return AwaitReach(time, cancellation);
    }

private:
    void run() {
        start_ = source_() - rested_;
        state_ = Running;
    }

    TimeSource source_;
    TimeSpan start_, rested_;
    enum { Idle, Running, Resting } state_ = Idle;
};
