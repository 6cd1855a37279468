/*
 * Adds up revenue in the player prefs and passes the waiting sum on once it reaches a threshold.
 * One sum keeps growing for life, the other starts again at zero after each sending. A saved flag
 * remembers the first sending; it selects the threshold and lifts the condition that the player is
 * new.
 */
#include "monetization/revenue_forwarding.h"

#include "framework/config/remote_config.h"
#include "framework/saving/player_prefs.h"
#include "publisher/monitoring_utils.h"
#include "publisher/social_network_manager.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"

static constexpr std::int64_t FirstMoments = 86400;  // milliseconds

static float addTo(const char* key, double revenue) {
    const float sum = float(double(PlayerPrefs::GetFloat(key)) + revenue);
    PlayerPrefs::SetFloat(key, sum);
    return sum;
}

// Without a core or a known first start nobody counts as new.
static bool isNewPlayer() {
    const VimbelCore* core = VimbelCore::Instance();
    return core && core->firstOpenTimeStamp > 0 && timestamp() - core->firstOpenTimeStamp < FirstMoments;
}

void forwardRevenue(double revenue) {
    const float lifetime = addTo("ltv_storage_key", revenue);
    const float waiting = addTo("revenue_to_send_key", revenue);

    const RemoteConfig& remote = RemoteConfig::GetInstance();
    const double first = remote.GetDouble("rev_fw_threshold", 1000);
    // With the defaults the first sending needs 1000 and each later one 1000 * 10 / 100 = 100.
    const double later = first * remote.GetInt("rev_fw_frequency_percentage", 10) / 100;
    const bool hasBegun = PlayerPrefs::GetString("first_forward_key") == "True";
    const double threshold = hasBegun ? later : first;
    // Returning here keeps the waiting sum for the next call. A player who didn't reach the first
    // threshold while new is stopped here however much is waiting.
    if (double(waiting) < threshold || (!hasBegun && !isNewPlayer())) return;

    VimbelFacebookManager::LogAppEvent("fb_mobile_purchase", waiting, {{"fb_currency", "USD"}});
    Vimbel::Event("fb_revenue_forwarding", MonitoringUtils::Instance().GetCurrentLevel().level,
                  Params::New()
                      .Set("lifetime_revenue", double(lifetime))
                      .Set("revenue_to_send", double(waiting))
                      .Set("frequency", later)
                      .Set("threshold", threshold));
    // The whole sum went out, not just the threshold: 130 waiting against 100 sends 130 and leaves
    // 0.
    PlayerPrefs::SetFloat("revenue_to_send_key", 0);
    PlayerPrefs::SetString("first_forward_key", "True");
}

void ZunderAdsRevenueForwarding::Send(double revenue) {
    Telemetry::send(Vendor::Partner, "metadata", {{"ad.revenue", revenue}});
}
