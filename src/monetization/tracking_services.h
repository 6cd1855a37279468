// The builders of events for analytics and for attribution, and the services that lend them.
#pragma once

#include "framework/helpers/singleton.h"
#include "framework/reports/tracking.h"
#include "monetization/event_builder.h"

class FirebaseEventBuilder final : public EventBuilderBase<FirebaseEventBuilder> {
public:
    using Builder = FirebaseEventBuilder;

    // A generic event has a key, a step, and numbered arguments in place of names: "arg0", "arg1".
    Builder& SetIsGeneric(bool isGeneric) { return with(isGeneric_, isGeneric); }
    Builder& AddParameter(const std::string& name, Json value);
    Builder& AddGeneric(Json value);
    Builder& RemoveParameter(std::string_view name);
    Builder& SetVersion(int version) { return set("version", version); }
    Builder& SetKey(std::string key) { return set("key", std::move(key)); }
    Builder& SetStep(std::string step) { return set("step", std::move(step)); }

private:
    friend EventBuilderBase;
    Builder& set(const std::string& name, Json value);
    bool ValidateBuilder() const;
    void TriggerTrackingSDK() const;
    std::string Details() const { return parameters_.ToString("Parameters"); }

    EventParameters parameters_;
    int arguments_ = 0;
    bool isGeneric_ = false;
};

// Its events are numbered as their builders are taken, apart from those of track().
class FirebaseTrackingService final : public TrackingEventProvider<FirebaseEventBuilder> {
public:
    explicit FirebaseTrackingService(::EventBlockers blockers);
    FirebaseTrackingService& SetFirebaseUserProperty(std::string name, std::string value);

private:
    int nextIndex_ = 0;
};

// The event's name is its token.
class AdjustEventBuilder final : public EventBuilderBase<AdjustEventBuilder> {
public:
    using Builder = AdjustEventBuilder;

    Builder& AddParameter(const std::string& key, std::string value);
    Builder& RemoveParameter(std::string_view key);
    Builder& AddPartnerParameter(const std::string& key, std::string value);
    Builder& RemovePartnerParameter(std::string_view key);
    Builder& SetRevenue(double amount, std::string currency);
    Builder& SetTransactionId(std::string id) { return with(event_.transactionId, std::move(id)); }
    Builder& SetCallbackId(std::string id) { return with(event_.callbackId, std::move(id)); }

private:
    friend EventBuilderBase;
    bool ValidateBuilder() const;
    void TriggerTrackingSDK();
    std::string Details() const;

    EventParameters parameters_, partnerParameters_;
    AttributionEvent event_;
};

using AdjustTrackingService = TrackingEventProvider<AdjustEventBuilder>;

struct TrackingServices : Singleton<TrackingServices> {
    const std::shared_ptr<GdprTrackingEventBlocker> Consent = std::make_shared<GdprTrackingEventBlocker>();
    FirebaseTrackingService FirebaseTracking{EventBlockers{Consent}};
    AdjustTrackingService AdjustTracking{EventBlockers{Consent}};
};
