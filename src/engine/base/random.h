// Random numbers. The same seed gives the same row of them on every device.
#pragma once

#include <cstdint>
#include <utility>

#include "engine/base/math.h"

class Random {
public:
    explicit Random(std::uint64_t seed) : state_(seed) {}
    static Random& global();  // begins differently each time unless it is given a seed

    void seed(std::uint64_t seed) { state_ = seed; }

    // From the first to below the second; the first when there is nothing between.
    int integer(int from, int end);
    float real();  // 0 to below 1
    float real(float from, float to) { return lerp(from, to, real()); }
    bool chance(float probability) { return real() < probability; }
    Vector2 inCircle();  // of radius 1
    Vector3 onSphere();

    template <class List>
    auto& pick(List& list) {
        return list[std::size_t(integer(0, int(list.size())))];
    }
    template <class List>
    void shuffle(List& list) {
        for (int i = int(list.size()); i > 1; --i) {
            std::swap(list[std::size_t(i - 1)], list[std::size_t(integer(0, i))]);
        }
    }

    // For the algorithms of the standard library.
    using result_type = std::uint64_t;
    static constexpr result_type min() { return 0; }
    static constexpr result_type max() { return ~result_type(0); }
    result_type operator()();

private:
    std::uint64_t state_;
};
