// The social client's door: the publisher's social services, and the player who goes through it.
//
// The client is built for callers to come. Players reach it nowhere in the game yet; its only host is the
// debug console. Nothing is asked of a server until a host calls Init.
#pragma once

#include <map>
#include <optional>

#include "framework/helpers/singleton.h"
#include "publisher/publisher_ids.h"
#include "publisher/social/core/errors.h"
#include "publisher/social/core/player.h"

namespace VimbelSocial {

struct SocialConfig {
    VimbelEnvironment vimbelEnvironment = VimbelEnvironment::Production;
};

class Social : public Singleton<Social> {
public:
    Callback<> OnInitializeCallback;
    ErrorCallback OnInitializeFailedCallback;

    // Fetches the player. Without an answer the one of an earlier run will do, and Init may be called again.
    void Init(SocialConfig socialConfig);
    const SocialConfig& config() const { return config_; }

    Player GetPlayer();  // an empty one until the server has named one
    // `onFailed` hears the server's refusal, `onError` every other failure.
    void GetPlayer(const std::string& socialId, Callback<const Player&> response, ErrorCallback onFailed,
                   ErrorCallback onError);
    void UpdatePlayer(const Player& newPlayer, Callback<> onSuccess, ErrorCallback onFailed,
                      ErrorCallback onError);

private:
    void remember(const Player& player);
    void announceSuccess();
    void fallBack(const std::string& error);

    SocialConfig config_;
    std::optional<Player> player_;  // none until it is first needed
    std::map<std::string, Player> others_;
    bool isInitialized_ = false;
};

}  // namespace VimbelSocial
