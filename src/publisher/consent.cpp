/*
 * Asks the player what the server's openResponse prescribes and hands the answers to the server,
 * analytics, attribution and the ad mediation. The compliance manager awaits its popups in
 * coroutines and reports each choice once it is made. The Usercentrics manager relies on an
 * outside consent service: apply stores the service's decisions, recall reads them into the
 * members, and the two tell methods act on those. Both managers meet in the do_not_sell setting,
 * which SendCcpaStatus writes and the tell methods read through maySellData.
 */
#include "publisher/consent.h"

#include "device/ad_mediation.h"
#include "device/consent_service.h"
#include "engine/base/preferences.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "framework/config/remote_config.h"
#include "framework/helpers/text_list.h"
#include "publisher/analytics_manager.h"
#include "publisher/attribution_manager.h"
#include "publisher/compare_versions.h"
#include "publisher/help_desk.h"
#include "publisher/publisher_ids.h"
#include "publisher/quorret_publishing.h"
#include "publisher/signed_call.h"
#include "publisher/social_network_manager.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static VimbelCore& core() { return *VimbelCore::Instance(); }

// --- an update that must be ---

struct ForceUpdateConfig : Record {
    std::string content, buttonText, helpshiftText;
    FIELDS(Record, content, buttonText, helpshiftText)
};

static ForceUpdateConfig GetForceUpdateConfig() {
    // Each field falls back by itself: remote words that hold only a content keep it and take the
    // publisher's own texts for the buttons.
    ForceUpdateConfig words;
    const std::string remote = RemoteConfig::GetInstance().Get("force_update_config", "");
    if (!remote.empty() && !readLeniently(parseLeniently(remote), words))
        VimbelLog::LogError("COMPLIANCE", "Error parsing force_update_config: " + remote);
    if (words.content.empty()) words.content = publisherText("UpdateText");
    if (words.buttonText.empty()) words.buttonText = publisherText("Update");
    if (words.helpshiftText.empty()) words.helpshiftText = publisherText("Support");
    return words;
}

bool VimbelComplianceManager::IsForceUpdateNeeded() {
    // With a minimum of 1.10, version 1.9 has to update, since 9 is below 10. An empty minimum
    // compares as equal, so a server that names none forces nobody.
    return CompareVersions(Phone::version(), core().openResponse.internal_config.min_app_version) < 0;
}

static void openStore() {
    const std::string package(Phone::package());
    const std::string& page = publisherIds().StorePage;
    if (!Phone::open("market://details?id=" + package) && !page.empty()) Phone::open(page + package);
}

void VimbelComplianceManager::showForceUpdate() {
    const Params version = Params::New().Set("version_seen", Phone::version());
    Vimbel::Event("force_update_seen", -1, version);
    PopupContent content{.title = publisherText("UpdateTitle"),
                         .text = publisherText("UpdateRequest"),
                         .buttons = {publisherText("Update")}};
    if (PopupUIConfig::UseNewPopupSystem(PopupType::ForceUpdate)) {
        const ForceUpdateConfig words = GetForceUpdateConfig();
        content = {
            .text = words.content, .buttons = {words.buttonText}, .idLabel = "UserID: ", .id = core().userId};
        // Support is appended second and so gets index 1, which the handler below relies on: 0
        // opens the store, anything else the FAQs.
        if (core().openResponse.internal_config.helpshift_enabled)
            content.buttons.push_back(words.helpshiftText);
    }
    content.pressed = [version](int button) {
        Vimbel::Event(button == 0 ? "force_update_button_click" : "force_update_helpshift_click", -1,
                      version);
        if (button == 0)
            openStore();
        else
            VimbelHelpShift::ShowFAQs();
    };
    VimbelPopup::ask(PopupType::ForceUpdate, std::move(content));
}

// --- what must be accepted ---

Task<> VimbelComplianceManager::unblock() {
    const ComplianceBlockedResponse words = core().openResponse.compliance.blocked;
    const PopupContent content{.title = words.title,
                               .text = words.content,
                               .warning = words.warning_text,
                               .buttons = {words.button_text}};
    // The popup comes at least once and returns after each fetch that fails, so the loop ends only
    // with a successful one.
    do {
        co_await VimbelPopup::ask(PopupType::Blocked, content);
    } while (!co_await core().fetchUser());
    core().settle(core().openResponse.compliance.blocked.is_blocked);
}

static std::vector<HyperlinkData> linksOf(const ComplianceBaseResponse& words) {
    return {{"{{terms}}", words.terms_of_service_text, words.terms_of_service_url},
            {"{{privacy}}", words.privacy_policy_text, words.privacy_policy_url}};
}

// The popup's answer isn't looked at: it has one button, so its return counts as acceptance. The
// words come by reference so that settle is handed the field inside openResponse, not that of a
// copy.
static Task<> accept(PopupType type, ComplianceTosResponse& words, std::string_view path) {
    co_await VimbelPopup::ask(type, {.title = words.title,
                                     .text = words.content,
                                     .links = linksOf(words),
                                     .buttons = {words.consent_text_action_button}});
    BaseData record;
    core().fill(record);
    core().report(path, write(record), ReportKind::Decision);
    core().settle(words.required);
}

Task<bool> VimbelComplianceManager::askForTerms() {
    Compliance& compliance = core().openResponse.compliance;
    const bool hasTerms = compliance.tos.required;
    const bool sharesVideos =
        compliance.vppa.required && RemoteConfig::GetInstance().GetBool("show_vppa", true);
    VimbelLog::Log("VIMBEL-FLOW", format("1. VimbelComplianceManager - ShowTosAndPp - TOS {0}REQUIRED",
                                         hasTerms ? "" : "NOT "));
    if (!hasTerms && !sharesVideos) co_return false;
    if (hasTerms) {
        QuorretPublishing::LogShowTosEvent();
        co_await accept(PopupType::Tos, compliance.tos, "/v3/tos/accept");
    }
    if (sharesVideos) co_await accept(PopupType::Vppa, compliance.vppa, "/v3/vppa/accept");
    VimbelFacebookManager::AllowDataTracking();
    QuorretPublishing::LogAcceptTosEvent();
    co_return true;
}

// --- tailored advertisements ---

// The game's look has a switch, the phone's a button for each answer, if the server has words for both. None:
// the player went back without an answer, as anybody may who only looks at the settings.
static Task<std::optional<bool>> mayTailor(PopupType type, PopupType look, ComplianceCcpaResponse words) {
    PopupContent content{.text = words.content,
                         .links = linksOf(words),
                         .canBeDismissed = look == PopupType::Settings,
                         .lookOf = look};
    const bool hasWords =
        !words.agree_text_action_button.empty() && !words.decline_text_action_button.empty();
    // The old look needs the server's words for both answers, so if either is empty it gets the
    // switch too.
    const bool hasSwitch = PopupUIConfig::UseNewPopupSystem(look) || !hasWords;
    if (hasSwitch) {
        content.tick = publisherText("PersonalizedAds");
        content.buttons = {publisherText("Submit")};
    } else {
        content.title = words.title;
        content.buttons = {words.agree_text_action_button, words.decline_text_action_button,
                           words.back_to_game_text_action_button};
    }
    const PopupAnswer answer = co_await VimbelPopup::ask(type, std::move(content));
    // Button 2 is the way back to the game and changes nothing. With the switch, 0 submits and the
    // tick is the answer; without it, 0 agrees and 1 declines.
    if (answer.button != 0 && answer.button != 1) co_return std::nullopt;
    co_return hasSwitch ? answer.isTicked : answer.button == 0;
}

// The words are taken by value because a reference could dangle while the coroutine waits for the
// popup. Without an answer nothing is sent, and the earlier choice stands.
Task<> VimbelComplianceManager::ShowCcpa(ComplianceCcpaResponse words, PopupType look) {
    if (const auto accepted = co_await mayTailor(PopupType::Ccpa, look, std::move(words)))
        SendCcpaStatus(*accepted);
}

Task<> VimbelComplianceManager::ShowGdprAdConsent(ComplianceCcpaResponse words, PopupType look) {
    if (const auto accepted = co_await mayTailor(PopupType::Gdpr, look, std::move(words)))
        SendGdprAdConsentStatus(*accepted);
}

Task<> VimbelComplianceManager::askAboutAds() {
    const Compliance compliance = core().openResponse.compliance;
    if (compliance.ccpa.required) co_await ShowCcpa(compliance.ccpa);
    if (compliance.gdpr_ad_consent.required) co_await ShowGdprAdConsent(compliance.gdpr_ad_consent);
}

// The choice often comes before the advertisements have started, so it is left where they find it.
static void tellMediation(const std::string& setting, bool value) {
    AdMediation::set(setting, value ? "true" : "false");
}

static void reportChoice(std::string_view path, bool accepted) {
    CcpaGdprStatusRequestData record;
    core().fill(record);
    record.accepted = accepted;
    core().report(path, write(record), ReportKind::Decision);
}

void VimbelComplianceManager::SendCcpaStatus(bool accepted) {
    reportChoice("/v3/ccpa/status", accepted);
    VimbelFirebaseManager::SetAnalyticsConsent(accepted);
    VimbelAdjustManager::SetTrackThirdPartySharingForCcpa(accepted);
    // The setting is the reverse of the answer: accepting writes false. It must be written before
    // tellAttribution, which reads it back through maySellData and would otherwise pass on the
    // previous choice.
    tellMediation("do_not_sell", !accepted);
    VimbelUsercentricsManager::Instance().tellAttribution();
    OnCCPAStateChangeEvent(accepted);
}

bool VimbelComplianceManager::maySellData() { return AdMediation::setting("do_not_sell") != "true"; }

void VimbelComplianceManager::SendGdprAdConsentStatus(bool accepted) {
    reportChoice("/v3/gdpr/status", accepted);
    tellMediation("has_user_consent", accepted);
    OnGDPRStateChangeEvent(accepted);
}

// --- Europe ---

static const ConsentVendor CrashReports{"cE0B0wy4Z", "Crash reports"}, Analytics{"diWdt4yLB", "Analytics"},
    Attribution{"Jy6PlrM3", "Attribution"};
// Kept apart from the three above because apply sends decisions about these to the mediation and
// stores the others in the preferences. The name becomes part of the mediation's setting.
static const ConsentVendor AdNetworks[] = {{"fHczTMzX8", "AppLovin"},
                                           {"HWSNU_Ll1", "Pangle"},
                                           {"9dchbL797", "IronSource"},
                                           {"IEbRp3saT", "Chartboost"},
                                           {"hpb62D82I", "Zunder Ads"}};
static constexpr float ServiceSeconds = 10;

static bool isEuropean() {
    static constexpr std::string_view countries =
        "at be bg hr cy cz dk ee fi fr de gr hu ie it lv lt lu mt nl pl pt ro sk si es se is li no ch uk gb";
    const std::vector<std::string> codes = splitAt(' ', countries);
    return std::ranges::count(codes, lowerCase(core().openResponse.user_country)) > 0;
}

// Whether the player has still to be asked; none when the service doesn't stand in time.
static Task<std::optional<bool>> startService() {
    std::vector<ConsentVendor> vendors(std::begin(AdNetworks), std::end(AdNetworks));
    vendors.insert(vendors.end(), {CrashReports, Analytics, Attribution});
    // The service's callback and the timer hold copies of one completion, so the wait ends after
    // ten seconds even when the service never calls. None stands for a failed start as well as for
    // a late one.
    const Completion<std::optional<bool>> mustAsk;
    ConsentService::start(std::move(vendors), [mustAsk](bool isUp, bool asks) {
        mustAsk.set(isUp ? std::optional(asks) : std::nullopt);
    });
    callLater(nullptr, ServiceSeconds, [mustAsk] { mustAsk.set(std::nullopt); });
    return mustAsk.task();
}

static bool isAskedHere() {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    // Forced wins over everything: it asks outside Europe too, and even with usercentrics_enabled
    // switched off. Otherwise both the switch and the country must agree.
    return remote.GetBool("usercentrics_forced", false) ||
           (remote.GetBool("usercentrics_enabled", true) && isEuropean());
}

Task<> VimbelUsercentricsManager::ask(std::optional<std::string> idfaResult) {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    // No result at all counts as authorized, so only a result that says something else makes the
    // player a refuser.
    const bool hasRefused = idfaResult.value_or("authorized") != "authorized";
    // Only refusers are put off. With the default of 24, one is left alone at hour 5; at hour 30
    // the service starts, and if it still wants an answer, it is denied for the player, or asked
    // for where is_auto_deny_enabled is false.
    const bool isTooEarly = hasRefused && !core().isOlderThan(remote.GetInt("cmp_delay_hour", 24));
    // Each early way out still tells attribution what is known so far; the full way does so
    // through apply.
    if (isTooEarly || !isAskedHere()) co_return tellAttribution();
    const std::optional<bool> isOpen = co_await startService();
    if (!isOpen) co_return tellAttribution();

    const bool isDenied = *isOpen && hasRefused && remote.GetBool("is_auto_deny_enabled", true);
    const bool mustAsk = *isOpen && !isDenied;
    if (isDenied) ConsentService::denyAll();
    Vimbel::Event("cmp_popup_ready_to_display", -1,
                  Params::New().Set("shouldCollectConsent", toText(mustAsk)));
    if (mustAsk) {
        const Completion<ConsentAnswer> answered;
        ConsentService::ask(
            [answered](const ConsentService::Result& result) { answered.set(result.answer); });
        const ConsentAnswer answer = co_await answered;
        Vimbel::Event("cmp_popup_dismissed", -1, Params::New().Set("user_interaction", int(answer)));
    }
    apply();
}

// Outside Europe nobody has needed the service so far. While it starts, an impatient player taps again.
Task<> VimbelUsercentricsManager::ShowSecondLayer() {
    // Sets the flag and tests its old value at once, so a second tap during either wait leaves
    // immediately. The reset at the end also follows a failed start, so the next tap tries again.
    if (std::exchange(isAskingInDetail_, true)) co_return;
    if (!ConsentService::isStarted()) co_await startService();
    if (ConsentService::isStarted()) {
        const Completion<> answered;
        ConsentService::askInDetail([answered](const ConsentService::Result&) { answered.set(); });
        co_await answered;
        apply();
    }
    isAskingInDetail_ = false;
}

// A refusal holds from the first moment of every later run, also where the service isn't started or fails.
static std::string preferenceOf(const ConsentVendor& vendor) { return "vimbel_consent_" + vendor.id; }

// A key that was never stored gives none, which is not a refusal: the tell methods treat the two
// differently. The ad networks aren't read here, because their decisions went to the mediation.
void VimbelUsercentricsManager::recall() {
    const auto stored = [](const ConsentVendor& vendor) {
        const std::string key = preferenceOf(vendor);
        return Preferences::has(key) ? std::optional(Preferences::getInt(key) == 1) : std::nullopt;
    };
    CrashlyticsConsent = stored(CrashReports);
    AnalyticsConsent = stored(Analytics);
    AdjustConsent = stored(Attribution);
}

// The order matters: decisions are stored, then recalled into the members, and only then told,
// since both tell methods read the members and not the service. Without recall in between they
// would repeat the former state.
void VimbelUsercentricsManager::apply() {
    for (const auto& [vendor, isGranted] : ConsentService::consents()) {
        if (std::ranges::count(AdNetworks, vendor.id, &ConsentVendor::id) > 0)
            tellMediation(vendor.name + " consent", isGranted);
        else
            Preferences::setInt(preferenceOf(vendor), isGranted);
    }
    Preferences::saveNow();
    VimbelCore::SetTCString(ConsentService::text());
    recall();
    tellAnalytics();
    tellAttribution();
}

void VimbelUsercentricsManager::tellAnalytics() const {
    if (CrashlyticsConsent) VimbelFirebaseManager::SetCrashlyticsCollectionEnabled(*CrashlyticsConsent);
    const bool maySell = VimbelComplianceManager::maySellData();
    // Who collects nothing hears nothing, so a refusal is told before it holds, and a consent afterwards.
    if (AnalyticsConsent == true) VimbelFirebaseManager::SetAnalyticsCollectionEnabled(true);
    // This tests whether an answer exists, not what it was, so a refusal comes in too. With no
    // answer and selling forbidden, false is told; with no answer and selling allowed, nothing is.
    // True needs both a granted consent and permission to sell.
    if (AnalyticsConsent || !maySell)
        VimbelFirebaseManager::SetAnalyticsConsent(AnalyticsConsent == true && maySell);
    if (AnalyticsConsent == false) VimbelFirebaseManager::SetAnalyticsCollectionEnabled(false);
}

void VimbelUsercentricsManager::tellAttribution() const {
    // Who was never asked counts as willing, unless do_not_sell forbids it; a stored refusal
    // outweighs an accepted sale.
    const bool maySee = AdjustConsent.value_or(true) && VimbelComplianceManager::maySellData();
    VimbelAdjustManager::SetTrackThirdPartySharing(isEuropean(), maySee, maySee);
}
