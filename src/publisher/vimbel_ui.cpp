#include "publisher/vimbel_ui.h"

#include "engine/template.h"
#include "publisher/cloud_storage.h"
#include "publisher/consent.h"
#include "publisher/live_ops.h"
#include "publisher/publisher_ids.h"
#include "publisher/remote_config.h"
#include "publisher/service_adapters.h"
#include "publisher/vimbel_core.h"

Task<> VimbelUI::run() {
    VimbelCore& core = *VimbelCore::Instance();
    VimbelComplianceManager& compliance = VimbelComplianceManager::Instance();
    co_await core.Init();
    const InternalConfig& switches = core.openResponse.internal_config;
    if (switches.storage_remote_enabled) VimbelStorageManager::Instance().RequestStorage();
    VimbelLiveOpsManager::Instance().RetrieveOfferAssetUrls();
    if (switches.helpshift_enabled) VimbelHelpShift::Init();
    if (compliance.IsForceUpdateNeeded()) co_return compliance.showForceUpdate();
    if (core.openResponse.compliance.blocked.is_blocked) co_await compliance.unblock();
    core.becomeReady();

    if (co_await compliance.askForTerms()) compliance.askAboutAds();
    co_await VimbelUsercentricsManager::Instance().ask();
    VimbelPushManager::AskPushPermission();
    co_await loadGame();
}

// The publisher's picture stays long enough to be seen.
Task<> VimbelUI::loadGame() {
    const bool hasPublisher = !publisherIds().ProductionHost.empty();
    const float shortest =
        RemoteConfig::GetInstance().GetFloat("vimbel_minimum_time_to_load_gamescene", 2.5f);
    if (hasPublisher) co_await Wait::until([=] { return Clock::time() > shortest; });
    loadScene(GameScene);
    co_await Wait::frame();
    Loader->destroy();
}
