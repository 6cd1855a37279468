#include "device/debug_screen.h"

#include <algorithm>

#include "device/debug_console.h"
#include "engine/asset_library.h"
#include "engine/user_input.h"

static constexpr int OpeningKey = '`';

static Ref<DebugScreen> screen;

void DebugScreen::update() {
    const auto& events = UserInput::events();
    const bool isCalled = std::any_of(events.begin(), events.end(), [](const InputEvent& event) {
        return event.kind == InputEvent::KeyDown && event.key == OpeningKey;
    });
    if (!isCalled) return;
    if (screen)
        screen->object().destroy();
    else if (const auto made = AssetLibrary::load<Template>("DebugScreen"))
        screen = made->instantiate().get<DebugScreen>();
}

void DebugScreen::whenCreated() {
    for (const Ref<PressButton>& tab : {LogTab, FactsTab, OptionsTab})
        tab->clicked += {this, &DebugScreen::choose};
    Close->clicked += [this](PressButton&) { object().destroy(); };
    choose(*LogTab);
}

void DebugScreen::choose(PressButton& tab) {
    chosen_ = &tab;
    fill();
}

void DebugScreen::fill() {
    const std::vector<SceneObject*> old = List->Content->object().children();
    for (SceneObject* row : old) row->destroy();

    std::string text;
    if (chosen_ == LogTab) {
        static constexpr const char* colors[] = {"#5b7f8c", "#17465c", "#d98a00", "#ff4d6d"};
        const auto& lines = DebugConsole::lines();
        for (std::size_t i = lines.size(); i-- > 0 && lines.size() - i <= 60;) {
            text += std::string("<color=") + colors[int(lines[i].level)] + ">" + lines[i].source + ": " +
                    lines[i].text + "</color>\n";
        }
    } else if (chosen_ == FactsTab) {
        for (const DebugFact& fact : DebugConsole::facts())
            text += fact.category + " · <b>" + fact.name + "</b>  " + fact.value + "\n";
    }
    if (!text.empty()) addLines(text);
    if (chosen_ == OptionsTab) addOptions();
    List->verticalPosition(1);
}

void DebugScreen::addLines(const std::string& text) {
    Lines.instantiate(&List->Content->object()).text(text);
}

void DebugScreen::addOptions() {
    for (const DebugOption& option : DebugConsole::options()) {
        PressButton& button = Option.instantiate(&List->Content->object());
        const std::string value = option.read ? ": " + option.read() : "";
        button.object().getBelow<TextBox>()->text(option.category + " · " + option.name + value);
        button.clicked += [this, act = option.act](PressButton&) {
            if (act) act();
            fill();  // it may have changed any of the values
        };
    }
}
