#include "publisher/settings_view.h"

#include "publisher/consent.h"
#include "publisher/publisher_ids.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

static constexpr float LoadingSeconds = 5;
static constexpr std::string_view Tag = "SETTINGSPopup";

struct SettingsActionResponse : Record {
    std::string title = "Unknown Action", action;
    std::string payload;  // JSON that the kind of action understands
    FIELDS(Record, title, action, payload)
};
struct SettingsResponse : Record {
    std::vector<SettingsActionResponse> actions;
    FIELDS(Record, actions)
};
struct URLPayload : Record {
    std::string url;
    FIELDS(Record, url)
};
struct Pin : ComplianceBaseResponse {
    std::string data_request_text, data_request_url;
    FIELDS(ComplianceBaseResponse, data_request_text, data_request_url)
};

// Asks the server while the player sees that something goes on. Only a whole answer counts, and only that to
// the latest question: the player may ask again when the server is slow.
static Task<bool> askServer(std::string_view path, Record& answer, std::optional<PopupType> look = {}) {
    static int questions = 0;
    const int question = ++questions;
    BaseData request;
    VimbelCore::Instance()->fill(request);
    const Task<ServerReply> call = signedCall(publisherUrl(path), request);
    const double due = Clock::unscaledTime() + LoadingSeconds;  // the game's time may be stopped meanwhile
    const auto isOver = [=] { return call.isDone() || Clock::unscaledTime() > due; };
    co_await VimbelPopup::ask(PopupType::Loading,
                              {.text = publisherText("Loading"), .lookOf = look, .isOver = isOver});
    const ServerReply reply = co_await call;
    if (question != questions) co_return false;
    if (reply.status == 200 && reply.read(answer)) co_return true;
    VimbelLog::LogError(Tag, format("Settings Error: {0} {1}", reply.status, reply.error));
    // Whoever asked a silent server has gone on long before it is given up.
    if (reply.status == 0 && Clock::unscaledTime() > due) co_return false;
    // The player may be in a level by now, so the message says what has failed.
    co_await VimbelPopup::ask(PopupType::Error, {.title = publisherText("Settings"),
                                                 .text = publisherText("Error"),
                                                 .buttons = {publisherText("Ok")},
                                                 .lookOf = look});
    co_return false;
}

Task<> VimbelSettings::PinRequest() {
    Pin pin;
    if (!VimbelCore::Instance() || !co_await askServer("/v3/gdpr/pin", pin)) co_return;
    co_await VimbelPopup::ask(PopupType::Pin,
                              {.text = pin.content,
                               .links = {{"{{privacy}}", pin.privacy_policy_text, pin.privacy_policy_url},
                                         {"{{terms}}", pin.terms_of_service_text, pin.terms_of_service_url},
                                         {"{{datarequest}}", pin.data_request_text, pin.data_request_url}},
                               .buttons = {publisherText("GoBack")}});
}

// One that makes no sense is shown all the same, and does nothing.
static PopupEntry entryOf(const SettingsActionResponse& action) {
    const std::string kind = lowerCase(action.action);
    const Json payload = parseLeniently(action.payload);
    const auto senseless = [&](std::string fault) {
        return PopupEntry{action.title, [fault] { VimbelLog::LogError(Tag, fault); }};
    };
    if (kind == "data_request") return {action.title, VimbelSettings::PinRequest, true};
    if (kind == "url") {
        URLPayload page;
        if (!readLeniently(payload, page) || page.url.empty()) return senseless("URL payload is invalid");
        return {action.title, [page] { HyperlinkUtils::OpenURL(page.url); }};
    }
    if (kind == "ccpa" || kind == "gdpr_ad_consent") {
        ComplianceCcpaResponse words;
        if (!readLeniently(payload, words)) return senseless("Failed to parse PersonalizedAds payload");
        const auto show =
            kind == "ccpa" ? &VimbelComplianceManager::ShowCcpa : &VimbelComplianceManager::ShowGdprAdConsent;
        return {action.title,
                [=] { (VimbelComplianceManager::Instance().*show)(words, PopupType::Settings); }, true};
    }
    if (kind == "custom_popup") return senseless("Custom popup action triggered - not implemented");
    return senseless(kind.empty() ? "Action type is null or empty" : "Unknown action type: " + action.action);
}

// A build without a publisher has nobody to ask, and the player may change the consents all the same.
Task<> VimbelSettings::ShowSettingsView() {
    SettingsResponse settings;
    const bool hasServer = !publisherIds().ProductionHost.empty();
    if (!VimbelCore::Instance()) co_return;
    if (hasServer && !co_await askServer("/v3/settings", settings, PopupType::Settings)) co_return;
    PopupContent content{
        .title = publisherText("Settings"), .id = VimbelCore::Instance()->userId, .canBeDismissed = true};
    for (const SettingsActionResponse& action : settings.actions) content.entries.push_back(entryOf(action));
    if (!content.entries.empty() || !hasServer)
        content.entries.push_back({publisherText("ConsentSettings"),
                                   [] { VimbelUsercentricsManager::Instance().ShowSecondLayer(); }});
    co_await VimbelPopup::ask(PopupType::Settings, std::move(content));
}
