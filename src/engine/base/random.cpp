/*
 * Draws its numbers from a stirred 64-bit counter, so the order of calls decides what each gets.
 */
#include "engine/base/random.h"

#include <random>

Random& Random::global() {
    static Random instance(std::random_device{}() * 0x1'0000'0001u);
    return instance;
}

// Splitmix: a counter whose value is well stirred.
Random::result_type Random::operator()() {
    std::uint64_t z = state_ += 0x9e3779b97f4a7c15;
    z = (z ^ z >> 30) * 0xbf58476d1ce4e5b9;
    z = (z ^ z >> 27) * 0x94d049bb133111eb;
    return z ^ z >> 31;
}

int Random::integer(int from, int end) {
    if (end <= from) return from;
    // In 64 bits, as the distance may exceed an int. Random bits 0x80000000 and a count of 6 give
    // 3.
    const auto count = std::uint64_t(std::int64_t(end) - from);
    return int(from + std::int64_t(((*this)() >> 32) * count >> 32));
}

// A float holds 24 bits exactly, so nothing rounds up to 1.
float Random::real() { return float((*this)() >> 40) * 0x1p-24f; }

Vector2 Random::inCircle() {
    // Without the root, points would crowd at the centre.
    const float angle = real(0, 2 * Pi), radius = std::sqrt(real());
    return {radius * std::cos(angle), radius * std::sin(angle)};
}

Vector3 Random::onSphere() {
    const float angle = real(0, 2 * Pi), z = real(-1, 1), radius = std::sqrt(1 - z * z);
    return {radius * std::cos(angle), radius * std::sin(angle), z};
}
