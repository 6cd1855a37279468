// The debug console as developers see it. The key left of "1" opens and closes it.
//
// A tap on a value that can be written lets the keyboard add to it. Delete empties the value, Enter sets it,
// and any other tap leaves it as it was.
#pragma once

#include "device/debug_console.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/scroll_area.h"
#include "engine/canvas/text_box.h"
#include "engine/scene/template.h"

struct InputEvent;

class DebugScreen final : public Behaviour {
public:
    Ref<PressButton> LogTab, FactsTab, OptionsTab, SettingsTab, Close;
    Ref<ScrollArea> List;
    TemplateOf<TextBox> Lines;
    TemplateOf<PressButton> Option;
    FIELDS(Behaviour, LogTab, FactsTab, OptionsTab, SettingsTab, Close, List, Lines, Option)

    static void update();
    static bool isOpen();  // and takes what is typed

protected:
    void whenCreated() override;

private:
    struct Typing {
        DebugOption option;
        Ref<TextBox> shown;
        std::string text;
    };

    void open(PressButton& tab, std::string page = {});
    void fill();
    void addLog();
    void addFacts();
    void addPages();
    void addLines(const std::string& text);
    PressButton& addRow(const std::string& name, const std::string& value = {},
                        const std::string& category = {});
    void addOptions(const std::vector<DebugOption>& options);
    void type(const InputEvent& event);
    void finishTyping();

    Ref<PressButton> chosen_;
    std::string page_;  // none: the list of all pages
    std::optional<Typing> typing_;
};
