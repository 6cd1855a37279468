// Requests and other uncertain things that a task waits for.
#pragma once

#include <map>
#include <stdexcept>

#include "engine/core/task.h"
#include "engine/net/http.h"

// One that is cancelled ends like one that found no connection.
Task<HttpAnswer> sendWebRequest(HttpRequest request, Cancellation cancellation = nullptr);

// Fit to stand anywhere in an address: "a b" is "a%20b".
std::string percentEncoded(std::string_view text);

// "a=1&d=%20", or a whole address with that after its "?". Pieces that aren't one name and one value are left
// out; a name that comes twice is an error.
using Query = std::map<std::string, std::string>;
Query ParseQueryString(std::string_view text);
std::string toQueryString(const Query& query);  // escaped, so that no value can pass for another name

// All attempts have failed, each for its reason.
class RetryException : public std::runtime_error {
public:
    explicit RetryException(std::vector<std::exception_ptr> failures);
    const std::vector<std::exception_ptr> failures;
};
void logFailedAttempt(const std::exception& failure, int attempt, int maxRetries);

// Does it again when it fails, up to so many times more. Before each attempt, the first included, it waits as
// many seconds as the call says for it; the attempts count from 0.
template <class T>
Task<T> RetryOnException(std::function<Task<T>()> attempt, int maxRetries,
                         std::function<float(int)> secondsBefore = {}) {
    std::vector<std::exception_ptr> failures;
    maxRetries = std::max(0, maxRetries);
    for (int i = 0; i <= maxRetries; ++i) {
        if (secondsBefore) co_await Wait::realSeconds(secondsBefore(i));
        try {
            co_return co_await attempt();
        } catch (const std::exception& failure) {
            logFailedAttempt(failure, i, maxRetries);
            failures.push_back(std::current_exception());
        }
    }
    throw RetryException(std::move(failures));
}

template <class T>
Task<T> RetryOnExceptionWithConstantDelay(std::function<Task<T>()> attempt, int maxRetries, float seconds) {
    return RetryOnException(std::move(attempt), maxRetries, [seconds](int) { return seconds; });
}
