// What the game tells analytics and attribution.
//
//     track("coins_received", 1, {{"amount", coins}, {"source", "level"}});
//
// The parameters go out in the order given, followed by the event's own version and its number in this run.
// What comes before analytics is up waits for it, in order, so features may report from their first line on.
#pragma once

#include "device/telemetry.h"

void track(std::string event, int version, Telemetry::Parameters parameters = {});
// Something that holds for the player from now on; the last value of a name counts.
void trackUserProperty(const std::string& name, std::string value);
// The player pressed a button or changed a switch.
void TrackButtonClicked(const std::string& button, const std::string& value = {});

// To the attribution service, which gave the event its token; without one there is nothing to tell it.
void trackAttribution(const std::string& token, Telemetry::Parameters parameters = {});

// The start of the game calls this once; what waited goes out, properties first. Where the service didn't
// come up, nothing is told about the device.
void startTracking(bool isAnalyticsUp, bool isFirstSession);
void resetTracking();  // as before the start
