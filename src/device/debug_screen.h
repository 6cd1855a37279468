// The debug console as developers see it. The key left of "1" opens and closes it.
#pragma once

#include "engine/controls.h"
#include "engine/scroll_area.h"
#include "engine/template.h"
#include "engine/text_box.h"

class DebugScreen final : public Behaviour {
public:
    Ref<PressButton> LogTab, FactsTab, OptionsTab, Close;
    Ref<ScrollArea> List;
    TemplateOf<TextBox> Lines;
    TemplateOf<PressButton> Option;
    FIELDS(Behaviour, LogTab, FactsTab, OptionsTab, Close, List, Lines, Option)

    static void update();

protected:
    void whenCreated() override;

private:
    void choose(PressButton& tab);
    void fill();
    void addLines(const std::string& text);
    void addOptions();

    Ref<PressButton> chosen_;
};
