#include "monetization/tracking.h"

#include "device/debug_console.h"
#include "engine/phone.h"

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
    parameters.emplace_back("event_index", tracker().sent++);
    Telemetry::send(Vendor::Analytics, std::move(event), std::move(parameters));
}

void trackUserProperty(const std::string& name, std::string value) {
    if (tracker().hasStarted)
        Telemetry::send(Vendor::Analytics, "user_property", {{name, std::move(value)}});
    else
        tracker().properties[name] = std::move(value);
}

void TrackButtonClicked(const std::string& button, const std::string& value) {
    Telemetry::Parameters parameters{{"gui_element", button}};
    if (!value.empty()) parameters.emplace_back("value", value);
    track("gui_interaction", 1, std::move(parameters));
}

void trackAttribution(const std::string& token, Telemetry::Parameters parameters) {
    if (!token.empty()) Telemetry::send(Vendor::Attribution, token, std::move(parameters));
}

void startTracking(bool isAnalyticsUp, bool isFirstSession) {
    tracker().hasStarted = true;
    if (isAnalyticsUp) {
        trackUserProperty("user_id", Phone::deviceId());
        trackUserProperty("device_ram", toText(Phone::memoryMegabytes()));
        trackUserProperty("is_debug", Phone::isDebugBuild() ? "True" : "False");
        if (isFirstSession) trackUserProperty("custom_first_login_time", toText(Clock::unscaledTime(), "N"));
    }
    DebugConsole::option({"Analytics", "Test a crash report",
                          [] { throw std::runtime_error("Test exception - please ignore"); }});
    for (auto& [name, value] : std::exchange(tracker().properties, {})) trackUserProperty(name, value);
    for (auto& [name, version, parameters] : std::exchange(tracker().events, {})) {
        track(std::move(name), version, std::move(parameters));
    }
}

void resetTracking() { tracker() = {}; }
