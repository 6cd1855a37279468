#include "publisher/settings_view.h"

#include "engine/delayed_call.h"
#include "engine/phone.h"
#include "publisher/consent.h"
#include "publisher/publisher_ids.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"
#include "publisher/vimbel_popup.h"

static constexpr float LoadingSeconds = 5, CopiedSeconds = 1.5f;

struct SettingsActionResponse : Record {
    std::string title = "Unknown Action", action;
    std::string payload;  // JSON that the kind of action understands
    FIELDS(Record, title, action, payload)
};
struct SettingsResponse : Record {
    std::vector<SettingsActionResponse> actions;
    FIELDS(Record, actions)
};
struct Pin : ComplianceBaseResponse {
    std::string data_request_text, data_request_url;
    FIELDS(ComplianceBaseResponse, data_request_text, data_request_url)
};

// Asks the server while the player sees that something goes on. Only a whole answer counts.
template <class T>
static Task<bool> askServer(std::string_view path, T& answer) {
    const Ref<VimbelPopup> loading = VimbelPopup::show({.text = "Loading..."});
    const auto close = [loading] {
        if (loading) loading->close();
    };
    callLater(nullptr, LoadingSeconds, close);
    BaseData request;
    VimbelCore::Instance()->fill(request);
    const ServerReply reply = co_await signedCall(publisherUrl(path), request);
    close();
    const bool isWhole = reply.status == 200 && reply.read(answer);
    if (!isWhole)
        co_await VimbelPopup::ask({.text = "An error occurred. Please try again.", .buttons = {"OK"}});
    co_return isWhole;
}

Task<> VimbelSettings::PinRequest() {
    if (!VimbelCore::Instance()) co_return;
    Pin pin;
    if (!co_await askServer("/v3/gdpr/pin", pin)) co_return;
    co_await VimbelPopup::ask({.text = pin.content,
                               .links = {{"{{terms}}", pin.terms_of_service_text, pin.terms_of_service_url},
                                         {"{{privacy}}", pin.privacy_policy_text, pin.privacy_policy_url},
                                         {"{{datarequest}}", pin.data_request_text, pin.data_request_url}},
                               .buttons = {"Go Back"}});
}

static Task<> changeAds(std::string payload, bool isCcpa) {
    ComplianceCcpaResponse words;
    if (!ServerReply{.text = std::move(payload)}.read(words)) co_return;
    VimbelComplianceManager& compliance = VimbelComplianceManager::Instance();
    const bool accepted = co_await compliance.askAboutAds(words);
    isCcpa ? compliance.SendCcpaStatus(accepted) : compliance.SendGdprAdConsentStatus(accepted);
}

static void act(VimbelPopup& view, const SettingsActionResponse& entry) {
    std::string kind = entry.action;
    for (char& c : kind) c = char(std::toupper(static_cast<unsigned char>(c)));
    if (kind == "URL") {
        guarded("Settings", [&] { Phone::open(Json::parse(entry.payload)["url"].asText()); });
    } else if (kind == "DATA_REQUEST") {
        view.close();
        VimbelSettings::PinRequest();
    } else if (kind == "CCPA" || kind == "GDPR_AD_CONSENT") {
        view.close();
        changeAds(entry.payload, kind == "CCPA");
    } else {
        VimbelLog::LogError("SETTINGS", "Unknown action type: " + entry.action);
    }
}

// Below the entries stand the partners' list, the player's id, which a tap copies, and the way out.
Task<> VimbelSettings::ShowSettingsView() {
    if (!VimbelCore::Instance()) co_return;
    SettingsResponse settings;
    if (!co_await askServer("/v3/settings", settings)) co_return;
    const std::string id = VimbelCore::Instance()->userId;
    PopupContent content;
    for (const SettingsActionResponse& entry : settings.actions) content.buttons.push_back(entry.title);
    const int entries = int(settings.actions.size()), partners = entries > 0 ? entries : -1;
    if (partners >= 0) content.buttons.push_back("Consent Settings");
    const int copies = id.empty() ? -1 : int(content.buttons.size());
    if (copies >= 0) content.buttons.push_back(id);
    content.strongButton = int(content.buttons.size());
    content.buttons.push_back("Close");

    const Ref<VimbelPopup> view = VimbelPopup::show(content);
    if (!view) co_return;
    view->chosen += [=, view = view.get()](int button) {
        if (button < entries) return act(*view, settings.actions[std::size_t(button)]);
        if (button == partners) return VimbelUsercentricsManager::Instance().ShowSecondLayer();
        if (button != copies) return view->close();
        Phone::clipboard(id);
        view->label(copies, "Copied!");
        callLater(view, CopiedSeconds, [=] { view->label(copies, id); });
    };
}
