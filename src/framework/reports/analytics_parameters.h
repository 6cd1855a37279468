// Parameters of a report whose receiver takes every value as a text.
#pragma once

#include "device/telemetry.h"

inline Telemetry::Parameters asTextParameters(Telemetry::Parameters parameters) {
    for (auto& [name, value] : parameters) {
        if (!value.isText()) value = value.text();
    }
    return parameters;
}

// For the log: "details: main, level: 3".
inline std::string ToJoinString(const Telemetry::Parameters& parameters) {
    std::string line;
    for (const auto& [name, value] : asTextParameters(parameters))
        line += (line.empty() ? "" : ", ") + name + ": " + value.asText();
    return line;
}
