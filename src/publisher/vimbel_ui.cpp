/*
 * Leads the player from the first scene into the game. The steps wait for one another: the
 * server's answer, the network, an update or a block, the terms, the consents and then the game
 * scene. The server's values, kept in VimbelCore, decide which steps apply. Both run() and
 * StartIDFAListener() end in PlayGame(), which loads the scene.
 */
#include "publisher/vimbel_ui.h"

#include "device/debug_console.h"
#include "engine/scene/template.h"
#include "framework/config/remote_config.h"
#include "publisher/cloud_storage.h"
#include "publisher/consent.h"
#include "publisher/help_desk.h"
#include "publisher/live_ops.h"
#include "publisher/publisher_ids.h"
#include "publisher/push_manager.h"
#include "publisher/settings_view.h"
#include "publisher/social_rewards.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"
#include "publisher/web_payments.h"

// What no screen of the game leads to yet.
static void offerToDevelopers() {
    const auto offer = [](const char* name, std::function<void()> act) {
        DebugConsole::option({.category = "Publisher", .name = name, .act = std::move(act)});
    };
    offer("Settings", [] { VimbelSettings::ShowSettingsView(); });
    offer("Social networks", [] { VimbelSocialIntegration::Instance().ShowSocialPopup(); });
    offer("Offer", [] {
        OfferRequest request;
        request.trigger_point = "debug";
        VimbelLiveOpsManager::Instance().ask(std::move(request));
    });
    offer("Web payment", [] {
        const auto confirm = [](const VimbelPayment& paid) {
            // Other payments that turn up here are left unconfirmed.
            if (paid.purchased_product.product_id == "debug")
                VimbelPayments::Instance().ConfirmPurchase(paid);
        };
        VimbelPayments::Instance().Initialize({.OnPaymentPending = confirm});
        VimbelPayments::Instance().PurchaseWeb("debug");
    });
}

Task<> VimbelUI::run() {
    VimbelCore& core = *VimbelCore::Instance();
    VimbelComplianceManager& compliance = VimbelComplianceManager::Instance();
    offerToDevelopers();
    // Must come first, since the switches and compliance values below are read from the response
    // that it settles.
    const bool isServerPrompt = co_await core.Init();
    co_await core.waitForNetwork();
    const InternalConfig& switches = core.openResponse.internal_config;
    VimbelLiveOpsManager::Instance().RetrieveOfferAssetUrls();
    if (switches.storage_remote_enabled) {
        const Task<> download = VimbelStorageManager::Instance().RequestStorage();
        if (isServerPrompt) co_await download;  // the player doesn't wait for a silent one twice
    }
    if (switches.helpshift_enabled) VimbelHelpShift::Init();
    // Ends the start for good: neither becomeReady() nor PlayGame() is reached.
    if (compliance.IsForceUpdateNeeded()) co_return compliance.showForceUpdate();
    // Awaited, so reports don't go out and the game doesn't begin before unblock() has ended.
    if (core.openResponse.compliance.blocked.is_blocked) co_await compliance.unblock();
    core.becomeReady();

    // Without agreement to the terms the question about ads is left out, but the game begins all
    // the same.
    if (co_await compliance.askForTerms()) compliance.askAboutAds();
    co_await PlayGame();
}

Task<> VimbelUI::StartIDFAListener() {
    constexpr double PatienceSeconds = 3;
    // Goes on as soon as the phone has told, or after three seconds without an answer.
    co_await Wait::until([] { return VimbelCore::Instance()->IdfaConsentResult.has_value(); },
                         PatienceSeconds);
    co_await PlayGame();
}

Task<> VimbelUI::PlayGame() {
    co_await VimbelUsercentricsManager::Instance().ask();
    VimbelLog::Log("VIMBEL-FLOW", "END. VIMBELUI - LoadGameScene");
    VimbelPushManager::AskPushPermission();

    // The publisher's picture stays long enough to be seen, but no setting keeps the player from the game.
    constexpr float Longest = 10;
    const bool hasPublisher = !publisherIds().ProductionHost.empty();
    // A remote value of 25 is cut to 10, while 2.5 stays.
    const float shortest = std::min(
        Longest, RemoteConfig::GetInstance().GetFloat("vimbel_minimum_time_to_load_gamescene", 2.5f));
    // Compared with the clock itself and not counted from here, so time spent on the questions is
    // included: at 7 seconds a minimum of 2.5 has long passed.
    if (hasPublisher) co_await Wait::until([=] { return Clock::time() > shortest; });
    VimbelLog::Log("LOAD", "Loading Game Scene");
    loadScene(GameScene);
    // The picture stays one frame longer, so that it doesn't vanish before the new scene is there.
    co_await Wait::frame();
    Loader->destroy();
}
