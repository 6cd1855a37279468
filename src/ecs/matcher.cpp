/*
 * Normalizes, tests, hashes and prints the index lists of matchers. Lists are kept sorted and
 * without duplicates, so that equality and hash don't depend on the order in which components were
 * named.
 */
#include "ecs/matcher.h"

#include <algorithm>

#include "ecs/entity.h"

IMatcher::Indices IMatcher::normalized(Indices indices) {
    std::ranges::sort(indices);
    indices.erase(std::unique(indices.begin(), indices.end()), indices.end());
    return indices;
}

IMatcher::Indices IMatcher::merged(std::initializer_list<const IMatcher*> matchers) {
    Indices all;
    for (const IMatcher* matcher : matchers) {
        const Indices indices = matcher->indices();
        // AllOf(A).NoneOf(B) has two indices and is refused, since merging would lose which list
        // each came from.
        if (indices.size() != 1) throw MatcherException(indices.size());
        all.push_back(indices.front());
    }
    return normalized(std::move(all));
}

const ContextInfo* IMatcher::namesOf(std::initializer_list<const IMatcher*> matchers) {
    for (const IMatcher* matcher : matchers) {
        if (matcher->names_) return matcher->names_;
    }
    return nullptr;
}

IMatcher::Indices IMatcher::indices() const {
    Indices all;
    for (const auto* list : {&allOf_, &anyOf_, &noneOf_}) {
        if (*list) all.insert(all.end(), (*list)->begin(), (*list)->end());
    }
    return normalized(std::move(all));
}

bool IMatcher::Matches(const Entity& entity) const {
    // An absent list sets no condition.
    return (!allOf_ || entity.HasComponents(*allOf_)) && (!anyOf_ || entity.HasAnyComponent(*anyOf_)) &&
           (!noneOf_ || !entity.HasAnyComponent(*noneOf_));
}

std::size_t IMatcher::hash() const {
    std::size_t hash = 0;
    for (const auto* list : {&allOf_, &anyOf_, &noneOf_}) {
        // One is added to the size so that an absent list, 0, differs from an empty one, 1. With
        // only allOf {3}, this gives 0 * 31 + 2 = 2, the index makes it 2 * 1000003 + 3 = 2000009,
        // and the two absent lists multiply by 31 each.
        hash = hash * 31 + (*list ? (*list)->size() + 1 : 0);
        if (!*list) continue;
        for (int index : **list) hash = hash * 1000003 + std::size_t(index);
    }
    return hash;
}

std::string IMatcher::toString() const {
    std::string text;
    const auto append = [&](const char* title, const std::optional<Indices>& indices) {
        if (!indices) return;
        text.append(title).append("(");
        const char* separator = "";
        for (int index : *indices) {
            text.append(separator);
            text.append(names_ ? names_->components[std::size_t(index)].name : std::to_string(index));
            separator = ", ";
        }
        text.append(")");
    };
    append("AllOf", allOf_);
    append(allOf_ ? ".AnyOf" : "AnyOf", anyOf_);
    append(".NoneOf", noneOf_);
    return text;
}
