#include "publisher/social/core/endpoints.h"

#include "publisher/social/core/social.h"

namespace VimbelSocial {

static bool IsProductionEnvironment() {
    return Social::Instance().config().vimbelEnvironment == VimbelEnvironment::Production;
}

std::string HealthCheckEp() {
    return IsProductionEnvironment() ? publisherIds().SocialHost : publisherIds().DevelopmentSocialHost;
}

std::string ChatEp() {
    const VimbelThirdPartyIds& ids = publisherIds();
    return urlAt(IsProductionEnvironment() ? ids.ChatHost : ids.DevelopmentChatHost, "/chat_server/api/v1");
}

std::string Endpoint::url(std::string_view argument) const {
    std::string path(suffix);
    if (const std::size_t open = path.find('{'); open != path.npos)
        path.replace(open, path.find('}') - open + 1, escapedForUrl(argument));
    return urlAt(parent ? parent->url() : HealthCheckEp(), path);
}

std::string escapedForUrl(std::string_view text) {
    constexpr std::string_view Breaking = "\"#%&+/<>?[\\]^`{|}";
    const bool climbs = text == "." || text == "..";
    std::string escaped;
    for (const char letter : text) {
        const int code = static_cast<unsigned char>(letter);
        if (climbs || code <= ' ' || code >= 127 || Breaking.find(letter) != Breaking.npos)
            escaped += format("%{0:X2}", code);
        else
            escaped += letter;
    }
    return escaped;
}

}  // namespace VimbelSocial
