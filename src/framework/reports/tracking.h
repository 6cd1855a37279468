// What the game tells analytics and attribution.
//
//     track("coins_received", 1, {{"amount", coins}, {"source", "level"}});
//
// The parameters go out in the order given, followed by the event's own version and its number in this run.
// What comes before analytics is up waits for it, in order, so features may report from their first line on.
#pragma once

#include <optional>

#include "device/telemetry.h"

void track(std::string event, int version, Telemetry::Parameters parameters = {});
// An event that has a key, a step and any number of texts: "arg1", "arg2".
void trackGeneric(std::string event, int version, std::string key, std::string step,
                  const std::vector<std::string>& arguments = {});
// Something that holds for the player from now on; the last value of a name counts.
void trackUserProperty(const std::string& name, std::string value);
// The player pressed a button or changed a switch.
void TrackButtonClicked(const std::string& button, const std::string& value = {});

// Parameters as a server writes them: [{"ParameterName": "amount", "ValueType": 0, "LongValue": 5}]. Anything
// but a list is none; a name that stands twice throws.
Telemetry::Parameters readParameters(const Json& list);

// The attribution service gave the event its token; without one there is nothing to tell it.
struct AttributionEvent {
    std::string token;
    Telemetry::Parameters parameters, partnerParameters;
    std::string callbackId, transactionId;
    std::optional<double> revenue;
    std::string currency;
};
void trackAttribution(const AttributionEvent& event);

// The start of the game calls this once; what waited goes out, properties first. Where the service didn't
// come up, nothing is told about the device.
void startTracking(bool isAnalyticsUp, bool isFirstSession);
void resetTracking();  // as before the start
