// What the standard library's algorithms leave to be done with lists, and with the values of an enumeration.
#pragma once

#include <set>
#include <vector>

#include "engine/core/fields.h"
#include "framework/helpers/sequences.h"

// Of all that have the same key, the first.
template <class T, class KeyOf>
std::vector<T> Distinct(std::vector<T> list, KeyOf keyOf) {
    std::set<std::decay_t<std::invoke_result_t<KeyOf, const T&>>> seen;
    std::vector<T> firsts;
    for (T& each : list) {
        if (seen.insert(std::invoke(keyOf, each)).second) firsts.push_back(std::move(each));
    }
    return firsts;
}

// Dealt round like cards, so that no hand stays empty; without a number of hands each card has its own.
template <class T>
std::vector<std::vector<T>> Split(const std::vector<T>& list, std::size_t parts) {
    std::vector<std::vector<T>> hands(parts == 0 ? list.size() : std::min(parts, list.size()));
    for (std::size_t i = 0; i < list.size(); ++i) hands[i % hands.size()].push_back(list[i]);
    return hands;
}

// A key that both have is an error.
template <class Map>
Map Combine(Map map, Map other) {
    map.merge(other);
    if (!other.empty()) throw std::invalid_argument("Two maps that are combined have a key in common");
    return map;
}

// Of an enumeration that tells its names, from the least to the greatest.
std::vector<std::int64_t> enumValues(std::string_view names);
template <class Enum>
std::vector<Enum> GetAllValues() {
    std::vector<Enum> all;
    for (const std::int64_t value : enumValues(enumNames(Enum()))) all.push_back(Enum(value));
    return all;
}

// So many values on, going round or staying at the end. One without a name stands before the first.
template <class Enum>
Enum nextValue(Enum value, int steps = 1, bool wraps = true) {
    const std::vector<Enum> all = GetAllValues<Enum>();
    const auto found = std::find(all.begin(), all.end(), value);
    const int index = (found == all.end() ? -1 : int(found - all.begin())) + steps;
    return *(wraps ? GetAtIndexWrapped(all, index) : GetAtIndexClamped(all, index));
}
template <class Enum>
Enum previousValue(Enum value) {
    const std::vector<Enum> all = GetAllValues<Enum>();
    const auto found = std::find(all.begin(), all.end(), value);
    return found == all.begin() ? all.back() : *std::prev(found);
}
