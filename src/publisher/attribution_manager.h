// Attribution: by which advertisement players came, and what they are worth.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct VimbelAdjustManager {
    using Pairs = std::vector<std::pair<std::string, std::string>>;

    static constexpr std::string_view IronSourceAdRevenueSource = "ironsource_sdk",
                                      AppLovinMAXRevenueSource = "applovin_max_sdk";

    // Nothing without a key. Scripts: "attribution.network": "network;campaign;group;creative;cost".
    // "attribution.link": the address that the player followed to the store.
    static void InitAdjust();
    static void TrackAdjustEvent(const std::string& token);  // an empty one is no event
    static void TrackPurchaseRevenue(const std::string& token, double revenue, std::string_view currency);
    static void TrackAdRevenue(std::string_view source, double revenue, std::string_view currency,
                               std::string_view network, std::string_view unit, std::string_view placement,
                               std::string_view format, std::string_view adUnitId, const Pairs& extra = {});
    // What partners may know of a European player, and whether they may know of anyone at all.
    static void SetTrackThirdPartySharing(bool isEea, bool adPersonalization = true, bool adUserData = true);
    static void SetTrackThirdPartySharingForCcpa(bool enabled);
    static void GetAdid(std::function<void(const std::string& id)> hear);
    static void AddSessionCallbackParameter(const std::string& key, std::string_view value);
};
