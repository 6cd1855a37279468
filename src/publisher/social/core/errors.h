// How social operations fail, and how they call those who asked.
#pragma once

#include <exception>
#include <functional>
#include <stdexcept>
#include <string>

#include "engine/base/log.h"

namespace VimbelSocial {

// A failure that knows the one behind it.
struct WrappingError : std::runtime_error {
    explicit WrappingError(const std::string& message, std::exception_ptr inner = nullptr)
        : std::runtime_error(message), inner(std::move(inner)) {}
    std::exception_ptr inner;
};

struct VimbelSocialException : WrappingError {
    using WrappingError::WrappingError;
};
struct ConnectionException : VimbelSocialException {
    using VimbelSocialException::VimbelSocialException;
};
struct TeamOperationException : VimbelSocialException {
    using VimbelSocialException::VimbelSocialException;
};
struct ChatOperationException : VimbelSocialException {
    using VimbelSocialException::VimbelSocialException;
};
struct InboxOperationException : WrappingError {
    using WrappingError::WrappingError;
};

struct OperationCanceled : std::runtime_error {
    OperationCanceled() : std::runtime_error("The operation was canceled.") {}
};
struct TimeoutError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

template <class... Args>
using Callback = std::function<void(Args...)>;
using ErrorCallback = Callback<const std::string&>;

// Every callback may be absent. One that throws is logged, and the operation goes on as if it had returned.
// A copy is called, for a callback may replace itself.
template <class F, class... Args>
void tell(F callback, Args&&... args) {
    if (callback) guarded("Social", [&] { callback(std::forward<Args>(args)...); });
}

// Does its work when the scope ends, in whatever way.
class Finally {
public:
    explicit Finally(std::function<void()> work) : work_(std::move(work)) {}
    Finally(const Finally&) = delete;
    ~Finally() { guarded("Social", work_); }

private:
    std::function<void()> work_;
};

}  // namespace VimbelSocial
