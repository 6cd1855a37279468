// Coins for players who follow the game on a social network: once each.
//
// The server says which networks there are, where they are and what they are worth. The game hears of a
// reward when the player comes back, and credits it.
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/controls.h"
#include "engine/canvas/text_box.h"
#include "engine/core/task.h"
#include "engine/scene/template.h"
#include "framework/helpers/singleton.h"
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
    bool IsSocialEnabled(SocialMediaType type) const { return !GetUrl(type).empty(); }
    std::string GetUrl(SocialMediaType type) const;
    int GetReward(SocialMediaType type) const;
    void SocialButtonClick(SocialMediaType type);
    static bool HasReceivedSocialReward(SocialMediaType type);

    // Raised once for each network, only while somebody listens.
    Event<SocialMediaType> OnSocialPopupRewardGrant;

private:
    friend class Singleton<VimbelSocialIntegration>;
    VimbelSocialIntegration();
    SocialButtonData buttonOf(SocialMediaType type) const;  // an empty one when there is none
    void CheckSocialRewardOnFocus();

    std::vector<SocialButtonData> buttons_;
    SocialMediaType opened_ = SocialMediaType::Unknown;
};

class SocialButtonItem final : public Behaviour {
public:
    void Initialize(const SocialButtonData& data);

    Ref<Picture> Logo, CoinIcon;
    Ref<TextBox> Name, CoinText;
    FIELDS(Behaviour, Logo, CoinIcon, Name, CoinText)
};

// The networks' buttons in the popup: two in the upper row, the others below.
class SocialPopup final : public Behaviour {
public:
    TemplateOf<SocialButtonItem> ButtonTemplate;
    Ref<SceneObject> TopRow, BottomRow;
    FIELDS(Behaviour, ButtonTemplate, TopRow, BottomRow)

protected:
    void whenCreated() override;
};
