// Coins for players who follow the game on a social network: once each.
//
// The server says which networks there are, where they are and what they are worth. The game hears of a
// reward when the player comes back, and credits it.
#pragma once

#include <string>
#include <vector>

#include "engine/event.h"
#include "engine/task.h"
#include "framework/singleton.h"
#include "publisher/records.h"

enum class SocialMediaType { Instagram, Facebook, TikTok, Reddit, Unknown };
const char* enumNames(SocialMediaType);

struct SocialButtonData : Record {
    std::string name, url;
    bool active = false;
    std::int32_t reward = 0;  // coins
    FIELDS(Record, name, url, active, reward)

    SocialMediaType platform() const;
};

class VimbelSocialIntegration : public Singleton<VimbelSocialIntegration> {
public:
    Task<> ShowSocialPopup();
    std::vector<SocialButtonData> GetActiveButtons() const;
    int GetReward(SocialMediaType type) const;
    void SocialButtonClick(SocialMediaType type);
    static bool HasReceivedSocialReward(SocialMediaType type);

    // Raised once for each network, only while somebody listens.
    Event<SocialMediaType> OnSocialPopupRewardGrant;

private:
    friend class Singleton<VimbelSocialIntegration>;
    VimbelSocialIntegration();
    void CheckSocialRewardOnFocus();

    std::vector<SocialButtonData> buttons_;
    SocialMediaType opened_ = SocialMediaType::Unknown;
};
