// Work that takes several frames, written as one function.
//
//     Task<> ShopPopup::buy(Product product) {
//         spinner->object().active(true);
//         const Purchase purchase = co_await store.purchase(product);
//         spinner->object().active(false);
//         if (purchase.succeeded()) co_await celebrate();
//     }
//
// A task runs inside its caller up to the first real wait and after that only in step 4 of a frame. It runs
// on by itself; the Task is a ticket for its result, which any number of others may await. An exception
// reaches those who await it, or else the log.
//
// A task that is an operation of an object holds that object's memory until it ends, so `this` stays safe;
// whether the object still stands in the scene is for the task to ask. What a lambda captures is gone after
// the first wait; launch() keeps it:
//
//     launch([this, coins]() -> Task<> { co_await fly(coins); counter->add(coins); });
#pragma once

#include <exception>
#include <optional>
#include <utility>
#include <vector>

#include "engine/core/wait.h"

// How something ended, for those who wait for it.
struct Outcome {
    ~Outcome();  // logs a failure that nobody saw
    bool finish();
    bool fail(std::exception_ptr why);
    void rethrow();

    WaitingList waiters;
    std::exception_ptr failure;
    bool isDone = false;
    bool isSeen = false;
};
template <class T>
struct ValueOutcome : Outcome {
    std::optional<T> value;
};
template <class T>
using OutcomeOf = std::conditional_t<std::is_void_v<T>, Outcome, ValueOutcome<T>>;

template <class T>
class OutcomeWait : public Waiter {
public:
    explicit OutcomeWait(std::shared_ptr<OutcomeOf<T>> outcome) : outcome_(std::move(outcome)) {}
    bool await_ready() const { return outcome_->isDone; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> handle) {
        outcome_->waiters.add(*this, handle.promise());
    }
    T await_resume() {
        outcome_->rethrow();
        if constexpr (std::is_copy_constructible_v<T>)
            return *outcome_->value;
        else if constexpr (!std::is_void_v<T>)
            return std::move(*outcome_->value);
    }

private:
    std::shared_ptr<OutcomeOf<T>> outcome_;
};

template <class T>
class TaskPromise;

template <class T = void>
class Task {
public:
    using promise_type = TaskPromise<T>;

    // One that is done already.
    Task()
        requires std::is_void_v<T>
        : outcome_(std::make_shared<Outcome>()) {
        outcome_->finish();
    }
    template <class V>
        requires(!std::is_void_v<T> && std::is_convertible_v<V, T>)
    Task(V&& value) : outcome_(std::make_shared<OutcomeOf<T>>()) {
        outcome_->value.emplace(std::forward<V>(value));
        outcome_->finish();
    }
    // Any task can be awaited for its end alone.
    template <class U>
        requires(std::is_void_v<T> && !std::is_void_v<U>)
    Task(const Task<U>& other) : outcome_(other.outcome()) {}
    explicit Task(std::shared_ptr<OutcomeOf<T>> outcome) : outcome_(std::move(outcome)) {}

    bool isDone() const { return outcome_->isDone; }
    // Of a task that is done: the value, or the exception.
    T result() const { return OutcomeWait<T>(outcome_).await_resume(); }

    OutcomeWait<T> operator co_await() const { return OutcomeWait<T>(outcome_); }
    const std::shared_ptr<OutcomeOf<T>>& outcome() const { return outcome_; }

private:
    std::shared_ptr<OutcomeOf<T>> outcome_;
};

// A promise to whoever awaits it, kept by hand: the first result counts. Copies mean the same.
//
//     Completion<Answer> answer;
//     dialog.closed += [answer](Answer given) { answer.set(given); };
//     if (co_await answer == Answer::Yes) ...
template <class T = void>
class Completion {
public:
    // False when there is a result already.
    bool set() const
        requires std::is_void_v<T>
    {
        return outcome_->finish();
    }
    template <class V>
        requires(!std::is_void_v<T> && std::is_convertible_v<V, T>)
    bool set(V&& value) const {
        if (outcome_->isDone) return false;
        outcome_->value.emplace(std::forward<V>(value));
        return outcome_->finish();
    }
    bool fail(std::exception_ptr why) const { return outcome_->fail(std::move(why)); }

    bool isDone() const { return outcome_->isDone; }
    Task<T> task() const { return Task<T>(outcome_); }
    OutcomeWait<T> operator co_await() const { return OutcomeWait<T>(outcome_); }

private:
    std::shared_ptr<OutcomeOf<T>> outcome_ = std::make_shared<OutcomeOf<T>>();
};

// Ends when all have; throws the first failure among them.
Task<> allOf(std::vector<Task<>> tasks);
template <class... T>
Task<> allOf(const Task<T>&... tasks) {
    return allOf(std::vector<Task<>>{tasks...});
}
// Ends with the first one that does and tells which; the others run on.
Task<int> anyOf(std::vector<Task<>> tasks);
template <class... T>
Task<int> anyOf(const Task<T>&... tasks) {
    return anyOf(std::vector<Task<>>{tasks...});
}
// The same, and the others are cancelled.
Task<int> race(std::vector<std::function<Task<>(Cancellation)>> starters, Cancellation outer = nullptr);

// Runs a lambda that is a task, and keeps what it captured.
template <class F, class... Args>
std::invoke_result_t<F&, Args&...> launch(F function, Args... args) {
    co_return co_await function(args...);
}

// --- the machinery behind Task ---

// The object whose operation a coroutine is, or the first one that it was given.
template <class T>
const Object* heldObject(const T& value) {
    if constexpr (std::is_base_of_v<Object, T>)
        return &value;
    else if constexpr (std::is_polymorphic_v<T>)
        return dynamic_cast<const Object*>(&value);
    else
        return nullptr;
}

template <class T>
class TaskPromiseBase : public Coroutine {
public:
    explicit TaskPromiseBase(const Object* holds) : Coroutine(holds) {}
    std::suspend_never initial_suspend() noexcept { return {}; }
    std::suspend_never final_suspend() noexcept { return {}; }
    void unhandled_exception() { outcome_->fail(std::current_exception()); }

protected:
    std::shared_ptr<OutcomeOf<T>> outcome_ = std::make_shared<OutcomeOf<T>>();
};

template <class T>
class TaskPromise final : public TaskPromiseBase<T> {
public:
    TaskPromise() : TaskPromiseBase<T>(nullptr) {}
    template <class First, class... Rest>
    explicit TaskPromise(First&& first, Rest&&...) : TaskPromiseBase<T>(heldObject(first)) {}

    Task<T> get_return_object() {
        this->handle_ = std::coroutine_handle<TaskPromise>::from_promise(*this);
        return Task<T>(this->outcome_);
    }
    template <class V>
    void return_value(V&& value) {
        this->outcome_->value.emplace(std::forward<V>(value));
        this->outcome_->finish();
    }
};

template <>
class TaskPromise<void> final : public TaskPromiseBase<void> {
public:
    TaskPromise() : TaskPromiseBase(nullptr) {}
    template <class First, class... Rest>
    explicit TaskPromise(First&& first, Rest&&...) : TaskPromiseBase(heldObject(first)) {}

    Task<> get_return_object() {
        handle_ = std::coroutine_handle<TaskPromise>::from_promise(*this);
        return Task<>(outcome_);
    }
    void return_void() { outcome_->finish(); }
};
