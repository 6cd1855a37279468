/*
 * Settles the outcome that a task shares with those who await it, and combines several tasks into
 * one. The first result counts and moves the waiters to the woken ring, to be resumed later. The
 * combining functions are coroutines that keep their tasks in their own frame.
 */
#include "engine/core/task.h"

#include "engine/base/log.h"

Outcome::~Outcome() {
    if (!failure || isSeen) return;
    guarded("Task", [this] { std::rethrow_exception(failure); });
}

bool Outcome::finish() {
    if (isDone) return false;
    isDone = true;
    waiters.wakeAll();
    return true;
}

bool Outcome::fail(std::exception_ptr why) {
    if (isDone) return false;
    failure = std::move(why);
    return finish();
}

void Outcome::rethrow() {
    if (!failure) return;
    isSeen = true;
    std::rethrow_exception(failure);
}

Task<> allOf(std::vector<Task<>> tasks) {
    std::exception_ptr failure;
    for (const Task<>& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            // Catching here lets the loop await the remaining tasks too; the failure kept is the
            // first in list order, not in time.
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
}

namespace {

// Stands in the queues of several tasks at once, and leaves them all when the first one is done.
class FirstWait {
public:
    explicit FirstWait(const std::vector<Task<>>& tasks) : tasks_(tasks), waiters_(tasks.size()) {}

    bool await_ready() const { return tasks_.empty() || first() >= 0; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> handle) {
        for (std::size_t i = 0; i < tasks_.size(); ++i)
            tasks_[i].outcome()->waiters.add(waiters_[i], handle.promise());
    }
    int await_resume() {
        // Other tasks may have ended since the wake-up, and a waiter left in the woken ring would
        // resume this coroutine again.
        waiters_.clear();
        return first();
    }

private:
    // With tasks 2 and 0 both done it gives 0, whichever ended earlier.
    int first() const {
        const auto found =
            std::find_if(tasks_.begin(), tasks_.end(), [](const Task<>& task) { return task.isDone(); });
        return found == tasks_.end() ? -1 : int(found - tasks_.begin());
    }

    const std::vector<Task<>>& tasks_;
    std::vector<Waiter> waiters_;
};

}  // namespace

Task<int> anyOf(std::vector<Task<>> tasks) { co_return co_await FirstWait(tasks); }

Task<int> race(std::vector<std::function<Task<>(Cancellation)>> starters, Cancellation outer) {
    const Cancellation others = Cancellation::linked(outer);
    std::vector<Task<>> tasks;
    for (auto& start : starters) tasks.push_back(launch(std::move(start), others));
    const int first = co_await anyOf(std::move(tasks));
    // Sets only the linked state, so outer stays uncancelled.
    others.cancel();
    co_return first;
}
