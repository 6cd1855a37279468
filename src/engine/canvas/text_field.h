// One line that the player can type into, made for short texts such as names.
//
// A tap or activate() gives it the keyboard and selects all of it, so the first key replaces what was there.
// After that, typing goes on at the end. Enter submits, and a touch elsewhere takes the keyboard away.
#pragma once

#include "engine/canvas/controls.h"
#include "engine/canvas/text_box.h"

class TextField final : public Control, public PointerClickHandler {
public:
    Ref<TextBox> Label;  // aligned to the left
    Ref<Picture> Caret;  // anchored at the label's left edge; it also marks the selection
    FIELDS(Control, Label, Caret)

    Event<const std::string&> changed, submitted;

    const std::string& text() const { return Label->text(); }
    // Raises `changed` when it differs, so a handler that writes a corrected text back is called once more.
    void text(std::string text);

    void activate();
    void deactivate();

    void OnPointerClick(const PointerEvent& event) override;
    bool hears() const override { return answers(); }

protected:
    void whenEnabled() override { showCaret(); }
    void whenDisabled() override { deactivate(); }
    void eachStep() override;

private:
    void type(std::string_view letters);
    void erase();
    void showCaret();

    bool isActivated_ = false, isSelected_ = false;
};

// The first so many characters of a text in UTF-8.
std::string firstCharacters(std::string_view text, std::size_t count);
