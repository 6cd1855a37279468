// The publisher's own questions, over everything that the game shows.
//
//     const int choice = co_await VimbelPopup::ask({.text = terms, .buttons = {"Agree", "Not now"}});
//
// One stands at a time; the next one waits, so that none goes unanswered. Pages that the text speaks of get
// buttons of their own, which leave the question where it is.
#pragma once

#include <string>
#include <vector>

#include "engine/behaviour.h"
#include "engine/controls.h"
#include "engine/task.h"
#include "engine/text_box.h"

struct PopupLink {
    std::string mask;  // what stands for it in the text, such as "{{terms}}"
    std::string text, url;
};

struct PopupContent {
    std::string text = {};
    std::vector<PopupLink> links = {};
    std::vector<std::string> buttons = {};
    int strongButton = 0;
};

class VimbelPopup final : public Behaviour {
public:
    // The number of the button that the player chose.
    static Task<int> ask(PopupContent content);
    // Stays until it is closed, whatever is pressed. None when another one is there.
    static Ref<VimbelPopup> show(const PopupContent& content);
    void close();

    Event<int> chosen;
    void label(int button, std::string text);

    Ref<TextBox> Content;
    Ref<PressButton> StrongButton, QuietButton, LinkButton;  // copied for each that is needed
    FIELDS(Behaviour, Content, StrongButton, QuietButton, LinkButton)

private:
    PressButton& add(const PressButton& pattern, const std::string& label);
    void fill(const PopupContent& content);

    std::vector<Ref<PressButton>> buttons_;
};
