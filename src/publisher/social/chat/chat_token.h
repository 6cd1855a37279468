// The bearer token that admits a player to the chat. The client makes it itself, signed with the game's
// secret.
#pragma once

#include <string>
#include <string_view>

namespace VimbelSocial {

// A JSON Web Token, HS256, good for 360 days from now.
std::string GenerateJwtToken(std::string_view vimbelId, std::string_view gameId, std::string_view gameSecret);

// For the log: a text without the "token" parameter of any address in it.
std::string withoutToken(std::string text);

}  // namespace VimbelSocial
