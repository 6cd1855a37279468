// What the social network learns of the player.
#pragma once

#include <optional>
#include <string>

#include "device/telemetry.h"

struct VimbelFacebookManager {
    static void ActivateFacebook();   // knows nothing of the player yet
    static void AllowDataTracking();  // after the player has agreed
    static void LogAppEvent(std::string name, std::optional<float> valueToSum = {},
                            Telemetry::Parameters parameters = {});
};
