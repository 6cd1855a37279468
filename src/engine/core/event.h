// Callbacks that can be compared, and events: ordered lists of them.
//
// A Delegate names a target and an operation; two that name the same are equal, so a handler can be taken out
// again by writing it once more. A delegate to an object keeps the object's memory no longer than its life:
// once the object is gone (the frame after it was destroyed), the call does nothing.
//
//     button.clicked += {this, &ShopPopup::OnBuy};
//     button.clicked -= {this, &ShopPopup::OnBuy};
//
// An Event calls its handlers in the order in which they came, over the list as it was when the call began;
// handlers may add and remove meanwhile.
#pragma once

#include <cstddef>
#include <cstring>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/object.h"

template <class... Args>
class Delegate {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template <class T, class U>
        requires std::is_base_of_v<U, T>
    Delegate(T* target, void (U::*operation)(Args...)) : target_(static_cast<U*>(target)) {
        static_assert(sizeof operation <= sizeof operation_);
        std::memcpy(operation_, &operation, sizeof operation);
        if constexpr (std::is_base_of_v<Object, T>) life_ = target;
        isObject_ = std::is_base_of_v<Object, T>;
        call_ = [](const Delegate& self, Args... args) {
            void (U::*operation)(Args...);
            std::memcpy(&operation, self.operation_, sizeof operation);
            (static_cast<U*>(self.target_)->*operation)(std::forward<Args>(args)...);
        };
    }

    // A function or lambda is equal to its own copies only.
    template <class F>
        requires(!std::is_same_v<std::remove_cvref_t<F>, Delegate> && std::is_invocable_v<F&, Args...>)
    Delegate(F&& function) : function_(std::make_shared<std::decay_t<F>>(std::forward<F>(function))) {
        target_ = function_.get();
        call_ = [](const Delegate& self, Args... args) {
            (*static_cast<std::decay_t<F>*>(self.target_))(std::forward<Args>(args)...);
        };
    }

    explicit operator bool() const { return call_ != nullptr; }
    bool operator==(const Delegate& other) const {
        return target_ == other.target_ && call_ == other.call_ &&
               std::memcmp(operation_, other.operation_, sizeof operation_) == 0;
    }

    void operator()(Args... args) const {
        const Delegate self = *this;  // the call may replace this very delegate
        self.call(std::forward<Args>(args)...);
    }

private:
    template <class...>
    friend class Event;

    void call(Args... args) const {
        if (!call_ || (isObject_ && life_.isGone())) return;
        call_(*this, std::forward<Args>(args)...);
    }

    void* target_ = nullptr;
    void (*call_)(const Delegate&, Args...) = nullptr;
    std::byte operation_[16] = {};
    Ref<Object> life_;
    std::shared_ptr<void> function_;
    bool isObject_ = false;
};

template <class... Args>
class Event {
public:
    using Handler = Delegate<Args...>;

    Event() = default;
    Event(const Event& other) : list_(other.list_) {
        if (list_) ++list_->users;
    }
    Event(Event&& other) noexcept : list_(std::exchange(other.list_, nullptr)) {}
    Event& operator=(Event other) noexcept {
        std::swap(list_, other.list_);
        return *this;
    }
    ~Event() {
        if (list_ && --list_->users == 0) delete list_;
    }

    void operator+=(Handler handler) {
        if (handler) change().push_back(std::move(handler));
    }
    // Takes out the last equal handler.
    void operator-=(const Handler& handler) {
        for (std::size_t i = size(); i-- > 0;) {
            if (!(list_->handlers[i] == handler)) continue;
            std::vector<Handler>& handlers = change();
            return void(handlers.erase(handlers.begin() + std::ptrdiff_t(i)));
        }
    }
    void clear() { *this = {}; }
    bool empty() const { return size() == 0; }
    std::size_t size() const { return list_ ? list_->handlers.size() : 0; }

    void operator()(Args... args) const {
        if (empty()) return;
        const Event snapshot = *this;
        for (const Handler& handler : snapshot.list_->handlers) handler.call(args...);
    }

private:
    // Shared by the calls that walk it, and by copies of the event, until one of them changes it.
    struct List {
        std::vector<Handler> handlers;
        std::size_t users = 1;
    };

    std::vector<Handler>& change() {
        if (!list_) {
            list_ = new List;
        } else if (list_->users > 1) {
            --list_->users;
            list_ = new List{list_->handlers};
        }
        return list_->handlers;
    }

    List* list_ = nullptr;
};
