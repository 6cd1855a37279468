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

#include "engine/object.h"

template <class... Args>
class Delegate {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template <class T, class U>
    requires std::is_base_of_v<U, T> Delegate(T* target, void (U::*operation)(Args...))
        : target_(static_cast<U*>(target)) {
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
        Delegate(F&& function)
        : function_(std::make_shared<std::decay_t<F>>(std::forward<F>(function))) {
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
        if (!call_ || (isObject_ && life_.isGone())) return;
        const Delegate self = *this;  // the call may replace this very delegate
        self.call_(self, std::forward<Args>(args)...);
    }

private:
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

    void operator+=(Handler handler) {
        if (handler) change().push_back(std::move(handler));
    }
    // Takes out the last equal handler.
    void operator-=(const Handler& handler) {
        if (!handlers_) return;
        for (std::size_t i = handlers_->size(); i-- > 0;) {
            if ((*handlers_)[i] == handler)
                return void(change().erase(handlers_->begin() + std::ptrdiff_t(i)));
        }
    }
    void clear() { handlers_.reset(); }
    bool empty() const { return !handlers_ || handlers_->empty(); }
    std::size_t size() const { return handlers_ ? handlers_->size() : 0; }

    void operator()(Args... args) const {
        if (empty()) return;
        const auto snapshot = handlers_;
        for (const Handler& handler : *snapshot) handler(args...);
    }

private:
    // The list to write to: a copy when a call is walking the present one.
    std::vector<Handler>& change() {
        if (!handlers_)
            handlers_ = std::make_shared<std::vector<Handler>>();
        else if (handlers_.use_count() > 1)
            handlers_ = std::make_shared<std::vector<Handler>>(*handlers_);
        return *handlers_;
    }

    std::shared_ptr<std::vector<Handler>> handlers_;
};
