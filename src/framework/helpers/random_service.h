// Three rows of random numbers that don't disturb each other: what a glow or a particle draws never changes
// what the game deals. Whoever needs the same row again makes a Random of their own from a seed.
#pragma once

#include <string>
#include <vector>

#include "engine/base/random.h"

struct RandomService {
    static inline Random App{Random::global()()};
    static inline Random View{Random::global()()};
    static inline Random Game{Random::global()()};
};

inline int randomSign(Random& random) { return random.integer(0, 2) ? 1 : -1; }
// Drawn from x to z.
inline Vector2 randomBetween(Random& random, Vector2 min, Vector2 max) {
    return {random.real(min.x, max.x), random.real(min.y, max.y)};
}
inline Vector3 randomBetween(Random& random, Vector3 min, Vector3 max) {
    return {random.real(min.x, max.x), random.real(min.y, max.y), random.real(min.z, max.z)};
}
inline Vector2Int randomBetween(Random& random, Vector2Int min, Vector2Int end) {
    return {random.integer(min.x, end.x), random.integer(min.y, end.y)};
}

inline std::string randomString(Random& random, int length = 16) {
    constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::string text;
    while (int(text.size()) < length) text += random.pick(alphabet);
    return text;
}

// So many different ones, or all there are, in the order in which they were drawn.
template <class T>
std::vector<T> TakeRandom(std::vector<T> list, std::size_t count, Random& random = RandomService::Game) {
    if (list.empty()) throw std::out_of_range("List needs at least one entry to call Random()");
    random.shuffle(list);
    if (count < list.size()) list.erase(list.begin() + std::ptrdiff_t(count), list.end());
    return list;
}

// The heavier, the likelier; where nothing has any weight, the first. None of an empty list.
template <class List, class WeightOf>
auto* GetWeightedRandom(List& list, WeightOf weightOf, Random& random = RandomService::Game) {
    float total = 0, sum = 0;
    for (auto& each : list) total += float(std::invoke(weightOf, each));
    const float threshold = random.real(0, total);
    const auto found = std::find_if(list.begin(), list.end(), [&](auto& each) {
        return (sum += float(std::invoke(weightOf, each))) >= threshold;
    });
    return found == list.end() ? nullptr : &*found;
}
// The same where there must be one; the only one is taken without a draw.
template <class List, class WeightOf>
auto& TakeRandomByWeight(List& list, WeightOf weightOf, Random& random = RandomService::Game) {
    if (list.empty()) throw std::invalid_argument("Sequence needs at least one element");
    auto* drawn = list.size() == 1 ? nullptr : GetWeightedRandom(list, weightOf, random);
    return drawn ? *drawn : list.front();
}
