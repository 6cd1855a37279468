/*
 * Shows one web sheet at a time, held in `shown`. Opening it loads a template, sets the last path
 * and the callback, then visits the address; a followed link comes back through the same visit.
 * The answer's body is cut down to words, headings and link markup for the text box. Closing
 * clears `shown`, notes the frame and tells the callback the reason.
 */
#include "device/web_view.h"

#include "device/device.h"
#include "engine/base/clock.h"
#include "engine/canvas/user_input.h"
#include "engine/core/asset_library.h"
#include "engine/scene/template.h"

static constexpr double PatienceSeconds = 30;

static Ref<WebView> shown;
static std::int64_t closedInFrame = -1;

// Takes the text up to the mark, and drops the mark.
static std::string_view takeUntil(std::string_view& text, std::string_view mark) {
    // When the mark is missing, `find` gives npos, so the whole rest is taken; the minimum below
    // then keeps the removal within the text.
    const std::string_view taken = text.substr(0, text.find(mark));
    text.remove_prefix(std::min(taken.size() + mark.size(), text.size()));
    return taken;
}

static void appendWords(std::string& text, std::string_view words) {
    for (const char c : words) {
        // Runs of white space shrink to one space, even across tags, because the check looks at
        // the end of the text built so far. The cast matters for bytes above 127, which `isspace`
        // may not be given as negative numbers.
        if (!std::isspace(static_cast<unsigned char>(c)))
            text += c;
        else if (!text.empty() && text.back() != ' ' && text.back() != '\n')
            text += ' ';
    }
}

// A link holds no other links.
static std::string readable(std::string_view page, bool isInLink = false) {
    std::string text;
    while (!page.empty()) {
        appendWords(text, takeUntil(page, "<"));
        std::string_view tag = takeUntil(page, ">");
        const std::string name(takeUntil(tag, " "));
        if (name == "head" || name == "script" || name == "style") takeUntil(page, "</" + name + ">");
        if (name == "h1") text += "<size=150%>";
        if (name == "/h1") text += "</size>";
        if (name == "/h1" || name == "/p") text += "\n\n";
        if (name == "br") text += '\n';
        if (name != "a" || isInLink) continue;
        takeUntil(tag, "href=\"");
        // The two cuts work on different views, tag and page, so the order in which the arguments
        // are evaluated doesn't matter.
        text += TextLinks::markup(takeUntil(tag, "\""), readable(takeUntil(page, "</a>"), true));
    }
    return text;
}

void WebView::open(const std::string& address, std::string lastPath, WhenClosed whenClosed) {
    if (shown) shown->close("user_closed");
    shown = TemplateOf<WebView>(AssetLibrary::load<Template>("WebView")).instantiate().get<WebView>();
    shown->lastPath_ = std::move(lastPath);
    shown->whenClosed_ = std::move(whenClosed);
    shown->visit(address);
}

// The key that has just closed it is not for the game either.
bool WebView::isOpen() { return shown || closedInFrame == Clock::frame(); }

void WebView::whenCreated() {
    Links->followed += {this, &WebView::visit};
    CloseButton->clicked += [this](PressButton&) { close("user_closed"); };
}

void WebView::eachStep() {
    if (UserInput::backPressed()) close("user_closed");
}

// The last page is asked for like any other, since that may be what finishes the business.
void WebView::visit(const std::string& link) {
    const std::string address = link.starts_with('/') ? origin_ + link : link;
    if (!address.starts_with("https://") && !address.starts_with("http://"))
        return Page->text(Device::translated("This page can't be opened."));
    const std::size_t host = address.find("//") + 2;
    origin_ = address.substr(0, address.find('/', host));
    const bool isLast = address.substr(0, address.find('?')) == origin_ + lastPath_;
    Address->text(origin_.substr(host));
    Page->text("…");
    call_ = HttpCall({.url = address, .timeout = PatienceSeconds}, [this, isLast](const HttpAnswer& answer) {
        if (answer.isSuccess() && isLast) return close("completed");
        Page->text(answer.isSuccess() ? readable(answer.body)
                                      : Device::translated("This page can't be reached."));
    });
}

void WebView::close(const std::string& reason) {
    if (shown != this) return;
    // Cleared before the callback runs, so a second close returns early and the callback may open
    // a new sheet.
    shown = nullptr;
    closedInFrame = Clock::frame();
    object().destroy();
    whenClosed_(reason);
}
