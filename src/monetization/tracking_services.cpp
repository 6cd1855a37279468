#include "monetization/tracking_services.h"

static constexpr const char* NoParameters = "This event has no parameters";

// --- analytics ---

FirebaseEventBuilder& FirebaseEventBuilder::set(const std::string& name, Json value) {
    parameters_.set(name, std::move(value));
    return *this;
}

FirebaseEventBuilder& FirebaseEventBuilder::AddParameter(const std::string& name, Json value) {
    return isGeneric_ ? AddGeneric(std::move(value)) : set(name, std::move(value));
}

FirebaseEventBuilder& FirebaseEventBuilder::AddGeneric(Json value) {
    return set(format("arg{0}", arguments_++), std::move(value));
}

FirebaseEventBuilder& FirebaseEventBuilder::RemoveParameter(std::string_view name) {
    parameters_.remove(name);
    return *this;
}

bool FirebaseEventBuilder::ValidateBuilder() const {
    if (!hasName()) return false;
    if (isGeneric_ && !(parameters_.has("step") && parameters_.has("key")))
        return failValidation(
            "Warning. Event is marked as generic, but does not have Step and Key specified.");
    if (parameters_.all().size() == 1) warnOfValidation(NoParameters);  // that one is its number
    if (!parameters_.has("version")) warnOfValidation("This event has no specified Version");
    return true;
}

void FirebaseEventBuilder::TriggerTrackingSDK() const {
    Telemetry::send(Vendor::Analytics, EventName(), parameters_.all());
}

FirebaseTrackingService::FirebaseTrackingService(::EventBlockers blockers)
    : TrackingEventProvider(std::move(blockers)) {
    OnAnyTrackingEventCreated +=
        [this](FirebaseEventBuilder& builder) { builder.AddParameter("event_index", nextIndex_++); };
}

FirebaseTrackingService& FirebaseTrackingService::SetFirebaseUserProperty(std::string name,
                                                                          std::string value) {
    whenUnblocked(EventBlockers,
                  [=] { Telemetry::send(Vendor::Analytics, "user_property", {{name, value}}); });
    return *this;
}

// --- attribution ---

AdjustEventBuilder& AdjustEventBuilder::AddParameter(const std::string& key, std::string value) {
    parameters_.set(key, std::move(value));
    return *this;
}

AdjustEventBuilder& AdjustEventBuilder::AddPartnerParameter(const std::string& key, std::string value) {
    partnerParameters_.set(key, std::move(value));
    return *this;
}

AdjustEventBuilder& AdjustEventBuilder::RemoveParameter(std::string_view key) {
    parameters_.remove(key);
    return *this;
}

AdjustEventBuilder& AdjustEventBuilder::RemovePartnerParameter(std::string_view key) {
    partnerParameters_.remove(key);
    return *this;
}

AdjustEventBuilder& AdjustEventBuilder::SetRevenue(double amount, std::string currency) {
    event_.revenue = amount;
    event_.currency = std::move(currency);
    return *this;
}

bool AdjustEventBuilder::ValidateBuilder() const {
    if (!hasName()) return false;
    if (parameters_.all().empty() && partnerParameters_.all().empty()) warnOfValidation(NoParameters);
    return true;
}

void AdjustEventBuilder::TriggerTrackingSDK() {
    event_.token = EventName();
    event_.parameters = parameters_.all();
    event_.partnerParameters = partnerParameters_.all();
    trackAttribution(event_);
}

std::string AdjustEventBuilder::Details() const {
    std::string text;
    if (!event_.callbackId.empty()) text += "\nCallbackId: " + event_.callbackId;
    if (!event_.transactionId.empty()) text += "\nTransactionId: " + event_.transactionId;
    if (event_.revenue) text += format("\nRevenue: {0} {1}", *event_.revenue, event_.currency);
    return text + parameters_.ToString("Parameters") + partnerParameters_.ToString("Partner Parameters");
}
