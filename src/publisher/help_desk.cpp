/*
 * Tells telemetry who is asking for help, then shows a dialog with the desk's domain. Init has to
 * succeed first: it sets the one flag that both Show methods depend on, and until then they do
 * nothing. Both run through openHelpDesk and differ only in the page and event names they pass.
 */
#include "publisher/help_desk.h"

#include "device/device.h"
#include "device/telemetry.h"
#include "engine/platform/phone.h"
#include "framework/config/remote_config.h"
#include "publisher/ltv_manager.h"
#include "publisher/monitoring_utils.h"
#include "publisher/publisher_ids.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static bool isHelpDeskOpen = false;

void VimbelHelpShift::Init() {
    const VimbelThirdPartyIds& ids = publisherIds();
    // Either missing id ends Init before the flag is set, so IsActive stays false on a first call
    // and the log tells which id was lacking.
    if (ids.HelpShiftDomainAndroid.empty()) return VimbelLog::LogError("Helpshift", "Domain name is empty!");
    if (ids.HelpShiftAppIdAndroid.empty()) return VimbelLog::LogError("Helpshift", "AppID is empty!");
    Telemetry::send(Vendor::HelpDesk, "install",
                    {{"app", ids.HelpShiftAppIdAndroid}, {"domain", ids.HelpShiftDomainAndroid}});
    isHelpDeskOpen = true;
}
bool VimbelHelpShift::IsActive() { return isHelpDeskOpen; }

// The people there see at once which player asks, and on what phone.
static void openHelpDesk(const char* page, const char* event) {
    const VimbelCore* core = VimbelCore::Instance();
    // The core supplies the user ids below. Without it the request is dropped quietly: no event,
    // no telemetry and no dialog.
    if (!isHelpDeskOpen || !core) return;
    // Read once, so that the event and the telemetry name the same level.
    const int level = MonitoringUtils::Instance().GetCurrentLevel().level;
    Vimbel::Event(event, level);
    Telemetry::send(Vendor::HelpDesk, page,
                    {{"platform", "android"},
                     {"device", Phone::model()},
                     {"user_id", core->userId},
                     {"userJourneyId", core->userId + "|" + core->adjustId},
                     {"app_version", Phone::version()},
                     {"level", level},
                     {"user_tag", RemoteConfig::GetInstance().GetTag()},
                     {"game_id", publisherIds().GameId},
                     {"idfv", Phone::deviceId()},
                     {"ltv", LtvManager::LifeTimeRevenue()},
                     {"buyer", LtvManager::IsBuyer()},
                     {"iap_ltv", LtvManager::IapLifetimeRevenue()}});
    // The only choice closes the dialog, so the answer needs no handling.
    Device::ask({.question = "help.page",
                 .title = "Help",
                 .text = publisherIds().HelpShiftDomainAndroid,
                 .choices = {"close"}},
                [](const std::string&) {});
}
void VimbelHelpShift::ShowConversation() { openHelpDesk("conversation", "helpshift_show_conversation"); }
void VimbelHelpShift::ShowFAQs() { openHelpDesk("faq", "helpshift_show_FAQ"); }
