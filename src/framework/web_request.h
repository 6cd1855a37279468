// Requests and other uncertain things that a task waits for.
#pragma once

#include "engine/http.h"
#include "engine/task.h"

Task<HttpAnswer> sendWebRequest(HttpRequest request);

// Does it again when it fails, up to so many times more. Before each attempt, the first included, it waits as
// many seconds as the call says for it; the attempts count from 0. The last failure goes on to the caller.
template <class T>
Task<T> retryOnException(std::function<Task<T>()> attempt, int maxRetries,
                         std::function<float(int)> secondsBefore = {}) {
    for (int i = 0;; ++i) {
        if (secondsBefore) co_await Wait::realSeconds(secondsBefore(i));
        try {
            co_return co_await attempt();
        } catch (const std::exception& failure) {
            if (i >= maxRetries) throw;
            logWarning("retryOnException", failure.what());
        }
    }
}
