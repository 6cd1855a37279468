#include "monetization/tracking.h"

namespace {

struct WaitingEvent {
    std::string name;
    int version;
    Telemetry::Parameters parameters;
};

struct Tracker {
    bool isUp = false;
    int sent = 0;
    std::vector<WaitingEvent> events;
    std::map<std::string, std::string> properties;
};

Tracker& tracker() {
    static Tracker& instance = *new Tracker;
    return instance;
}

}  // namespace

void track(std::string event, int version, Telemetry::Parameters parameters) {
    if (!tracker().isUp) {
        return void(tracker().events.push_back({std::move(event), version, std::move(parameters)}));
    }
    parameters.emplace_back("version", version);
    parameters.emplace_back("event_index", tracker().sent++);
    Telemetry::send(Vendor::Analytics, std::move(event), std::move(parameters));
}

void trackUserProperty(const std::string& name, std::string value) {
    if (tracker().isUp)
        Telemetry::send(Vendor::Analytics, "user_property", {{name, std::move(value)}});
    else
        tracker().properties[name] = std::move(value);
}

void startTracking() {
    tracker().isUp = true;
    for (auto& [name, value] : std::exchange(tracker().properties, {})) trackUserProperty(name, value);
    for (auto& [name, version, parameters] : std::exchange(tracker().events, {})) {
        track(std::move(name), version, std::move(parameters));
    }
}
