// What the contexts of the typed layer share: unique components, reached through the context by name.
//
//     if (game.hasLevelMoves()) game.ReplaceLevelMoves(game.levelMoves().Value - 1);
//
// A unique component sits on an entity of its own: setting it makes that entity, removing it destroys it
// with all that was added to it. Any entity that gets the component otherwise counts as the holder, too.
#pragma once

#include "ecs/context.h"
#include "ecs/vesk_exception.h"

[[noreturn]] void throwNoHolder(const ContextInfo& info, int index);
[[noreturn]] void throwHasHolder(const ContextInfo& info, int index);

template <class E>
class TypedContext : public Context<E> {
protected:
    explicit TypedContext(const ContextInfo& info) : Context<E>(int(info.components.size()), 0, info) {}

    E& holder(int index) {
        E* entity = this->GetSingleEntity(index);
        if (!entity) throwNoHolder(this->contextInfo(), index);
        return *entity;
    }
    E& newHolder(int index) {
        if (this->GetSingleEntity(index)) throwHasHolder(this->contextInfo(), index);
        return this->CreateEntity();
    }
    void setFlag(int index, bool value) {
        E* entity = this->GetSingleEntity(index);
        if (value == (entity != nullptr)) return;
        if (value)
            this->CreateEntity().setFlag(index, true);
        else
            entity->Destroy();
    }
};

// The matchers of all single components.
template <class E>
std::vector<Matcher<E>> matchersOfOne(const ContextInfo& info) {
    std::vector<Matcher<E>> all;
    for (std::size_t i = 0; i < info.components.size(); ++i) all.push_back(Matcher<E>::of(int(i), info));
    return all;
}
