// Things that come and go often: the one given back last is handed out next, and a new one is made when none
// is free. What was destroyed while it lay here is passed over.
#pragma once

#include <functional>
#include <utility>
#include <vector>

template <class T>
class ObjectPool {
public:
    // Told of each thing as it is handed out (true) and given back (false).
    using Reset = std::function<void(const T& object, bool isTaken)>;

    explicit ObjectPool(std::function<T()> make, Reset reset = {})
        : make_(std::move(make)), reset_(std::move(reset)) {}

    T Get() {
        T object{};
        while (!object && !free_.empty()) {
            object = std::move(free_.back());
            free_.pop_back();
        }
        if (!object) object = make_();
        if (reset_) reset_(object, true);
        return object;
    }
    void Push(T object) {
        free_.push_back(std::move(object));
        if (reset_) reset_(free_.back(), false);
    }
    // All that lies here, to end it.
    std::vector<T> drain() { return std::exchange(free_, {}); }

private:
    const std::function<T()> make_;
    const Reset reset_;
    std::vector<T> free_;
};
