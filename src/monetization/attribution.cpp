/*
 * Derives the campaign type from the campaign's name and keeps the first result in PlayerPrefs.
 * Init() restores a stored type or else asks the device, whose answer goes through
 * UpdateAttribution().
 */
#include "monetization/attribution.h"

#include "device/device.h"
#include "framework/helpers/text_helpers.h"
#include "framework/helpers/text_list.h"
#include "framework/reports/tracking.h"
#include "framework/saving/player_prefs.h"

static constexpr const char* CampaignTypeKey = "Oskeln.Campaign.Type";

CampaignType campaignTypeOf(std::string_view campaign) {
    const std::string name = lowerCase(std::string(campaign));
    const auto has = [&](std::string_view part) { return name.find(part) != std::string::npos; };
    // These marks win over "roas": "Spring_TOP_roas" is Cpe.
    if (has("-cpe") || has("_top")) return CampaignType::Cpe;
    return has("roas") ? CampaignType::Roas : CampaignType::Other;
}

void AttributionService::type(CampaignType type) {
    type_ = type;
    // Roas is reported as "other", too.
    trackUserProperty("campaign_type", IsCpeCampaign() ? "cpe" : "other");
}

// The service says "campaign|group|network", and nothing of a player whom no advertisement brought.
void AttributionService::Init() {
    if (PlayerPrefs::HasKey(CampaignTypeKey)) return type(CampaignType(PlayerPrefs::GetInt(CampaignTypeKey)));
    Device::ask("attribution.campaign", "", [this](const std::string& answer) {
        if (answer.empty()) return;
        std::vector<std::string> words = splitAt('|', answer);
        // Makes three words of any answer: "spring" is followed by two empty ones, and a fourth
        // would be dropped.
        words.resize(3);
        UpdateAttribution(words[0], words[1], words[2]);
    });
}

void AttributionService::UpdateAttribution(const std::string& campaign, const std::string& adGroup,
                                           const std::string& network) {
    track("campaign_details", 1, {{"campaign", campaign}, {"medium", adGroup}, {"source", network}});
    // The details are tracked at each call, but a type once stored is never replaced here.
    if (PlayerPrefs::HasKey(CampaignTypeKey)) return;
    type(campaignTypeOf(campaign));
    PlayerPrefs::SetInt(CampaignTypeKey, std::int32_t(type_));
}
