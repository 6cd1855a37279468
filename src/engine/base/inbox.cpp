/*
 * Hands work to the main thread through one locked list: post() appends, and deliver() takes the
 * whole list out and runs it, each piece under guarded().
 */
#include "engine/base/inbox.h"

#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/log.h"

namespace {

// Static initialisation runs on the thread that goes on to main().
const std::thread::id mainThread = std::this_thread::get_id();

struct Waiting {
    std::mutex lock;
    std::vector<std::function<void()>> work;
};

Waiting& waiting() {
    static Waiting& instance = *new Waiting;  // threads may still post while the program ends
    return instance;
}

}  // namespace

void Inbox::post(std::function<void()> work) {
    const std::scoped_lock guard(waiting().lock);
    waiting().work.push_back(std::move(work));
}

void Inbox::deliver() {
    std::vector<std::function<void()>> work;
    {
        const std::scoped_lock guard(waiting().lock);
        // Taken out here and run outside the lock, so that work may itself post; what it posts
        // waits for the next delivery.
        work.swap(waiting().work);
    }
    for (const auto& each : work) guarded("Inbox", each);
}

void onMainThread(std::function<void()> work) {
    if (std::this_thread::get_id() == mainThread)
        work();
    else
        Inbox::post(std::move(work));
}
