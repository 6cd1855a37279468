// What lives in the scene: something that can be referred to, destroyed, and asked whether it is still there.
//
// An object is alive, then destroyed (from the call on), then gone (at the end of that frame). A Ref names an
// object and keeps nothing alive: it reads as absent from the destruction on, but until the object is gone
// its operations can still be called, which is what a callback in flight needs. Calling through the Ref of an
// object that is gone throws MissingObject, which the callback's boundary logs. A Hold keeps the memory
// beyond that, for whoever must be able to finish its work on an object that the scene has given up; tasks
// hold the object whose operation they are.
//
// References compare and hash by the object's identity, also after its death. Main thread only.
#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>

#include "engine/core/fields.h"

class Object;

class MissingObject : public std::runtime_error {
public:
    explicit MissingObject(std::string_view className);
};

// The note that outlives an object: who it was and how it is.
struct Life {
    enum State : std::uint8_t { Alive, Destroyed, Gone };

    Object* object;
    std::uint32_t id;
    std::uint32_t references = 1;  // Refs and Holds, and the object itself
    std::uint32_t holds = 0;
    State state = Alive;
};

class Object : public Record {
public:
    ~Object() override;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    std::uint32_t id() const { return life_->id; }
    bool isDestroyed() const { return life_->state != Life::Alive; }

protected:
    Object();

private:
    friend class World;
    friend class LifeLink;
    void release();  // gone: frees the memory as soon as nothing holds it

    Life* life_;
};

// The untyped half of Ref and Hold.
class LifeLink {
public:
    LifeLink() = default;
    explicit LifeLink(const Object* object);
    LifeLink(const LifeLink& other) : life_(other.life_) {
        if (life_) ++life_->references;
    }
    LifeLink(LifeLink&& other) noexcept : life_(std::exchange(other.life_, nullptr)) {}
    LifeLink& operator=(LifeLink other) noexcept {
        std::swap(life_, other.life_);
        return *this;
    }
    ~LifeLink() {
        if (life_ && --life_->references == 0) delete life_;
    }

    bool isAlive() const { return life_ && life_->state == Life::Alive; }
    bool isGone() const { return !life_ || life_->state == Life::Gone; }
    // The object itself until it is gone; after that only for those who hold it.
    Object* object() const { return life_ ? life_->object : nullptr; }
    std::uint32_t id() const { return life_ ? life_->id : 0; }

protected:
    void hold() {
        if (life_) ++life_->holds;
    }
    void letGo();

    Life* life_ = nullptr;
};

template <class T>
class Ref : public LifeLink {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : LifeLink(objectOf(target)) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : LifeLink(other) {}

    explicit operator bool() const { return isAlive(); }
    T* get() const { return isAlive() ? target() : nullptr; }
    T* operator->() const {
        if (isGone()) throw MissingObject(className<T>());
        return target();
    }
    T& operator*() const { return *operator->(); }

    bool operator==(const Ref& other) const { return life_ == other.life_; }
    bool operator==(const T* other) const { return get() == other; }
    bool operator==(std::nullptr_t) const { return !isAlive(); }

private:
    static const Object* objectOf(const T* target) {
        if constexpr (std::is_base_of_v<Object, T>)
            return target;
        else
            return dynamic_cast<const Object*>(target);
    }
    T* target() const {
        if constexpr (std::is_base_of_v<Object, T>)
            return static_cast<T*>(object());
        else
            return dynamic_cast<T*>(object());
    }
};

// A reference that a template may leave unbound.
template <class T>
class RefOrNone : public Ref<T> {
public:
    using Ref<T>::Ref;
};

template <class T>
class Hold : public Ref<T> {
public:
    Hold() = default;
    explicit Hold(T* target) : Ref<T>(target) { LifeLink::hold(); }
    Hold(const Hold& other) : Ref<T>(other) { LifeLink::hold(); }
    Hold(Hold&& other) noexcept = default;
    Hold& operator=(Hold other) noexcept {
        std::swap(this->life_, other.life_);
        return *this;
    }
    ~Hold() { LifeLink::letGo(); }

    T* get() const { return static_cast<T*>(this->object()); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
};

template <class T>
struct std::hash<Ref<T>> {
    std::size_t operator()(const Ref<T>& ref) const noexcept { return ref.id(); }
};
