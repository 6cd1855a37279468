// A system may take out systems, itself among them, and so may a listener in the middle of a change. What
// goes can still stand on the call stack then, so it stays in memory until the outermost pass or change is
// over.
#pragma once

#include <memory>
#include <vector>

class InFlight {
public:
    InFlight() { ++depth_; }
    ~InFlight() {
        if (--depth_ == 0 && !leaving_.empty()) free();
    }
    InFlight(const InFlight&) = delete;

    // Lets go of it as soon as that is safe.
    static void release(std::shared_ptr<void> leaving) {
        if (depth_ > 0) leaving_.push_back(std::move(leaving));
    }

private:
    static void free();

    static inline int depth_ = 0;
    static inline std::vector<std::shared_ptr<void>> leaving_;
};
