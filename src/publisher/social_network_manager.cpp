/*
 * Sends telemetry for the social vendor; the first two calls do nothing without a Facebook app id,
 * while LogAppEvent doesn't look at it.
 */
#include "publisher/social_network_manager.h"

#include "publisher/publisher_ids.h"

void VimbelFacebookManager::ActivateFacebook() {
    if (publisherIds().FacebookAppId.empty()) return;
    Telemetry::send(Vendor::Social, "activate",
                    {{"app", publisherIds().FacebookAppId}, {"tracks_players", false}});
}
void VimbelFacebookManager::AllowDataTracking() {
    if (publisherIds().FacebookAppId.empty()) return;
    Telemetry::send(Vendor::Social, "allow_tracking", {{"tracks_players", true}});
}
void VimbelFacebookManager::LogAppEvent(std::string name, std::optional<float> valueToSum,
                                        Telemetry::Parameters parameters) {
    // A given 0 is still sent; the parameter is left out just when no value was passed.
    if (valueToSum) parameters.emplace_back("valueToSum", *valueToSum);
    Telemetry::send(Vendor::Social, std::move(name), std::move(parameters));
}
