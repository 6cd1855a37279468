/*
 * Passes events and user properties to analytics, and attribution events to their own receiver.
 * Until startTracking is called, events and properties wait in one shared Tracker; then the
 * properties go out first and the events follow in the order in which they came. Attribution
 * events don't wait: they are sent at once, started or not.
 */
#include "framework/reports/tracking.h"

#include "engine/platform/phone.h"

namespace {

struct WaitingEvent {
    std::string name;
    int version;
    Telemetry::Parameters parameters;
};

struct Tracker {
    bool hasStarted = false;
    int sent = 0;
    std::vector<WaitingEvent> events;
    // By name, so of several values set before the start only the last is sent.
    std::map<std::string, std::string> properties;
};

Tracker& tracker() {
    static Tracker& instance = *new Tracker;
    return instance;
}

}  // namespace

void track(std::string event, int version, Telemetry::Parameters parameters) {
    if (!tracker().hasStarted) {
        return void(tracker().events.push_back({std::move(event), version, std::move(parameters)}));
    }
    parameters.emplace_back("version", version);
    // Counted when sent, not when queued, so the numbers run from 0 without gaps in the order of
    // sending.
    parameters.emplace_back("event_index", tracker().sent++);
    Telemetry::send(Vendor::Analytics, std::move(event), std::move(parameters));
}

void trackGeneric(std::string event, int version, std::string key, std::string step,
                  const std::vector<std::string>& arguments) {
    Telemetry::Parameters parameters{{"key", std::move(key)}, {"step", std::move(step)}};
    // Arguments are numbered from 1: the first becomes "arg1".
    for (std::size_t i = 0; i < arguments.size(); ++i)
        parameters.emplace_back(format("arg{0}", i + 1), arguments[i]);
    track(std::move(event), version, std::move(parameters));
}

void trackUserProperty(const std::string& name, std::string value) {
    if (tracker().hasStarted)
        Telemetry::send(Vendor::Analytics, "user_property", {{name, std::move(value)}});
    else
        tracker().properties[name] = std::move(value);
}

void TrackButtonClicked(const std::string& button, const std::string& value) {
    logDebug("Tracking", "TrackButtonClicked Button: " + button + " Value: " + value);
    Telemetry::Parameters parameters{{"gui_element", button}};
    if (!value.empty()) parameters.emplace_back("value", value);
    track("gui_interaction", 1, std::move(parameters));
}

Telemetry::Parameters readParameters(const Json& list) {
    Json read;
    for (const Json& each : list.items()) {
        const std::string& name = each["ParameterName"].asText();
        // Collected in a Json object first so that a repeated name is noticed; the error carries
        // the line of the second one.
        if (read.has(name)) throw JsonError("The parameter " + name + " stands twice", each.line());
        // The type picks which of the three value fields is read; whatever isn't 1 or 2 is read as
        // a whole number.
        switch (each["ValueType"].asInteger()) {
            case 1: read.set(name, each["DoubleValue"].asNumber()); break;
            case 2: read.set(name, each["StringValue"].asText()); break;
            default: read.set(name, each["LongValue"].asInteger());
        }
    }
    return read.members();
}

void trackAttribution(const AttributionEvent& event) {
    // Without a token nothing is sent.
    if (event.token.empty()) return;
    Telemetry::Parameters all = event.parameters;
    if (!event.partnerParameters.empty()) all.emplace_back("partner", Json(event.partnerParameters));
    if (!event.callbackId.empty()) all.emplace_back("callback_id", event.callbackId);
    if (!event.transactionId.empty()) all.emplace_back("transaction_id", event.transactionId);
    // Revenue and currency go together or not at all.
    if (event.revenue) all.insert(all.end(), {{"revenue", *event.revenue}, {"currency", event.currency}});
    Telemetry::send(Vendor::Attribution, event.token, std::move(all));
}

void startTracking(bool isAnalyticsUp, bool isFirstSession) {
    // Must be set first, or the calls below would put everything back into the queues.
    tracker().hasStarted = true;
    if (isAnalyticsUp) {
        trackUserProperty("user_id", Phone::deviceId());
        trackUserProperty("device_ram", toText(Phone::memoryMegabytes()));
        trackUserProperty("is_debug", toText(Phone::isDebugBuild()));
        if (isFirstSession) trackUserProperty("custom_first_login_time", toText(Clock::unscaledTime(), "N"));
    }
    // The exchange empties the store before the loop, so nothing is sent twice and the loop owns
    // what it walks over.
    for (auto& [name, value] : std::exchange(tracker().properties, {})) trackUserProperty(name, value);
    for (auto& [name, version, parameters] : std::exchange(tracker().events, {})) {
        track(std::move(name), version, std::move(parameters));
    }
}

// Drops whatever still waits, starts the index at 0 again and makes new events wait for the next
// startTracking.
void resetTracking() { tracker() = {}; }
