/*
 * Makes the signed token that names a player and a game, and cuts tokens out of texts meant for
 * the log.
 */
#include "publisher/social/chat/chat_token.h"

#include "engine/base/codec.h"
#include "publisher/social/core/request.h"

namespace VimbelSocial {

std::string GenerateJwtToken(std::string_view vimbelId, std::string_view gameId,
                             std::string_view gameSecret) {
    // 360 days, or 31,104,000 seconds.
    constexpr std::int64_t LifeSeconds = 360 * 24 * 3600;
    const std::int64_t now = unixSecondsNow();
    const Json header = Json::object({{"alg", "HS256"}, {"typ", "JWT"}});
    const Json claims =
        Json::object({{"sub", vimbelId}, {"iss", gameId}, {"iat", now}, {"exp", now + LifeSeconds}});
    // The signature covers the encoded parts with their dot, so exactly this string must go into
    // the token.
    const std::string signedPart = toBase64Url(header.text()) + "." + toBase64Url(claims.text());
    return signedPart + "." + toBase64Url(hmacSha256(gameSecret, signedPart));
}

std::string withoutToken(std::string text) {
    for (const std::string_view parameter : {"&token=", "?token="}) {
        // Cuts up to the next separator or the end: /ws?token=abc&v=1 becomes /ws&v=1. The search
        // starts after the parameter's own first character.
        for (std::size_t at = text.find(parameter); at != text.npos; at = text.find(parameter, at))
            text.erase(at, text.find_first_of("& \"", at + 1) - at);
    }
    return text;
}

}  // namespace VimbelSocial
