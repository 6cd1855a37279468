// Matchers say which entities are meant, by the components that they have.
//
//     GameMatcher::AllOf(GameMatcher::ModalCategory()).NoneOf(GameMatcher::Destroyed())
//
// They are values: equal ones lead to the same group.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <vector>

#include "ecs/component.h"

class Entity;

enum class GroupEvent : std::uint8_t { Added, Removed, AddedOrRemoved };

class MatcherException : public std::runtime_error {
public:
    explicit MatcherException(std::size_t count)
        : std::runtime_error("matcher.indices.Length must be 1 but was " + std::to_string(count)) {}
};

class IMatcher {
public:
    using Indices = std::vector<int>;  // ascending, each once

    // All entities with that one component.
    IMatcher(int index, const ContextInfo& info) : allOf_(Indices{index}), names_(&info) {}

    // What was never asked for is absent. That isn't an empty list: no entity has any one of nothing.
    const std::optional<Indices>& allOfIndices() const { return allOf_; }
    const std::optional<Indices>& anyOfIndices() const { return anyOf_; }
    const std::optional<Indices>& noneOfIndices() const { return noneOf_; }
    Indices indices() const;  // all of them

    bool Matches(const Entity& entity) const;
    bool operator==(const IMatcher& other) const {
        return allOf_ == other.allOf_ && anyOf_ == other.anyOf_ && noneOf_ == other.noneOf_;
    }
    std::size_t hash() const;
    std::string toString() const;  // "AllOf(ActiveItem).NoneOf(Destroyed)"

protected:
    template <class E>
    friend class Matchers;

    IMatcher() = default;
    static Indices normalized(Indices indices);
    static Indices merged(std::initializer_list<const IMatcher*> matchers);
    static const ContextInfo* namesOf(std::initializer_list<const IMatcher*> matchers);

    std::optional<Indices> allOf_, anyOf_, noneOf_;
    const ContextInfo* names_ = nullptr;  // for the text; without it the text shows numbers
};

template <class E>
class Matcher;
template <class E>
class Matchers;

// What a collector watches: which entities, and what happens to them.
template <class E>
struct TriggerOnEvent {
    Matcher<E> matcher;
    GroupEvent groupEvent;
};

template <class E>
class Matcher : public IMatcher {
public:
    static Matcher of(int index, const ContextInfo& info) { return Matcher(index, info); }

    // The same matcher, narrowed by matchers of one component each, or by indices.
    template <class... M>
    Matcher AnyOf(const M&... matchers) const {
        return narrowed(&Matcher::anyOf_, merged({&matchers...}));
    }
    Matcher AnyOf(std::initializer_list<int> indices) const {
        return narrowed(&Matcher::anyOf_, normalized(indices));
    }
    template <class... M>
    Matcher NoneOf(const M&... matchers) const {
        return narrowed(&Matcher::noneOf_, merged({&matchers...}));
    }
    Matcher NoneOf(std::initializer_list<int> indices) const {
        return narrowed(&Matcher::noneOf_, normalized(indices));
    }

    TriggerOnEvent<E> Added() const { return {*this, GroupEvent::Added}; }
    TriggerOnEvent<E> Removed() const { return {*this, GroupEvent::Removed}; }
    TriggerOnEvent<E> AddedOrRemoved() const { return {*this, GroupEvent::AddedOrRemoved}; }

private:
    friend class Matchers<E>;
    using IMatcher::IMatcher;
    Matcher() = default;

    Matcher narrowed(std::optional<Indices> IMatcher::* list, Indices indices) const {
        Matcher result = *this;
        result.*list = std::move(indices);
        return result;
    }
};

// Where matchers begin; the matcher class of each context derives from it.
template <class E>
class Matchers {
public:
    static Matcher<E> AllOf(std::initializer_list<int> indices) {
        Matcher<E> result;
        result.allOf_ = IMatcher::normalized(indices);
        return result;
    }
    static Matcher<E> AnyOf(std::initializer_list<int> indices) {
        Matcher<E> result;
        result.anyOf_ = IMatcher::normalized(indices);
        return result;
    }

    // From matchers of one component each.
    template <class... M>
    static Matcher<E> AllOf(const Matcher<E>& first, const M&... others) {
        Matcher<E> result;
        result.allOf_ = IMatcher::merged({&first, &others...});
        result.names_ = IMatcher::namesOf({&first, &others...});
        return result;
    }
    template <class... M>
    static Matcher<E> AnyOf(const Matcher<E>& first, const M&... others) {
        Matcher<E> result;
        result.anyOf_ = IMatcher::merged({&first, &others...});
        result.names_ = IMatcher::namesOf({&first, &others...});
        return result;
    }
};
