// Things that come every so often, and lists that are asked for more than they hold. Starts and intervals are
// settings that a server may have changed, so no difference of them is taken for small.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>

// The remainder that is never negative; 0 when there is nothing to divide by.
constexpr int Mod(int x, int m) { return m == 0 ? 0 : x % m < 0 ? x % m + m : x % m; }

// How many intervals after `start` n comes, or -1 when it comes in between or before. Without an interval
// only the start counts.
constexpr int GetIndexInIntervalSequence(int n, int start, int interval) {
    const std::int64_t distance = std::int64_t(n) - start;
    if (interval == 0 || distance < 0) return distance == 0 ? 0 : -1;
    return distance % interval == 0 ? int(distance / interval) : -1;
}
constexpr bool IsInIntervalSequence(int n, int start, int interval) {
    return n == start || (n > start && interval != 0 && (std::int64_t(n) - start) % interval == 0);
}
constexpr bool IsInIntervalSequence(int n, int start, int end, int interval) {
    return n <= end && IsInIntervalSequence(n, start, interval);
}
// The same count for any n, whether it comes in between or not.
constexpr int GetIndexInSequence(int n, int start, int interval) {
    return interval == 0 ? 0 : int((std::int64_t(n) - start) / interval);
}

// The element there, counting round or staying at the nearer end; none in an empty list.
template <class List>
auto* GetAtIndexWrapped(List& list, int index) {
    return list.empty() ? nullptr : &list[std::size_t(Mod(index, int(list.size())))];
}
template <class List>
auto* GetAtIndexClamped(List& list, int index) {
    return list.empty() ? nullptr : &list[std::size_t(std::clamp(index, 0, int(list.size()) - 1))];
}
// Past the end it goes round from that index on: the first few come only once.
template <class List>
auto* GetAtIndexWrapped(List& list, int index, int wrapOffset) {
    const int beyond = index - int(list.size()), span = int(list.size()) - wrapOffset;
    if (index >= 0 && beyond < 0) return &list[std::size_t(index)];
    return GetAtIndexClamped(list, wrapOffset + (span == 0 ? beyond : beyond % span));
}
// None beyond the ends.
template <class List>
auto* tryGetAtIndex(List& list, int index) {
    return index >= 0 && index < int(list.size()) ? &list[std::size_t(index)] : nullptr;
}
