// What the game tells analytics.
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

// Analytics is up; what waited goes out, properties first. Called once, by the start.
void startTracking();
