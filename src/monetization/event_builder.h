// Events that are put together piece by piece and wait behind blockers: the long way beside track().
//
//     TrackingServices::Instance().FirebaseTracking.EventBuilder("chest").AddParameter("coins", 50).Send();
//
// A builder is lent by its provider's pool and returns there when its event has gone out, so keep nothing of
// it after Send. It comes back empty but for its name and for whether it is validated.
#pragma once

#include <deque>

#include "device/telemetry.h"
#include "engine/event.h"
#include "engine/log.h"
#include "framework/object_pool.h"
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

template <class T>
class TrackingEventProvider;

// T is the builder itself. It has ValidateBuilder, TriggerTrackingSDK and Details for the log.
template <class T>
class EventBuilderBase {
public:
    const std::string& EventName() const { return name_; }
    T& SetEventName(std::string name) { return name_ = std::move(name), self(); }
    T& SetLogMessage(std::string message) { return logMessage_ = std::move(message), self(); }
    T& EnableVerboseLogging(bool enabled) { return isVerbose_ = enabled, self(); }
    T& SuppressBuilderValidation(bool suppresses) { return isValidated_ = !suppresses, self(); }
    T& AddOnSend(Delegate<T&> handler) { return onSend_ += std::move(handler), self(); }
    T& AddOnComplete(Delegate<T&> handler) { return onComplete_ += std::move(handler), self(); }

    void Send() {
        whenUnblocked(provider_->EventBlockers, [this] { SendTrackingEvent(); });
    }

    std::string ToString() const {
        const std::string message = logMessage_.empty() ? "" : "\nLogMessage: " + logMessage_;
        return "EventName: " + name_ + message + static_cast<const T&>(*this).Details();
    }

protected:
    T& self() { return static_cast<T&>(*this); }
    bool hasName() const {
        return !name_.empty() || failValidation("Failed. Reason: EventName was not set.");
    }

private:
    friend class TrackingEventProvider<T>;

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
        T empty;
        empty.provider_ = provider_;
        self() = empty.SetEventName(name_).SuppressBuilderValidation(!isValidated_);
        provider_->idle_.Push(&self());
    }

    TrackingEventProvider<T>* provider_ = nullptr;
    std::string name_, logMessage_;
    bool isVerbose_ = false, isValidated_ = true;
    Event<T&> onSend_, onComplete_;
};

template <class T>
class TrackingEventProvider {
public:
    explicit TrackingEventProvider(::EventBlockers blockers) : EventBlockers(std::move(blockers)) {}
    TrackingEventProvider(const TrackingEventProvider&) = delete;

    const ::EventBlockers EventBlockers;
    Event<T&> OnAnyTrackingEventCreated, BeforeAnyTrackingEventSent, AfterAnyTrackingEventSent;

    T& EventBuilder() {
        T& builder = *idle_.Get();
        builder.provider_ = this;
        OnAnyTrackingEventCreated(builder);
        return builder;
    }
    T& EventBuilder(std::string eventName) { return EventBuilder().SetEventName(std::move(eventName)); }

private:
    friend class EventBuilderBase<T>;

    std::deque<T> all_;
    ObjectPool<T*> idle_{[this] { return &all_.emplace_back(); }};
};
