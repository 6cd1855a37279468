// Sets of entities, in the order in which the game sees them, and the lists that are taken from them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <memory>
#include <vector>

class Entity;

[[noreturn]] void throwNotSingle(std::size_t count);

// A row of entities of one class that someone else keeps:
//     for (GameEntity& snake : snakes) …
template <class E>
class EntityRange {
public:
    class Iterator {
    public:
        using iterator_category = std::random_access_iterator_tag;
        using value_type = E;
        using difference_type = std::ptrdiff_t;
        using pointer = E*;
        using reference = E&;

        Iterator() = default;
        explicit Iterator(Entity* const* at) : at_(at) {}
        E& operator*() const { return static_cast<E&>(**at_); }
        E* operator->() const { return &**this; }
        E& operator[](std::ptrdiff_t offset) const { return *(*this + offset); }
        Iterator& operator++() {
            ++at_;
            return *this;
        }
        Iterator operator++(int) { return Iterator(at_++); }
        Iterator& operator--() {
            --at_;
            return *this;
        }
        Iterator operator--(int) { return Iterator(at_--); }
        Iterator& operator+=(std::ptrdiff_t offset) {
            at_ += offset;
            return *this;
        }
        Iterator& operator-=(std::ptrdiff_t offset) {
            at_ -= offset;
            return *this;
        }
        friend Iterator operator+(Iterator it, std::ptrdiff_t offset) { return it += offset; }
        friend Iterator operator+(std::ptrdiff_t offset, Iterator it) { return it += offset; }
        friend Iterator operator-(Iterator it, std::ptrdiff_t offset) { return it -= offset; }
        friend std::ptrdiff_t operator-(Iterator a, Iterator b) { return a.at_ - b.at_; }
        auto operator<=>(const Iterator&) const = default;

    private:
        Entity* const* at_ = nullptr;
    };

    EntityRange() = default;
    EntityRange(Entity* const* first, std::size_t size) : first_(first), size_(size) {}

    Iterator begin() const { return Iterator(first_); }
    Iterator end() const { return Iterator(first_ + size_); }
    std::size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }
    E& operator[](std::size_t index) const { return begin()[std::ptrdiff_t(index)]; }
    E& front() const { return (*this)[0]; }
    E& back() const { return (*this)[size_ - 1]; }
    // For those who are sure that there is exactly one.
    E& SingleEntity() const {
        if (size_ != 1) throwNotSingle(size_);
        return front();
    }

private:
    Entity* const* first_ = nullptr;
    std::size_t size_ = 0;
};

using EntityList = std::shared_ptr<const std::vector<Entity*>>;

// The members of a set as they were when it was asked; later changes don't show.
template <class E>
class EntitySnapshot : public EntityRange<E> {
public:
    EntitySnapshot() = default;
    explicit EntitySnapshot(EntityList list)
        : EntityRange<E>(list->data(), list->size()), list_(std::move(list)) {}

private:
    EntityList list_;
};

// Members sit in numbered slots: a new one takes the slot that was freed last, or else a new one at the end.
// Members are listed by slot, which fixes the order in which systems see entities. Whoever keeps the set
// remembers the slot of each member.
class EntitySet {
public:
    std::uint32_t add(Entity& entity);
    void remove(std::uint32_t slot);

    std::size_t size() const { return slots_.size() - free_.size(); }
    template <class F>
    void each(F&& see) const {
        for (Entity* entity : slots_) {
            if (entity) see(*entity);
        }
    }
    const EntityList& list() const;

private:
    std::vector<Entity*> slots_;
    std::vector<std::uint32_t> free_;
    mutable EntityList list_;  // until the next change
};
