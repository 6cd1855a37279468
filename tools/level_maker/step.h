// A node of the lattice that levels are made on, or the way from one to another.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <vector>

struct Step {
    int x = 0, y = 0, layer = 0;
    bool operator==(const Step&) const = default;
};
constexpr Step operator+(Step a, Step b) { return {a.x + b.x, a.y + b.y, a.layer + b.layer}; }
constexpr Step operator-(Step a) { return {-a.x, -a.y, -a.layer}; }
constexpr Step operator-(Step a, Step b) { return a + -b; }

constexpr int FlatDirections = 4;  // they come first
constexpr Step Directions[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}, {0, 0, 1}, {0, 0, -1}};

constexpr Step rightOf(Step direction) { return {direction.y, -direction.x}; }

inline int stepsBetween(Step a, Step b) {
    return std::abs(a.x - b.x) + std::abs(a.y - b.y) + std::abs(a.layer - b.layer);
}

template <class T>
bool contains(const std::vector<T>& list, const T& item) {
    return std::ranges::find(list, item) != list.end();
}
