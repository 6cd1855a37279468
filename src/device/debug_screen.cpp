/*
 * Shows the console's log, facts, options and pages on a screen that one key opens and closes over
 * the game. update() goes through the frame's input and passes it to type() while a value is being
 * edited; taps go to open() or to a row's own handler. Both lead to fill(), which destroys all
 * rows and builds those of the chosen tab anew, so no pointer to a row may be used after it.
 */
#include "device/debug_screen.h"

#include "engine/canvas/user_input.h"
#include "engine/core/asset_library.h"
#include "engine/platform/window.h"
#include "engine/scene/world.h"

static constexpr int OpeningKey = '`';
static constexpr std::size_t MostLines = 60, LongestLine = 300;

// Nothing here clears it: opening and closing rely on the Ref turning false once its object is
// destroyed.
static Ref<DebugScreen> screen;

// It outlasts the game that it was opened over.
static void openOrClose() {
    Window::forgetAccent();  // on a German keyboard the opening key is a dead one
    if (screen) return screen->object().destroy();
    const auto made = AssetLibrary::load<Template>("DebugScreen");
    if (!made) return;
    screen = made->instantiate().get<DebugScreen>();
    World::moveToScene(screen->object(), *World::scenes().front());
}

void DebugScreen::update() {
    for (const InputEvent& event : UserInput::events()) {
        // Comes before the typing, so the key closes the screen even while a value is being
        // edited. The rest of the frame's events is skipped, as the screen they would go to has
        // just changed.
        if (event.kind == InputEvent::KeyDown && event.key == OpeningKey) return openOrClose();
        if (screen && screen->typing_) screen->type(event);
    }
}

bool DebugScreen::isOpen() { return bool(screen); }

void DebugScreen::whenCreated() {
    for (const Ref<PressButton>& tab : {LogTab, FactsTab, OptionsTab, SettingsTab})
        tab->clicked += [this](PressButton& tapped) { open(tapped); };
    Close->clicked += [this](PressButton&) { object().destroy(); };
    open(*LogTab);
}

void DebugScreen::open(PressButton& tab, std::string page) {
    chosen_ = &tab;
    page_ = std::move(page);
    fill();
    // Set here and not in fill(), so that a list which is refilled after a tap on an option keeps
    // its place.
    List->verticalPosition(1);
}

void DebugScreen::fill() {
    // Goes first, because it points to a text box in one of the rows destroyed below. Any
    // unfinished typing is dropped with it.
    typing_.reset();
    const std::vector<SceneObject*> old = List->Content->object().children();
    for (SceneObject* row : old) row->destroy();

    if (chosen_ == LogTab) addLog();
    if (chosen_ == FactsTab) addFacts();
    if (chosen_ == OptionsTab) addOptions(DebugConsole::options());
    if (chosen_ == SettingsTab) addPages();
}

// The latest line first.
void DebugScreen::addLog() {
    static constexpr const char* colors[] = {"#5b7f8c", "#17465c", "#d98a00", "#ff4d6d"};
    const auto& lines = DebugConsole::lines();
    std::string text;
    // The index is lowered before the second test: with 100 lines it runs from 99 down to 40,
    // where 100 - 40 is still 60, and stops at 39. Testing for 0 before lowering keeps an empty
    // log from wrapping around.
    for (std::size_t i = lines.size(); i-- > 0 && lines.size() - i <= MostLines;) {
        text += std::string("<color=") + colors[int(lines[i].level)] + ">" + lines[i].source + ": " +
                lines[i].text.substr(0, LongestLine) + "</color>\n";
    }
    addLines(text);
}

void DebugScreen::addFacts() {
    std::string text;
    for (const DebugFact& fact : DebugConsole::facts())
        text += fact.category + " · <b>" + fact.name + "</b>  " + fact.value + "\n";
    addLines(text);
}

void DebugScreen::addPages() {
    if (!page_.empty()) {
        addRow("‹ <b>" + page_ + "</b>").clicked += [this](PressButton&) { open(*SettingsTab); };
        // The page's function runs at each fill(), so its options are up to date after every tap.
        // at() finds the title, since the console never removes a page.
        return addOptions(DebugConsole::pages().at(page_)());
    }
    for (const auto& page : DebugConsole::pages()) {
        addRow(page.first, "›").clicked +=
            [this, title = page.first](PressButton&) { open(*SettingsTab, title); };
    }
}

void DebugScreen::addLines(const std::string& text) {
    Lines.instantiate(&List->Content->object()).text(text);
}

static TextBox& textIn(PressButton& row, std::string_view name) {
    return *row.object().child(name)->get<TextBox>();
}

static std::string inRed(const std::string& text) { return "<color=#a80030>" + text + "</color>"; }

// The name makes room for what stands below it.
static void writeBelowName(PressButton& row, const std::string& text) {
    TextBox &name = textIn(row, "Name"), &below = textIn(row, "Category");
    below.text(text);
    // If the lower text spans 4 to 20, the name's lower edge goes to 20, or to 4 when there is no
    // text and the name may fill the row.
    const float bottom = text.empty() ? below.rect().offsetMin().y : below.rect().offsetMax().y;
    name.rect().offsetMin({name.rect().offsetMin().x, bottom});
}

// What an option refuses, its row explains.
static bool isAccepted(PressButton& row, const std::function<void()>& change) {
    try {
        change();
        return true;
    } catch (const std::exception& refusal) {
        logWarning("DebugConsole", refusal.what());
        writeBelowName(row, inRed(refusal.what()));
        return false;
    }
}

PressButton& DebugScreen::addRow(const std::string& name, const std::string& value,
                                 const std::string& category) {
    PressButton& row = Option.instantiate(&List->Content->object());
    textIn(row, "Name").text(name);
    textIn(row, "Value").text(value);
    writeBelowName(row, category);
    return row;
}

void DebugScreen::addOptions(const std::vector<DebugOption>& options) {
    for (const DebugOption& option : options) {
        const std::string value = option.read ? option.read() : "";
        PressButton& row = addRow(option.name, value, option.category);
        // Keeps copies, because a page's options are a temporary list that is gone before the tap
        // comes.
        row.clicked += [this, option, value](PressButton& tapped) {
            // An option that can be written starts typing and never gets to its `act`. While
            // something is being typed, a tap on any row neither writes nor acts; it falls through
            // to fill(), which gives the typing up.
            if (option.write && !typing_) {
                typing_ = {option, &textIn(tapped, "Value"), value};
                return typing_->shown->text(value + "|");
            }
            // Without a refill after a refusal, as that would wipe the explanation from the row.
            if (option.act && !typing_ && !isAccepted(tapped, option.act)) return;
            fill();  // it may have changed any of the values
        };
    }
}

// Takes a whole UTF-8 character: for "é", bytes C3 A9, the loop drops A9 as a continuation byte
// and the last line drops C3. A plain "a" skips the loop.
static void eraseLastLetter(std::string& text) {
    while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
    if (!text.empty()) text.pop_back();
}

void DebugScreen::type(const InputEvent& event) {
    const int key = event.kind == InputEvent::KeyDown ? event.key : 0;
    // Must return here: once the value is accepted, typing_ is empty and the lines below would
    // have nothing to work on.
    if (key == Key::Enter) return finishTyping();
    if (key == Key::Backspace) eraseLastLetter(typing_->text);
    if (key == Key::Delete) typing_->text.clear();
    if (event.kind == InputEvent::Text) typing_->text += event.text;
    if (key || event.kind == InputEvent::Text) typing_->shown->text(typing_->text + "|");
}

// What is refused turns red and stays to be mended.
void DebugScreen::finishTyping() {
    const auto write = [this] { typing_->option.write(typing_->text); };
    if (isAccepted(*typing_->shown->object().getAbove<PressButton>(), write)) return fill();
    // typing_ stays, so the next key goes on with the same text and type() writes it without the
    // red. The bar at the end is just a cursor and never part of the value.
    typing_->shown->text(inRed(typing_->text + "|"));
}
