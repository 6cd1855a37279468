// Component records, and what a context knows of them.
//
// A record is a plain struct of public fields. Its context makes it, keeps it as long as itself, and hands it
// out again after use with its old values; whoever fills a record sets all its fields.
#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

struct IComponent {
    virtual ~IComponent() = default;
};

// A record of one value, which can be reached without knowing the record's class.
template <class T>
struct ValueComponent : IComponent {
    T Value{};
};

struct ComponentType {
    std::string_view name;       // "ActiveItem"
    std::string_view className;  // "ActiveItemComponent", with its namespace and dots if it has one
    std::unique_ptr<IComponent> (*make)();
    void (*copy)(const IComponent& from, IComponent& to);
};

template <class T>
constexpr ComponentType componentType(std::string_view name, std::string_view className) {
    return {
        name, className, [] { return std::unique_ptr<IComponent>(new T{}); },
        [](const IComponent& from, IComponent& to) { static_cast<T&>(to) = static_cast<const T&>(from); }};
}

struct ContextInfo {
    std::string_view name;
    std::span<const ComponentType> components;  // by index
};

// The records of one index that no entity holds; the last one put back is the next one taken.
using ComponentPool = std::vector<IComponent*>;
