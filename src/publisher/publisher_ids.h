// Who this build is to the publisher, and where he is reached.
//
// Without a host nothing is asked and nothing reported: the game starts at once and plays offline.
#pragma once

#include <string>
#include <string_view>

#include "framework/config_catalog.h"

struct VimbelThirdPartyIds : Config {
    std::string GameId, GameSecret;  // the secret signs every request and is never logged
    // "https://api.example.com"
    std::string ProductionHost, LiveOpsHost, NotificationHost, CheckoutHost;
    std::string FacebookAppId, FacebookClientToken, AdjustAppKey;
    std::string HelpShiftDomainAndroid, HelpShiftAppIdAndroid;
    std::string SupportAddress;  // of mail
    std::string StorePage;       // where no store program answers; the package is added
    FIELDS(Config, GameId, GameSecret, ProductionHost, LiveOpsHost, NotificationHost, CheckoutHost,
           FacebookAppId, FacebookClientToken, AdjustAppKey, HelpShiftDomainAndroid, HelpShiftAppIdAndroid,
           SupportAddress, StorePage)
};

inline VimbelThirdPartyIds& publisherIds() { return ConfigCatalog::Get<VimbelThirdPartyIds>(); }

// The whole address of a path such as "/v3/open"; empty without a host.
inline std::string publisherUrl(std::string_view path) {
    const std::string& host = publisherIds().ProductionHost;
    return host.empty() ? host : host + std::string(path);
}
