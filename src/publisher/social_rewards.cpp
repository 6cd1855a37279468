#include "publisher/social_rewards.h"

#include "engine/phone.h"
#include "engine/preferences.h"
#include "publisher/remote_config.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_popup.h"

const char* enumNames(SocialMediaType) { return "Instagram, Facebook, TikTok, Reddit, Unknown"; }

static std::string nameOf(SocialMediaType type) { return std::string(enumName(enumNames(type), int(type))); }
static std::string rewardKey(SocialMediaType type) { return "social_reward_" + nameOf(type); }

struct SocialButtonList : Record {
    std::vector<SocialButtonData> buttons;
    FIELDS(Record, buttons)
};

SocialMediaType SocialButtonData::platform() const {
    for (const SocialMediaType type : {SocialMediaType::Instagram, SocialMediaType::Facebook,
                                       SocialMediaType::TikTok, SocialMediaType::Reddit}) {
        const std::string known = nameOf(type);
        const auto isSame = [](char a, char b) { return std::tolower(a) == std::tolower(b); };
        if (std::equal(name.begin(), name.end(), known.begin(), known.end(), isSame)) return type;
    }
    return SocialMediaType::Unknown;
}

VimbelSocialIntegration::VimbelSocialIntegration() {
    const std::string remote = RemoteConfig::GetInstance().Get("dravin_social_popup_config", "");
    guarded("VimbelSocialIntegration", [&] {
        SocialButtonList list;
        if (!remote.empty()) read(list, Json::parse(remote));
        buttons_ = std::move(list.buttons);
    });
    if (VimbelCore* core = VimbelCore::Instance())
        core->OnApplicationFocusTrue += {this, &VimbelSocialIntegration::CheckSocialRewardOnFocus};
}

std::vector<SocialButtonData> VimbelSocialIntegration::GetActiveButtons() const {
    std::vector<SocialButtonData> active = buttons_;
    std::erase_if(active, [](const SocialButtonData& each) {
        return !each.active || each.url.empty() || each.platform() == SocialMediaType::Unknown;
    });
    return active;
}

int VimbelSocialIntegration::GetReward(SocialMediaType type) const {
    for (const SocialButtonData& each : GetActiveButtons()) {
        if (each.platform() == type) return std::max(0, each.reward);
    }
    return 0;
}

bool VimbelSocialIntegration::HasReceivedSocialReward(SocialMediaType type) {
    return Preferences::getInt(rewardKey(type)) == 1;
}

static std::string invitation(const std::vector<SocialButtonData>& buttons) {
    int most = 0;
    bool areSame = true;
    for (const SocialButtonData& each : buttons) {
        most = std::max(most, each.reward);
        areSame = areSame && std::max(0, each.reward) == std::max(0, buttons[0].reward);
    }
    if (most == 0) return "Follow us for updates and giveaways.";
    return format("Follow us for updates, giveaways, and {0}{1} coins just for hopping on board.",
                  areSame ? "" : "up to ", most);
}

Task<> VimbelSocialIntegration::ShowSocialPopup() {
    const std::vector<SocialButtonData> active = GetActiveButtons();
    PopupContent content{.text = invitation(active), .strongButton = int(active.size())};
    std::string names;
    for (const SocialButtonData& each : active) {
        const bool pays = each.reward > 0 && !HasReceivedSocialReward(each.platform());
        content.buttons.push_back(nameOf(each.platform()) +
                                  (pays ? "  +" + std::to_string(each.reward) : ""));
        names += (names.empty() ? "" : ",") + each.name;
    }
    content.buttons.push_back("Close");
    Vimbel::Event("dravin_socials_show_popup", -1, Params::New().Set("socialButtons", names));
    const std::size_t chosen = std::size_t(co_await VimbelPopup::ask(std::move(content)));
    if (chosen < active.size()) SocialButtonClick(active[chosen].platform());
}

void VimbelSocialIntegration::SocialButtonClick(SocialMediaType type) {
    for (const SocialButtonData& each : GetActiveButtons()) {
        if (each.platform() != type) continue;
        opened_ = type;
        Vimbel::Event("dravin_socials_button_click", -1, Params::New().Set("socialApp", nameOf(type)));
        Phone::open(each.url);
        return;
    }
}

// A reward that nobody would credit stays for another time.
void VimbelSocialIntegration::CheckSocialRewardOnFocus() {
    const SocialMediaType type = std::exchange(opened_, SocialMediaType::Unknown);
    if (type == SocialMediaType::Unknown || HasReceivedSocialReward(type) || OnSocialPopupRewardGrant.empty())
        return;
    Preferences::setInt(rewardKey(type), 1);
    Preferences::saveNow();
    OnSocialPopupRewardGrant(type);
    Vimbel::Event("dravin_socials_reward_grant", -1,
                  Params::New().Set("platform", nameOf(type)).Set("reward", GetReward(type)));
}
