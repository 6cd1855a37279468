// Something an object does over several frames, and only while it is active.
//
//     Routine Trap::patrol() {
//         while (true) {
//             co_await Wait::seconds(restSeconds);
//             co_await travelTo(next());      // another routine
//         }
//     }
//     moving_ = start(patrol());
//
// A routine does nothing until a behaviour starts it; then it runs to its first wait inside that call. It
// ends for good when it comes to its end, is stopped, or its object is deactivated or destroyed, and a
// Routine that has ended reads as false. One that awaits another goes on as soon as that one has ended in any
// way.
#pragma once

#include "engine/core/wait.h"

class Behaviour;
class RoutinePromise;
class RoutineWait;
class SceneObject;

class Routine {
public:
    using promise_type = RoutinePromise;

    Routine() = default;
    explicit operator bool() const { return state_ && state_->promise && state_->isStarted; }
    void stop() const;
    RoutineWait operator co_await() const;

    // For behaviours and scene objects.
    void start(Behaviour* owner) const;
    static void stopAll(const SceneObject& object);
    static void stopAll(const Behaviour& owner);

private:
    friend class RoutinePromise;
    friend class RoutineWait;
    struct State {
        ~State();
        RoutinePromise* promise = nullptr;  // none once it has ended
        WaitingList waiters;
        bool isStarted = false;
    };
    std::shared_ptr<State> state_;
};

class RoutinePromise final : public Coroutine {
public:
    RoutinePromise();
    ~RoutinePromise();
    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();
    const Behaviour* owner() const { return owner_; }
    void end();

private:
    friend class Routine;
    friend class RoutineWait;
    void tell();  // those who wait, and the handle

    Behaviour* owner_ = nullptr;
    std::weak_ptr<Routine::State> state_;
};

// Awaiting a routine that nobody has started starts it as a part of the one that waits.
class RoutineWait : public Waiter {
public:
    explicit RoutineWait(Routine routine) : routine_(std::move(routine)) {}
    ~RoutineWait();
    bool await_ready() const { return !routine_.state_ || !routine_.state_->promise; }
    template <class P>
    bool await_suspend(std::coroutine_handle<P> handle) {
        if constexpr (std::is_same_v<P, RoutinePromise>)
            return begin(handle.promise(), handle.promise().owner_);
        return begin(handle.promise(), nullptr);
    }
    void await_resume() {}

private:
    bool begin(Coroutine& waiting, Behaviour* owner);

    Routine routine_;
    bool isPart_ = false;
};
