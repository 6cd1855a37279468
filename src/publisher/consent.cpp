#include "publisher/consent.h"

#include "device/ad_mediation.h"
#include "device/consent_service.h"
#include "engine/phone.h"
#include "publisher/publisher_ids.h"
#include "publisher/remote_config.h"
#include "publisher/service_adapters.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

static VimbelCore& core() { return *VimbelCore::Instance(); }

// --- an update that must be ---

struct ForceUpdateConfig : Record {
    std::string content = "For a better gameplay experience, please update to the latest version.";
    std::string buttonText = "Update", helpshiftText = "Contact Support";
    FIELDS(Record, content, buttonText, helpshiftText)
};

static ForceUpdateConfig updateWords() {
    ForceUpdateConfig words;
    const std::string remote = RemoteConfig::GetInstance().Get("force_update_config", "");
    if (remote.empty()) return words;
    guarded("force_update_config", [&] {
        ForceUpdateConfig given;
        read(given, Json::parse(remote));
        if (!given.content.empty()) words.content = given.content;
        if (!given.buttonText.empty()) words.buttonText = given.buttonText;
        if (!given.helpshiftText.empty()) words.helpshiftText = given.helpshiftText;
    });
    return words;
}

bool VimbelComplianceManager::IsForceUpdateNeeded() {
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
    const ForceUpdateConfig words = updateWords();
    PopupContent content{.text = words.content + "\n\nUserID: " + core().userId,
                         .buttons = {words.buttonText}};
    if (core().openResponse.internal_config.helpshift_enabled) content.buttons.push_back(words.helpshiftText);
    const Ref<VimbelPopup> popup = VimbelPopup::show(content);
    popup->chosen += [version](int button) {
        Vimbel::Event(button == 0 ? "force_update_button_click" : "force_update_helpshift_click", -1,
                      version);
        button == 0 ? openStore() : VimbelHelpShift::ShowFAQs();
    };
}

// --- what must be accepted ---

Task<> VimbelComplianceManager::unblock() {
    const ComplianceBlockedResponse words = core().openResponse.compliance.blocked;
    do {
        co_await VimbelPopup::ask(
            {.text = words.content + "\n\n" + words.warning_text, .buttons = {words.button_text}});
    } while (!co_await core().fetchUser());
}

static std::vector<PopupLink> linksOf(const ComplianceBaseResponse& words) {
    return {{"{{terms}}", words.terms_of_service_text, words.terms_of_service_url},
            {"{{privacy}}", words.privacy_policy_text, words.privacy_policy_url}};
}

static void report(std::string_view path) {
    BaseData record;
    core().fill(record);
    core().report(path, record);
}

Task<bool> VimbelComplianceManager::askForTerms() {
    const Compliance compliance = core().openResponse.compliance;
    const bool sharesVideos =
        compliance.vppa.required && RemoteConfig::GetInstance().GetBool("show_vppa", true);
    const auto accept = [](const ComplianceTosResponse& words) {
        return VimbelPopup::ask(
            {.text = words.content, .links = linksOf(words), .buttons = {words.consent_text_action_button}});
    };
    if (compliance.tos.required) {
        co_await accept(compliance.tos);
        report("/v3/tos/accept");
    }
    if (sharesVideos) {
        co_await accept(compliance.vppa);
        report("/v3/vppa/accept");
    }
    const bool hasAccepted = compliance.tos.required || sharesVideos;
    if (hasAccepted) VimbelFacebookManager::AllowDataTracking();
    co_return hasAccepted;
}

// --- tailored advertisements ---

Task<bool> VimbelComplianceManager::askAboutAds(const ComplianceCcpaResponse& words) {
    PopupContent content{.text = words.content, .links = linksOf(words)};
    content.buttons = {words.agree_text_action_button, words.decline_text_action_button};
    const int chosen = co_await VimbelPopup::ask(std::move(content));
    co_return chosen == 0;
}

Task<> VimbelComplianceManager::askAboutAds() {
    const Compliance compliance = core().openResponse.compliance;
    if (compliance.ccpa.required) SendCcpaStatus(co_await askAboutAds(compliance.ccpa));
    if (compliance.gdpr_ad_consent.required)
        SendGdprAdConsentStatus(co_await askAboutAds(compliance.gdpr_ad_consent));
}

// The choice often comes before the advertisements have started, so it is left where they find it.
static void tellMediation(const char* setting, bool value) {
    AdMediation::set(setting, value ? "true" : "false");
}

static void reportChoice(std::string_view path, bool accepted) {
    CcpaGdprStatusRequestData record;
    core().fill(record);
    record.accepted = accepted;
    core().report(path, record);
}

void VimbelComplianceManager::SendCcpaStatus(bool accepted) {
    reportChoice("/v3/ccpa/status", accepted);
    VimbelFirebaseManager::SetAnalyticsConsent(accepted);
    VimbelAdjustManager::SetTrackThirdPartySharingForCcpa(accepted);
    tellMediation("do_not_sell", !accepted);
    OnCCPAStateChangeEvent(accepted);
}

void VimbelComplianceManager::SendGdprAdConsentStatus(bool accepted) {
    reportChoice("/v3/gdpr/status", accepted);
    tellMediation("has_user_consent", accepted);
    OnGDPRStateChangeEvent(accepted);
}

// --- Europe ---

static constexpr const char *CrashReports = "Crash reports", *Analytics = "Analytics",
                            *Attribution = "Attribution";
static constexpr float ServiceSeconds = 10;

static bool isEuropean() {
    static constexpr std::string_view countries =
        "AT BE BG HR CY CZ DK EE FI FR DE GR HU IE IT LV LT LU MT NL PL PT RO SK SI ES SE IS LI NO CH UK GB";
    std::string country = core().openResponse.user_country;
    for (char& c : country) c = char(std::toupper(static_cast<unsigned char>(c)));
    return country.size() == 2 && countries.find(country) != countries.npos;
}

Task<> VimbelUsercentricsManager::ask() {
    const RemoteConfig& remote = RemoteConfig::GetInstance();
    const bool isWanted = remote.GetBool("usercentrics_enabled", true) && isEuropean();
    if (!isWanted && !remote.GetBool("usercentrics_forced", false)) {
        VimbelAdjustManager::SetTrackThirdPartySharing(isEuropean());
        co_return;
    }
    const auto mustAsk = std::make_shared<std::optional<bool>>();
    ConsentService::start({"AppLovin", "Pangle", "IronSource", "Chartboost", "Zunder Ads", CrashReports,
                           Analytics, Attribution},
                          [mustAsk](bool isUp, bool asks) { *mustAsk = isUp && asks; });
    const double due = Clock::time() + ServiceSeconds;
    co_await Wait::until([=] { return mustAsk->has_value() || Clock::time() > due; });
    if (mustAsk->value_or(false)) {
        Vimbel::Event("cmp_popup_ready_to_display", -1, Params::New().Set("shouldCollectConsent", "True"));
        const Completion<ConsentAnswer> answered;
        ConsentService::ask(
            [answered](const ConsentService::Result& result) { answered.set(result.answer); });
        const ConsentAnswer answer = co_await answered;
        Vimbel::Event("cmp_popup_dismissed", -1, Params::New().Set("user_interaction", int(answer)));
    }
    apply();
}

void VimbelUsercentricsManager::ShowSecondLayer() {
    ConsentService::askInDetail([this](const ConsentService::Result&) { apply(); });
}

void VimbelUsercentricsManager::apply() {
    if (ConsentService::isStarted()) {
        for (const DataConsent& consent : ConsentService::consents()) {
            if (consent.vendor == CrashReports)
                CrashlyticsConsent = consent.isGranted;
            else if (consent.vendor == Analytics)
                AnalyticsConsent = consent.isGranted;
            else if (consent.vendor == Attribution)
                AdjustConsent = consent.isGranted;
            else
                Telemetry::always(Vendor::Partner, consent.vendor, Json(consent.isGranted));
        }
        VimbelCore::SetTCString(ConsentService::text());
    }
    if (CrashlyticsConsent) VimbelFirebaseManager::SetCrashlyticsCollectionEnabled(*CrashlyticsConsent);
    if (AnalyticsConsent) {
        VimbelFirebaseManager::SetAnalyticsCollectionEnabled(*AnalyticsConsent);
        VimbelFirebaseManager::SetAnalyticsConsent(*AnalyticsConsent);
    }
    const bool tellsChoice =
        AdjustConsent && RemoteConfig::GetInstance().GetBool("consent_mode_v2_enabled", false);
    const bool maySee = !tellsChoice || *AdjustConsent;
    VimbelAdjustManager::SetTrackThirdPartySharing(isEuropean(), maySee, maySee);
}
