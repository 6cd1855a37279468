/*
 * Runs coroutines on behalf of behaviours and lets one await another. Handle and coroutine meet in
 * a State that the handles own: the promise holds it weakly, and State::promise points back until
 * tell() clears it. start() lists the promise under its owner and resumes it; end() unlists it and
 * wakes the waiters before it stops the coroutine. Awaiting a routine that hasn't started makes it
 * a part that ends with its waiter.
 */
#include "engine/scene/routine.h"

#include <algorithm>

#include "engine/scene/behaviour.h"

// The routines that run for a behaviour, in the order in which they started.
static std::vector<RoutinePromise*>& running() {
    // Never freed, so a promise that goes during static destruction can still take itself out of
    // the list.
    static auto& instance = *new std::vector<RoutinePromise*>;
    return instance;
}

// --- what stands behind a routine ---

RoutinePromise::RoutinePromise() : Coroutine(nullptr) {}
RoutinePromise::~RoutinePromise() { tell(); }

Routine RoutinePromise::get_return_object() {
    handle_ = std::coroutine_handle<RoutinePromise>::from_promise(*this);
    Routine routine;
    routine.state_ = std::make_shared<Routine::State>();
    routine.state_->promise = this;
    state_ = routine.state_;
    return routine;
}

void RoutinePromise::unhandled_exception() {
    reportException(owner_ ? owner_->type().name : std::string_view("Routine"));
}

void RoutinePromise::end() {
    tell();
    stop();
}

void RoutinePromise::tell() {
    std::erase(running(), this);
    // Emptying state_ makes a later call, such as the destructor's after end(), wake nobody twice.
    if (const auto state = std::exchange(state_, {}).lock()) {
        state->promise = nullptr;
        state->waiters.wakeAll();
    }
}

// --- the handle ---

Routine::State::~State() {
    if (promise && !isStarted) promise->end();  // nobody ever will
}

void Routine::start(Behaviour* owner) const {
    if (!state_ || !state_->promise || std::exchange(state_->isStarted, true)) return;
    state_->promise->owner_ = owner;
    // Listed before the first resume, so that stopAll() finds it even during that run. Without an
    // owner it is never listed, and stopAll() can't reach it.
    if (owner) running().push_back(state_->promise);
    state_->promise->resume();
}

void Routine::stop() const {
    if (!state_ || !state_->promise) return;
    state_->promise->end();
}

// Ending one may end others that are parts of it, so each search begins anew.
template <class F>
static void stopWhere(F&& isMeant) {
    while (true) {
        const auto found = std::find_if(running().begin(), running().end(), isMeant);
        if (found == running().end()) return;
        (*found)->end();
    }
}

void Routine::stopAll(const SceneObject& object) {
    stopWhere([&](const RoutinePromise* each) { return &each->owner()->object() == &object; });
}
void Routine::stopAll(const Behaviour& owner) {
    stopWhere([&](const RoutinePromise* each) { return each->owner() == &owner; });
}

// --- one waits for another ---

RoutineWait Routine::operator co_await() const { return RoutineWait(*this); }

RoutineWait::~RoutineWait() {
    // After a normal finish the promise is gone and this does nothing.
    if (isPart_) routine_.stop();
}

bool RoutineWait::begin(Coroutine& waiting, Behaviour* owner) {
    Routine::State& state = *routine_.state_;
    if (!state.isStarted) {
        isPart_ = true;
        routine_.start(owner);
        // False lets the waiting coroutine go on without a pause; a stopped one must stay
        // suspended.
        if (!state.promise) return waiting.isStopped();  // over at once; so may be the one that waits
    }
    state.waiters.add(*this, waiting);
    return true;
}

// --- behaviours ---

Routine Behaviour::start(Routine routine) {
    if (isDestroyed() || !object_->activeInHierarchy()) {
        logWarning(type().name, "A routine can't start: " + object_->name() + " is not active");
        return {};
    }
    routine.start(this);
    return routine;
}
void Behaviour::stop(const Routine& routine) { routine.stop(); }
void Behaviour::stopAll() { Routine::stopAll(*object_); }
