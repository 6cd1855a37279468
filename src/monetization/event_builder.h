// Events that are put together piece by piece and wait behind blockers: the long way beside track().
//
//     TrackingServices::Instance().FirebaseTracking.EventBuilder("chest").AddParameter("coins", 50).Send();
//
// A builder is lent by its provider's pool and returns there when its event has gone out, so keep nothing of
// it after Send. It comes back empty but for its name and for what was suppressed.
#pragma once

#include <deque>

#include "device/telemetry.h"
#include "engine/base/log.h"
#include "engine/core/event.h"
#include "engine/scene/tween.h"
#include "framework/helpers/object_pool.h"
#include "monetization/event_blocker.h"

// One value for each name, in the order of their coming.
class EventParameters {
public:
    void set(const std::string& name, Json value) { values_.set(name, std::move(value)); }
    void remove(std::string_view name) { values_.remove(name); }
    bool has(std::string_view name) const { return values_.has(name); }
    const Telemetry::Parameters& all() const { return values_.members(); }
    std::string ToString(std::string_view heading) const;  // nothing when there are none

private:
    Json values_;
};

// Each says it in the log; a failure drops the event.
bool failValidation(std::string_view reason);
void warnOfValidation(std::string_view reason);
// A builder that was taken and not sent within some seconds is most likely a mistake.
Tween whenForgotten(std::function<void()> remind);
void warnOfForgetting(std::string_view event);

template <class T>
class TrackingEventProvider;

// T is the builder itself. It has ValidateBuilder, TriggerTrackingSDK and Details for the log.
template <class T>
class EventBuilderBase {
public:
    const std::string& EventName() const { return name_; }
    T& SetEventName(std::string name) { return with(name_, std::move(name)); }
    T& SetLogMessage(std::string message) { return with(logMessage_, std::move(message)); }
    T& EnableVerboseLogging(bool enabled) { return with(isVerbose_, enabled); }
    T& SuppressBuilderValidation(bool suppresses) { return with(isValidated_, !suppresses); }
    T& SuppressSendWarning(bool suppresses) { return with(isReminded_, !suppresses); }
    T& AddOnSend(Delegate<T&> handler) {
        onSend_ += std::move(handler);
        return self();
    }
    T& AddOnComplete(Delegate<T&> handler) {
        onComplete_ += std::move(handler);
        return self();
    }

    void Send() {
        if (!std::exchange(isLent_, false)) return logError("EventBuilder", name_ + " was sent already");
        reminder_.kill();
        whenUnblocked(provider_->EventBlockers, [this] { SendTrackingEvent(); });
    }

    std::string ToString() const {
        const std::string message = logMessage_.empty() ? "" : "\nLogMessage: " + logMessage_;
        return "EventName: " + name_ + message + static_cast<const T&>(*this).Details();
    }

protected:
    T& self() { return static_cast<T&>(*this); }
    template <class V>
    T& with(V& field, V value) {
        field = std::move(value);
        return self();
    }
    bool hasName() const {
        return !name_.empty() || failValidation("Failed. Reason: EventName was not set.");
    }

private:
    friend class TrackingEventProvider<T>;

    void lend(TrackingEventProvider<T>& provider) {
        provider_ = &provider;
        isLent_ = true;
        reminder_ = whenForgotten([this] {
            if (isReminded_) warnOfForgetting(name_);
        });
    }

    void SendTrackingEvent() {
        provider_->BeforeAnyTrackingEventSent(self());
        onSend_(self());
        if (!isValidated_ || self().ValidateBuilder()) {
            self().TriggerTrackingSDK();
            const std::string line = isVerbose_ ? ToString() : logMessage_;
            if (!line.empty()) logDebug("EventBuilder", line);
            onComplete_(self());
            provider_->AfterAnyTrackingEventSent(self());
        }
        provider_->idle_.Push(&self());
        T empty;
        empty.name_ = name_;
        empty.isValidated_ = isValidated_;
        empty.isReminded_ = isReminded_;
        self() = empty;
    }

    TrackingEventProvider<T>* provider_ = nullptr;
    std::string name_, logMessage_;
    bool isVerbose_ = false, isValidated_ = true, isReminded_ = true;
    bool isLent_ = false;  // and not sent yet
    Tween reminder_;
    Event<T&> onSend_, onComplete_;
};

template <class T>
class TrackingEventProvider {
public:
    explicit TrackingEventProvider(::EventBlockers blockers) : EventBlockers(std::move(blockers)) {}
    TrackingEventProvider(const TrackingEventProvider&) = delete;
    ~TrackingEventProvider() {
        for (T& builder : all_) builder.reminder_.kill();
    }

    const ::EventBlockers EventBlockers;
    Event<T&> OnAnyTrackingEventCreated, BeforeAnyTrackingEventSent, AfterAnyTrackingEventSent;

    T& EventBuilder() {
        T& builder = *idle_.Get();
        builder.lend(*this);
        OnAnyTrackingEventCreated(builder);
        return builder;
    }
    T& EventBuilder(std::string eventName) { return EventBuilder().SetEventName(std::move(eventName)); }

private:
    friend class EventBuilderBase<T>;

    std::deque<T> all_;
    ObjectPool<T*> idle_{[this] { return &all_.emplace_back(); }};
};
