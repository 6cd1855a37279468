/*
 * Shows the publisher's popups one at a time. A call of ask() waits until no popup stands, picks a
 * template by kind and look, fills it from the content and then waits for the answer. The pointer
 * to the standing popup is shared by all calls: ask() sets it and close() clears it, which lets
 * the next one in. Taps, the back key and isOver end in close(), except where the content handles
 * its buttons itself.
 */
#include "publisher/vimbel_popup.h"

#include "engine/canvas/ui_group.h"
#include "engine/canvas/user_input.h"
#include "engine/core/asset_library.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "engine/scene/template.h"
#include "framework/config/remote_config.h"
#include "framework/helpers/text_helpers.h"
#include "framework/helpers/text_list.h"
#include "framework/text/localization.h"
#include "publisher/vimbel_log.h"

static constexpr float CopiedSeconds = 1.5f;
static constexpr const char* NativeDialog = "NativeDialog";

// --- looks ---

struct PopupKind {
    // Null where the server has no say; UseNewPopupSystem then decides by the kind alone.
    const char* setting;  // its member of "popup_ui_config"
    const char* drawn;    // its template in the game's look
    const char* tag;      // in the log
};
// Indexed by the number of the PopupType, so the rows must keep the order of that enum: Tos is 5
// and finds "tos". A new kind needs its row at the same place.
static constexpr PopupKind Kinds[] = {
    {"force_update", "VimbelUI/ForceUpdate/UpdatePopup", "UpdatePopup"},
    {"blocked", "VimbelUI/BLOCKED/BLOCKEDPopup", "BLOCKEDPopup"},
    {"ccpa", "VimbelUI/PersonalizedAds/PersonalizedAdsPopup", "PersonalizedAdsPopup"},
    {"gdpr", "PersonalizedAdsPopup", "PersonalizedAdsPopup"},
    {"vppa", "VimbelUI/VPPA/VPPAPopup", "TOSPopup"},
    {"tos", "VimbelUI/TOS/TOSPopup", "TOSPopup"},
    {"pin", "VimbelUI/PIN/PINPopup", "PINPopup"},
    {"loading", "VimbelUI/Loading/LoadingPopup", "LoadingPopup"},
    {"error", "VimbelUI/Error/ErrorPopup", "ErrorPopup"},
    {"settings", "VimbelUI/Settings/SettingsPopup", "SETTINGSPopup"},
    {"network_offline", "VimbelUI/NetworkOffline/NetworkOfflinePopup", "NetworkOfflinePopup"},
    {nullptr, "VimbelUI/Social/SocialPopup", "SocialPopup"},
    {nullptr, NativeDialog, NativeDialog},
};
static const PopupKind& kindOf(PopupType type) { return Kinds[int(type)]; }

// Text that is empty, broken or anything but a JSON object gives the default, in which
// force_update alone has the game's look.
static Json readLooks() {
    const std::string remote = RemoteConfig::GetInstance().Get("popup_ui_config", "");
    try {
        const Json looks = remote.empty() ? Json() : Json::parse(remote);
        if (looks.isObject()) return looks;
    } catch (const JsonError& fault) {
        VimbelLog::LogError("PopupUIConfig", std::string("Error parsing popup_ui_config: ") + fault.what());
    }
    return Json::object({{"force_update", true}});
}

bool PopupUIConfig::UseNewPopupSystem(PopupType type) {
    // Filled by the first call and kept, so a remote value that arrives later in the run changes
    // nothing.
    static const Json looks = readLooks();
    const char* setting = kindOf(type).setting;
    return setting ? looks[setting].asBool() : type == PopupType::Social;
}

// The start waits for answers, so a look that can't be had gives way to the other one.
static TemplateOf<VimbelPopup> templateOf(PopupType type, PopupType look) {
    // The type names the game's template, while the look only decides which of the two is tried
    // first. For a Notice both are the native dialog.
    const char *wanted = kindOf(type).drawn, *other = NativeDialog;
    if (!PopupUIConfig::UseNewPopupSystem(look)) std::swap(wanted, other);
    const auto asset = AssetLibrary::load<Template>(wanted);
    // A template without a VimbelPopup on it is as useless as a missing one, since ask() fills
    // that component.
    if (asset && asset->get<VimbelPopup>()) return asset;
    logError("VimbelPopupManager", format("Failed to load popup prefab: {0}", wanted));
    return AssetLibrary::load<Template>(other);
}

// --- texts ---

std::string HyperlinkUtils::ProcessHyperlinks(std::string content,
                                              const std::vector<HyperlinkData>& hyperlinks) {
    // Compared before each replacement, so the text can pass this length by the last link put in,
    // but a mask repeated many times can't swell it without end.
    constexpr std::size_t LongestContent = 100'000;
    for (const auto& [mask, text, url] : hyperlinks) {
        // An empty mask would match at every position.
        if (mask.empty() || url.empty()) continue;
        const std::string link = TextLinks::markup(url, text);
        // The search goes on behind the link just put in. A mask that occurs within its own link
        // is therefore not replaced again.
        for (std::size_t at = 0;
             content.size() < LongestContent && (at = content.find(mask, at)) != content.npos;
             at += link.size())
            content.replace(at, mask.size(), link);
    }
    return content;
}

std::string HyperlinkUtils::CleanText(std::string rawText) {
    // Tabs go everywhere, also between words: "a\tb" becomes "ab". The trimming below works line
    // by line, so line breaks and empty lines stay.
    std::erase(rawText, '\t');
    std::vector<std::string> lines = splitAt('\n', rawText);
    for (std::string& line : lines) line = std::string(trimmed(line));
    return joined(lines, "\n");
}

void HyperlinkUtils::OpenURL(const std::string& url) {
    VimbelLog::Log("HyperlinkUtils", "Opening URL: " + url);
    Phone::open(url);
}

std::string publisherText(std::string_view name) {
    const std::string key = "Publisher." + std::string(name);
    // Before the game has chosen a language, the tables are loaded directly: the phone's language
    // if there is a table for it, else "base".
    if (LocalizationService::Instance().current()) return Localization::find(key);
    const std::string_view language =
        AssetLibrary::exists("TextTable", Phone::language()) ? Phone::language() : "base";
    return Localization(AssetLibrary::load<TextTable>("base"), AssetLibrary::load<TextTable>(language))[key];
}

// --- the popup ---

static Ref<VimbelPopup> current;
static std::int64_t closedInFrame = -1;

// The key that has just closed one is not for the game either.
bool VimbelPopup::isShown() { return current || closedInFrame == Clock::frame(); }

Task<PopupAnswer> VimbelPopup::ask(PopupType type, PopupContent content) {
    while (current) co_await Wait::frame();
    // Asked only after the wait, because the reason for this popup may have passed while another
    // one stood. The caller then gets None and nothing is shown.
    if (content.isOver && content.isOver()) co_return PopupAnswer();
    VimbelPopup& popup = templateOf(type, content.lookOf.value_or(type)).instantiate();
    // Nothing is awaited between the end of the loop above and this line, so of several calls
    // waiting for the same popup to go, one takes the place and the others find it taken.
    current = &popup;
    popup.type_ = type;
    popup.content_ = std::move(content);
    popup.fill();
    popup.addButtons();
    // Measures the panel, so the texts and buttons must be in by now.
    popup.fitHeight();
    popup.arrive();
    VimbelLog::Log("VimbelPopupManager", "✓ Popup shown: " + popup.object().name());
    co_return co_await popup.answer_.task();
}

// A label without text is switched off as a whole object.
static void show(TextBox& label, std::string text) {
    label.object().active(!text.empty());
    label.text(std::move(text));
}

void VimbelPopup::fill() {
    show(*Title, content_.title);
    // Links go in before the cleaning, so CleanText works on their texts too.
    show(*Text, HyperlinkUtils::CleanText(HyperlinkUtils::ProcessHyperlinks(content_.text, content_.links)));
    show(*Warning, content_.warning);
    Links->followed += HyperlinkUtils::OpenURL;
    Spinner->object().active(type_ == PopupType::Loading);
    Tick->object().active(!content_.tick.empty());
    TickLabel->text(content_.tick);
    IdButton->object().active(!content_.id.empty());
    IdButton->clicked += {this, &VimbelPopup::copyId};
    IdText->text(content_.idLabel + content_.id);
    CloseButton->object().active(content_.canBeDismissed);
    CloseButton->clicked += [this](PressButton&) { close(PopupAnswer::None); };
}

static PressButton& add(const PressButton& pattern, const std::string& label) {
    PressButton& button = copyOf(pattern, pattern.object().parent());
    button.object().active(true);
    button.object().getBelow<TextBox>()->text(label);
    return button;
}

void VimbelPopup::addButtons() {
    for (const PopupEntry& entry : content_.entries) {
        // The handler keeps a reference into content_, so the entries must not be changed once the
        // buttons are made.
        add(*Entry, entry.label).clicked += [this, &entry](PressButton&) {
            // Closing comes first, so a popup that the act asks for finds the place free.
            if (entry.closes) close(PopupAnswer::None);
            entry.act();
        };
    }
    for (int i = 0; i < int(content_.buttons.size()); ++i) {
        const std::string& label = content_.buttons[std::size_t(i)];
        // The first button is there even without a label and then says "Ok". Later ones without a
        // label are left out but keep their number: {"Yes", "", "No"} gives buttons 0 and 2.
        if (i > 0 && label.empty()) continue;
        add(i == 0 ? *StrongButton : *QuietButton, label.empty() ? publisherText("Ok") : label).clicked +=
            [this, i](PressButton&) { press(i); };
    }
    IdButton->object().makeLastSibling();
}

// The body takes what it needs of the room that the rest leaves.
void VimbelPopup::fitHeight() {
    UiRect& body = Body->rect();
    // The rest is the panel without its body. With a panel of 900, a body of 400, a screen of
    // 2000, a ratio of 0.9 and an overhang of 100, the rest is 500 and the room 1800 - 100 - 500 =
    // 1200. Content of 1500 gets 1200 and a scroll bar, content of 300 gets 300 and none.
    const float needed = Body->Content->size().y, rest = Panel->size().y - body.size().y;
    const float room = rect().size().y * maxScreenHeightRatio - Overhang - rest;
    body.size({body.size().x, std::min(needed, room)});
    Body->VerticalBar->object().active(needed > room);
    // Half the overhang makes up for the icon that rises above the panel.
    Panel->anchoredPosition({0, -Overhang / 2});
}

void VimbelPopup::arrive() {
    Tween::scale(Panel, 1.0f, 0.25f).from(One * 0.85f).ease(Ease::OutBack).realTime();
    Tween::fade(*Panel->get<UiGroup>(), 1, 0.12f).from(0.0).realTime();
}

void VimbelPopup::eachStep() {
    const bool isDismissed = content_.canBeDismissed && UserInput::backPressed();
    if (isDismissed || (content_.isOver && content_.isOver())) close(PopupAnswer::None);
}

void VimbelPopup::copyId(PressButton&) {
    Phone::clipboard(content_.id);
    show(*CopyFeedback, publisherText("Copied"));
    callLater(this, CopiedSeconds, [this] { CopyFeedback->object().active(false); }).realTime();
}

void VimbelPopup::press(int button) {
    // With a handler of its own the popup stays after a press. It then goes through isOver, a
    // dismissal or an entry that closes.
    if (content_.pressed) return content_.pressed(button);
    close(button);
}

void VimbelPopup::close(int button) {
    // A second call, such as a tap in the same frame as the back key, finds the answer given and
    // ends here.
    if (!answer_.set(PopupAnswer{button, Tick->isOn()})) return;
    VimbelLog::Log(kindOf(type_).tag, "Closing");
    current = nullptr;
    closedInFrame = Clock::frame();
    object().destroy();
}
