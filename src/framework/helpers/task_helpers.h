// Tasks that nobody waits for. One that is simply called runs on by itself, and its failure goes to the log.
#pragma once

#include <functional>

#include "engine/core/task.h"

// Its failure goes to that call instead; to the log as well when it isn't the kind that the call takes.
template <class Failure = std::exception>
Task<> FireAndForget(Task<> task, std::type_identity_t<std::function<void(const Failure&)>> recover) {
    try {
        co_await task;
    } catch (const Failure& failure) {
        recover(failure);
    }
}

// Begins only while its last run is over.
class SingleInstanceTask {
public:
    explicit SingleInstanceTask(std::function<Task<>()> begin) : begin_(std::move(begin)) {}
    void Execute() {
        if (running_.isDone()) running_ = begin_();
    }

private:
    const std::function<Task<>()> begin_;
    Task<> running_;
};
