// Who this build is to the publisher, and where the publisher is reached.
//
// Without a host nothing is asked and nothing reported: the game starts at once and plays offline.
#pragma once

#include <string>
#include <string_view>

#include "framework/config/config_catalog.h"

enum class VimbelEnvironment { Development, Production };

struct VimbelThirdPartyIds : Config {
    std::string GameId, GameSecret;  // the secret signs every request and is never logged
    // "https://api.example.com"
    std::string ProductionHost, LiveOpsHost, NotificationHost, CheckoutHost;
    std::string DevelopmentHost, DevelopmentCheckoutHost;  // where the web shop is tried out
    std::string SocialHost, DevelopmentSocialHost;
    std::string ChatHost, DevelopmentChatHost;  // "wss://chat.example.com"
    std::string FacebookAppId, FacebookClientToken, AdjustAppKey;
    std::string HelpShiftDomainAndroid, HelpShiftAppIdAndroid;
    std::string SupportAddress;  // of mail
    std::string StorePage;       // where no store program answers; the package is added
    FIELDS(Config, GameId, GameSecret, ProductionHost, LiveOpsHost, NotificationHost, CheckoutHost,
           DevelopmentHost, DevelopmentCheckoutHost, SocialHost, DevelopmentSocialHost, ChatHost,
           DevelopmentChatHost, FacebookAppId, FacebookClientToken, AdjustAppKey, HelpShiftDomainAndroid,
           HelpShiftAppIdAndroid, SupportAddress, StorePage)
};

inline VimbelThirdPartyIds& publisherIds() { return ConfigCatalog::Get<VimbelThirdPartyIds>(); }

std::string identityAt(const std::string& service);  // by which that service knows this phone; it stays

// The whole address of a path such as "/v3/open"; empty without a host.
inline std::string urlAt(const std::string& host, std::string_view path) {
    return host.empty() ? host : host + std::string(path);
}
inline std::string publisherUrl(std::string_view path,
                                VimbelEnvironment environment = VimbelEnvironment::Production) {
    const VimbelThirdPartyIds& ids = publisherIds();
    return urlAt(environment == VimbelEnvironment::Production ? ids.ProductionHost : ids.DevelopmentHost,
                 path);
}
inline std::string liveOpsUrl(std::string_view path) { return urlAt(publisherIds().LiveOpsHost, path); }
