/*
 * Offers buttons that lead to social pages and grants a reward once per platform. The constructor
 * reads the buttons from the remote config and subscribes to the app's regaining focus. A click
 * notes the platform in opened_ and opens its page; the next focus takes that note, marks the
 * platform in the preferences and raises the grant event, whose listeners have to credit the
 * coins. The popup at the end draws its buttons from the same filtered list.
 */
#include "publisher/social_rewards.h"

#include "engine/base/preferences.h"
#include "engine/core/asset_library.h"
#include "framework/config/remote_config.h"
#include "framework/helpers/text_list.h"
#include "framework/text/text_table.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

static constexpr std::string_view Tag = "VimbelSocialIntegration";

// The names are picked by the enum's number, so they must keep its order. They also go into the
// preference keys: renaming one would forget who has had that reward.
const char* enumNames(SocialMediaType) { return "Instagram, Facebook, TikTok, Reddit, Unknown"; }

static std::string nameOf(SocialMediaType type) { return std::string(enumName(enumNames(type), int(type))); }
// Instagram gives "social_reward_Instagram", which holds 1 once the reward has been granted.
static std::string rewardKey(SocialMediaType type) { return "social_reward_" + nameOf(type); }

// Gives the config its outer shape, an object with the list in "buttons".
struct SocialButtonList : Record {
    std::vector<SocialButtonData> buttons;
    FIELDS(Record, buttons)
};

// Case doesn't matter, so "tiktok" and "TikTok" are the same platform. A name that matches none of
// the four becomes Unknown, and GetActiveButtons then drops the button.
SocialMediaType SocialButtonData::platform() const {
    for (const SocialMediaType type : {SocialMediaType::Instagram, SocialMediaType::Facebook,
                                       SocialMediaType::TikTok, SocialMediaType::Reddit}) {
        if (lowerCase(name) == lowerCase(nameOf(type))) return type;
    }
    return SocialMediaType::Unknown;
}

VimbelSocialIntegration::VimbelSocialIntegration() {
    const std::string remote = RemoteConfig::GetInstance().Get("dravin_social_popup_config", "");
    // An unreadable config leaves the list empty, so no buttons are offered. An empty one does the
    // same without an error in the log.
    if (SocialButtonList list; readLeniently(parseLeniently(remote), list))
        buttons_ = std::move(list.buttons);
    else if (!remote.empty())
        VimbelLog::LogError(Tag, "Error parsing social media config: " + remote);
    // The core has to exist by now, as the reward check hangs on this subscription.
    if (VimbelCore* core = VimbelCore::Instance())
        core->OnApplicationFocusTrue += {this, &VimbelSocialIntegration::CheckSocialRewardOnFocus};
}

// Filters a copy, so buttons_ keeps what the config said. The order is kept too, and it decides
// which buttons land in the popup's top row.
std::vector<SocialButtonData> VimbelSocialIntegration::GetActiveButtons() const {
    std::vector<SocialButtonData> active = buttons_;
    std::erase_if(active, [](const SocialButtonData& each) {
        return !each.active || each.url.empty() || each.platform() == SocialMediaType::Unknown;
    });
    return active;
}

// If a platform is listed twice, the first active entry holds. With none, the result is a default
// SocialButtonData.
SocialButtonData VimbelSocialIntegration::buttonOf(SocialMediaType type) const {
    for (const SocialButtonData& each : GetActiveButtons()) {
        if (each.platform() == type) return each;
    }
    return {};
}

std::string VimbelSocialIntegration::GetUrl(SocialMediaType type) const { return buttonOf(type).url; }
int VimbelSocialIntegration::GetReward(SocialMediaType type) const {
    // A negative reward from the config reads as 0.
    return std::max(0, buttonOf(type).reward);
}

bool VimbelSocialIntegration::HasReceivedSocialReward(SocialMediaType type) {
    return Preferences::getInt(rewardKey(type)) == 1;
}

static std::string invitation(const std::vector<SocialButtonData>& buttons) {
    // Starting from 0 makes negative rewards count as none. Rewards 50 and 50 give
    // "FollowForCoins" with 50; 50 and 100 give "FollowForUpToCoins" with 100; 0 and 0, or no
    // buttons, give "Follow".
    int most = 0;
    bool areSame = true;
    for (const SocialButtonData& each : buttons) {
        most = std::max(most, each.reward);
        // Both sides are clamped, so -5 and 0 count as the same reward, but 50 and 0 don't.
        areSame = areSame && std::max(0, each.reward) == std::max(0, buttons[0].reward);
    }
    std::string text = publisherText(most == 0 ? "Follow"
                                     : areSame ? "FollowForCoins"
                                               : "FollowForUpToCoins");
    fillPlaceholder(text, "coins", std::to_string(most));
    return text;
}

Task<> VimbelSocialIntegration::ShowSocialPopup() {
    const std::vector<SocialButtonData> active = GetActiveButtons();
    std::vector<std::string> names;
    for (const SocialButtonData& each : active) names.push_back(each.name);
    // Without buttons no event is sent, though the popup is still asked for. The event carries the
    // names as configured, not those of nameOf.
    if (!names.empty())
        Vimbel::Event("dravin_socials_show_popup", -1,
                      Params::New().Set("socialButtons", joined(names, ",")));
    return VimbelPopup::ask(PopupType::Social, {.text = invitation(active), .canBeDismissed = true});
}

void VimbelSocialIntegration::SocialButtonClick(SocialMediaType type) {
    if (!IsSocialEnabled(type)) return;
    // Noted before the page opens, since the focus event on the player's return reads it. There is
    // one slot, so a second click before that replaces the first.
    opened_ = type;
    Vimbel::Event("dravin_socials_button_click", -1, Params::New().Set("socialApp", nameOf(type)));
    HyperlinkUtils::OpenURL(GetUrl(type));
}

// A reward that nobody would credit stays for another time.
void VimbelSocialIntegration::CheckSocialRewardOnFocus() {
    // Taking the note also clears it, so one click is good for one check and later focus events
    // find Unknown. It is cleared without listeners too; the reward then needs a new click.
    const SocialMediaType type = std::exchange(opened_, SocialMediaType::Unknown);
    if (type == SocialMediaType::Unknown || OnSocialPopupRewardGrant.empty()) return;
    if (HasReceivedSocialReward(type))
        return VimbelLog::Log(Tag, "Reward already received for " + nameOf(type));
    // Marked before the event, so a listener that asks HasReceivedSocialReward already gets true.
    Preferences::setInt(rewardKey(type), 1);
    OnSocialPopupRewardGrant(type);
    Preferences::saveNow();  // the mark together with the coins
    VimbelLog::Log(Tag, format("Reward granted for {0}: {1} coins", nameOf(type), GetReward(type)));
    Vimbel::Event("dravin_socials_reward_grant", -1,
                  Params::New().Set("platform", nameOf(type)).Set("reward", GetReward(type)));
}

// --- the popup ---

void SocialButtonItem::Initialize(const SocialButtonData& data) {
    const SocialMediaType platform = data.platform();
    Logo->sprite(AssetLibrary::load<Sprite>("social_" + nameOf(platform)));
    // Shows the platform's own spelling, so a button configured as "tiktok" reads "TikTok". The
    // sprite's name, "social_TikTok", follows the same spelling.
    Name->text(nameOf(platform));
    CoinText->text(data.reward > 0 ? format("+{0}", data.reward) : "");
    CoinIcon->object().active(data.reward > 0 && !VimbelSocialIntegration::HasReceivedSocialReward(platform));
    // The platform is captured by value because `data` belongs to a list local to whenCreated,
    // which is gone by the time of a click.
    get<PressButton>()->clicked += [this, platform](PressButton&) {
        VimbelSocialIntegration::Instance().SocialButtonClick(platform);
        CoinIcon->object().active(false);
    };
}

void SocialPopup::whenCreated() {
    const std::vector<SocialButtonData> active = VimbelSocialIntegration::Instance().GetActiveButtons();
    TopRow->active(!active.empty());
    // The top row takes the first two buttons and the bottom row the rest: five buttons split into
    // two and three. A row that would stay empty is switched off.
    BottomRow->active(active.size() > 2);
    for (std::size_t i = 0; i < active.size(); ++i)
        ButtonTemplate.instantiate(i < 2 ? TopRow.get() : BottomRow.get()).Initialize(active[i]);
}
