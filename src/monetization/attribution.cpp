#include "monetization/attribution.h"

#include "device/device.h"
#include "framework/player_prefs.h"
#include "monetization/tracking.h"

static constexpr const char* CampaignTypeKey = "Oskeln.Campaign.Type";

CampaignType campaignTypeOf(std::string_view campaign) {
    std::string name(campaign);
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    const auto has = [&](std::string_view part) { return name.find(part) != std::string::npos; };
    if (has("-cpe") || has("_top")) return CampaignType::Cpe;
    return has("roas") ? CampaignType::Roas : CampaignType::Other;
}

static void tellCampaignType(CampaignType type) {
    trackUserProperty("campaign_type", type == CampaignType::Cpe ? "cpe" : "other");
}

void learnCampaignType() {
    if (PlayerPrefs::HasKey(CampaignTypeKey))
        return tellCampaignType(CampaignType(PlayerPrefs::GetInt(CampaignTypeKey)));
    Device::ask("attribution.campaign", "", [](const std::string& campaign) {
        if (campaign.empty()) return;  // he found the game by himself, or nobody knows yet
        track("campaign_details", 1, {{"campaign", campaign}});
        PlayerPrefs::SetInt(CampaignTypeKey, std::int32_t(campaignTypeOf(campaign)));
        tellCampaignType(campaignTypeOf(campaign));
    });
}
