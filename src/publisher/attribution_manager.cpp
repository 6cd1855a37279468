#include "publisher/attribution_manager.h"

#include "device/device.h"
#include "device/telemetry.h"
#include "framework/config/remote_config.h"
#include "framework/helpers/text_list.h"
#include "publisher/publisher_ids.h"
#include "publisher/quorret_publishing.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static void tellAttribution(std::string name, Telemetry::Parameters parameters) {
    Telemetry::send(Vendor::Attribution, std::move(name), std::move(parameters));
}

static void OnAttrChange(const std::string& attribution) {
    VimbelCore* core = VimbelCore::Instance();
    if (!core) return;
    std::vector<std::string> parts = splitAt(';', attribution);
    parts.resize(5);
    core->networkName = parts[0];
    core->campaignName = parts[1];
    core->adGroupName = parts[2];
    core->creativeName = parts[3];
    core->uaCost = parseNumber(parts[4]).value_or(core->uaCost);
    VimbelLog::Log("Adjust attr", core->adjustId + " " + core->networkName);
}

void VimbelAdjustManager::InitAdjust() {
    const VimbelThirdPartyIds& ids = publisherIds();
    if (ids.AdjustAppKey.empty())
        return VimbelLog::LogError("VimbelAdjustManager",
                                   "AdjustAppKey is not filled, check Vimbel Dashboard");
    const bool hasOwnValues = RemoteConfig::GetInstance().GetBool("conversion_value_service_enabled", false);
    tellAttribution("start", {{"key", ids.AdjustAppKey},
                              {"environment", "production"},
                              {"social_app", ids.FacebookAppId},
                              {"store_attribution", !hasOwnValues}});
    GetAdid([](const std::string& id) {
        if (VimbelCore* core = VimbelCore::Instance()) core->adjustId = id;
        VimbelLog::LogCustomKey("adjust_id", id);
    });
    Device::ask("attribution.network", "Organic", OnAttrChange);
    Device::ask("attribution.link", "", [](const std::string& url) {
        if (VimbelCore::Instance() && !url.empty()) VimbelCore::Instance()->OnDeepLink(url);
    });
    QuorretPublishing::LogAdjustInitializedEvent();
}

void VimbelAdjustManager::TrackAdjustEvent(const std::string& token) {
    if (!token.empty()) tellAttribution("event", {{"token", token}});
}

void VimbelAdjustManager::TrackPurchaseRevenue(const std::string& token, double revenue,
                                               std::string_view currency) {
    if (!token.empty())
        tellAttribution("event", {{"token", token}, {"revenue", revenue}, {"currency", currency}});
}

void VimbelAdjustManager::TrackAdRevenue(std::string_view source, double revenue, std::string_view currency,
                                         std::string_view network, std::string_view unit,
                                         std::string_view placement, std::string_view format,
                                         std::string_view adUnitId, const Pairs& extra) {
    Telemetry::Parameters parameters{{"source", source},   {"revenue", revenue}, {"currency", currency},
                                     {"network", network}, {"unit", unit},       {"placement", placement}};
    if (!format.empty()) parameters.emplace_back("ad_format", format);
    if (!adUnitId.empty()) parameters.emplace_back("ad_unit_id", adUnitId);
    for (const auto& [key, value] : extra) parameters.emplace_back(key, value);
    tellAttribution("ad_revenue", std::move(parameters));
}

void VimbelAdjustManager::SetTrackThirdPartySharing(bool isEea, bool adPersonalization, bool adUserData) {
    const auto digit = [](bool value) { return Json(value ? "1" : "0"); };
    tellAttribution("third_party_sharing", {{"partner", "google_dma"},
                                            {"eea", digit(isEea)},
                                            {"ad_personalization", digit(adPersonalization)},
                                            {"ad_user_data", digit(adUserData)}});
}

void VimbelAdjustManager::SetTrackThirdPartySharingForCcpa(bool enabled) {
    tellAttribution("third_party_sharing", {{"enabled", enabled}});
}

void VimbelAdjustManager::GetAdid(std::function<void(const std::string&)> hear) {
    Device::ask("attribution.id", identityAt("attribution"), std::move(hear));
}

void VimbelAdjustManager::AddSessionCallbackParameter(const std::string& key, std::string_view value) {
    Telemetry::always(Vendor::Attribution, key, Json(value));
}
