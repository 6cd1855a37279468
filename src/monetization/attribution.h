// Which kind of campaign brought the player. It is decided once for each installation, as soon as the
// attribution service knows, and analytics hears of it at every start.
#pragma once

#include <cstdint>
#include <string_view>

enum class CampaignType : std::int32_t {
    Other,
    Cpe,
    Roas
};  // paid for engagement, or for what players spend

CampaignType campaignTypeOf(std::string_view campaign);
void learnCampaignType();
