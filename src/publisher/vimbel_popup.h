// The publisher's own questions, over everything that the game shows.
//
//     co_await VimbelPopup::ask(PopupType::Tos, {.text = terms, .buttons = {"Agree"}});
//
// Each kind comes in two looks, the game's and the phone's own, and the server says which one is used. One
// stands at a time; the next one waits, so that none goes unanswered. What is too long for the screen
// scrolls.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/controls.h"
#include "engine/canvas/scroll_area.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/text_links.h"
#include "engine/core/task.h"

enum class PopupType {
    ForceUpdate,
    Blocked,
    Ccpa,
    Gdpr,
    Vppa,
    Tos,
    Pin,
    Loading,
    Error,
    Settings,
    NetworkOffline,
    Social,  // always in the game's look
    Notice   // always in the phone's
};

struct PopupUIConfig {
    // Whether it has the game's look. The remote "popup_ui_config" is read once a run.
    static bool UseNewPopupSystem(PopupType type);
};

struct HyperlinkData {
    std::string mask;  // what stands for it in the text, such as "{{terms}}"
    std::string text, url;
};

struct HyperlinkUtils {
    static std::string ProcessHyperlinks(std::string content, const std::vector<HyperlinkData>& hyperlinks);
    static std::string CleanText(std::string rawText);  // servers indent their texts
    static void OpenURL(const std::string& url);
};

// "Publisher.<name>" in the player's language, also before the game has chosen it.
std::string publisherText(std::string_view name);

struct PopupEntry {
    std::string label;
    std::function<void()> act;
    bool closes = false;
};

// What is empty isn't shown.
struct PopupContent {
    std::string title, text, warning;
    std::vector<HyperlinkData> links;
    std::vector<PopupEntry> entries;
    std::string tick;                  // beside a switch that is on at first
    std::vector<std::string> buttons;  // the first is the strong one
    std::string idLabel, id;           // a tap copies the id
    bool canBeDismissed = false;       // by a cross and the back key
    std::optional<PopupType> lookOf;   // another kind, whose look this one follows

    std::function<void(int button)> pressed;  // with this, buttons leave the popup where it is
    std::function<bool()> isOver;             // then it goes by itself
};

struct PopupAnswer {
    static constexpr int None = -1;
    int button = None;
    bool isTicked = false;
};

class VimbelPopup final : public Behaviour {
public:
    // Ends when the popup has gone.
    static Task<PopupAnswer> ask(PopupType type, PopupContent content);
    static bool isShown();

    float maxScreenHeightRatio = 0.9f;
    float Overhang = 0;  // how far the icon rises above the panel
    Ref<UiRect> Panel, Spinner;
    Ref<ScrollArea> Body;
    Ref<TextBox> Title, Text, Warning, TickLabel, IdText, CopyFeedback;
    Ref<TextLinks> Links;
    Ref<TickBox> Tick;
    Ref<PressButton> CloseButton, IdButton;
    Ref<PressButton> Entry, StrongButton, QuietButton;  // copied for each that is needed
    FIELDS(Behaviour, maxScreenHeightRatio, Overhang, Panel, Spinner, Body, Title, Text, Warning, TickLabel,
           IdText, CopyFeedback, Links, Tick, CloseButton, IdButton, Entry, StrongButton, QuietButton)

protected:
    void eachStep() override;

private:
    void fill();
    void addButtons();
    void fitHeight();
    void arrive();
    void copyId(PressButton&);
    void press(int button);
    void close(int button);

    PopupType type_ = PopupType::Notice;
    PopupContent content_;
    Completion<PopupAnswer> answer_;
};
