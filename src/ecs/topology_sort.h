// Puts things into an order in which each follows what it depends on.
//
// The given order holds where dependencies leave a choice: a thing is placed when its turn comes, right after
// those of its dependencies that weren't placed yet.
#pragma once

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <string>
#include <unordered_set>
#include <vector>

class RecursiveDependencyException : public std::runtime_error {
public:
    // What is being placed, the newest first, and the one that came up again.
    RecursiveDependencyException(const std::string& item, const std::vector<std::string>& path,
                                 std::size_t closing);
};

class TopologySort {
public:
    // `dependencies` gives a list of items for an item; `text` names one in the message about a cycle. Things
    // that are only reached as dependencies are part of the result when they are to be included.
    template <class Item, class Dependencies, class Text>
    static std::vector<Item> GetOrder(const std::vector<Item>& items, Dependencies dependencies, Text text,
                                      bool includeDependencies = true) {
        std::vector<Item> order, path;
        std::unordered_set<Item> finished;
        const std::unordered_set<Item> given(items.begin(), items.end());

        const std::function<void(const Item&)> visit = [&](const Item& item) {
            if (const auto found = std::ranges::find(path, item); found != path.end()) {
                std::vector<std::string> names;
                for (auto each = path.rbegin(); each != path.rend(); ++each) names.push_back(text(*each));
                throw RecursiveDependencyException(text(item), names, std::size_t(path.end() - found) - 1);
            }
            if (finished.contains(item)) return;
            path.push_back(item);
            for (const Item& dependency : dependencies(item)) visit(dependency);
            path.pop_back();
            finished.insert(item);
            if (includeDependencies || given.contains(item)) order.push_back(item);
        };
        for (const Item& item : items) visit(item);
        return order;
    }
};
