/*
 * Sends an HTTP request as a task that ends with its answer.
 */
#include "framework/web_request.h"

Task<HttpAnswer> sendWebRequest(HttpRequest request) {
    const HttpCall call(std::move(request));
    co_await Wait::until([&] { return call.isDone(); });
    co_return call.answer();
}
