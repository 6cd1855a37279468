// Which kind of campaign brought the player. It is decided once for each installation, as soon as the
// attribution service knows, and analytics hears of it at every start.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/helpers/singleton.h"

// Paid for engagement, or for what players spend.
enum class CampaignType : std::int32_t { Other, Cpe, Roas };

CampaignType campaignTypeOf(std::string_view campaign);

class AttributionService : public Singleton<AttributionService> {
public:
    void Init();
    void UpdateAttribution(const std::string& campaign, const std::string& adGroup,
                           const std::string& network);

    bool IsRoasCampaign() const { return type_ == CampaignType::Roas; }
    bool IsCpeCampaign() const { return type_ == CampaignType::Cpe; }
    void IsCpeCampaign(bool is) { type(is ? CampaignType::Cpe : CampaignType::Other); }  // for this run

private:
    void type(CampaignType type);

    CampaignType type_ = CampaignType::Other;
};
