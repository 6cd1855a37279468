#include "publisher/social/core/social.h"

#include "framework/config/remote_config.h"
#include "publisher/social/chat/team_chat_manager.h"
#include "publisher/social/core/request.h"
#include "publisher/social/core/stored.h"

namespace VimbelSocial {

static constexpr std::string_view Filter = "Social", PlayerKey = "SocialDataStorePlayerDataStoreKey";
static const std::string NoPlayer = "The answer holds no player";

static bool namesPlayer(const Reply<Player>& reply) { return reply.data && !reply.data->socialId.empty(); }

void Social::Init(SocialConfig socialConfig) {
    config_ = socialConfig;
    if (isInitialized_) {
        const std::string refusal = "Multiple init requested";
        tell(OnInitializeFailedCallback, refusal);
        return VimbelLog::LogError(Filter, refusal);
    }
    post<Player>({PlayerEp, remoteTimeout("social_player_timeout", 5)}, [this](const Reply<Player>& reply) {
        if (!namesPlayer(reply)) return fallBack(reply.kind == Transfer::Answered ? NoPlayer : reply.error);
        remember(*reply.data);
        announceSuccess();
        isInitialized_ = true;
    });
}

void Social::fallBack(const std::string& error) {
    VimbelLog::LogError(Filter, error);
    isInitialized_ = false;
    if (!GetPlayer().socialId.empty()) return announceSuccess();
    tell(OnInitializeFailedCallback, error);
    VimbelLog::LogError(Filter, error);
}

void Social::announceSuccess() {
    if (RemoteConfig::GetInstance().GetBool("vimbel_chat_enabled", false))
        TeamChatManager::GetCurrentTeamChatAsync();
    tell(OnInitializeCallback);
}

void Social::remember(const Player& player) {
    player_ = player;
    store(PlayerKey, player);
}

Player Social::GetPlayer() {
    if (!player_) player_ = stored<Player>(PlayerKey).value_or(Player());
    return *player_;
}

void Social::GetPlayer(const std::string& socialId, Callback<const Player&> response, ErrorCallback onFailed,
                       ErrorCallback onError) {
    if (const auto known = others_.find(socialId); known != others_.end())
        return tell(response, known->second);
    post<Player>({GetPlayerWithSocialIDEp, Unhurried, {}, socialId}, [=, this](const Reply<Player>& reply) {
        if (namesPlayer(reply)) return tell(response, others_[socialId] = *reply.data);
        if (reply.kind == Transfer::Refused) return tell(onFailed, reply.refusal.Message);
        const std::string& error = reply.kind == Transfer::Failed ? reply.error : NoPlayer;
        VimbelLog::LogError(Filter, error);
        tell(onError, error);
    });
}

void Social::UpdatePlayer(const Player& newPlayer, Callback<> onSuccess, ErrorCallback onFailed,
                          ErrorCallback onError) {
    const Json::Members editable = {{"player_name", newPlayer.playerName},
                                    {"profile_picture", newPlayer.profilePicture},
                                    {"content", newPlayer.content},
                                    {"status", newPlayer.status},
                                    {"badge", newPlayer.badge}};
    post<Player>({PlayerUp, Unhurried, editable}, [=, this](const Reply<Player>& reply) {
        if (reply.tellFailure(onFailed, onError)) return;
        if (reply.status == 200 && namesPlayer(reply)) remember(*reply.data);
        tell(onSuccess);
    });
}

}  // namespace VimbelSocial
