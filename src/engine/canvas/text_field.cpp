/*
 * Edits one line at its end, keeping the text in Label. While activated, eachStep() passes the
 * frame's input to type() and erase(), which both go through text() and so raise `changed` for
 * real differences. isSelected_ makes the next key replace everything, and showCaret() must follow
 * each change of text or state.
 */
#include "engine/canvas/text_field.h"

#include "engine/canvas/user_input.h"
#include "engine/platform/window.h"

static bool beginsCharacter(char byte) { return (byte & 0xC0) != 0x80; }

std::string firstCharacters(std::string_view text, std::size_t count) {
    std::size_t end = 0;
    for (; end < text.size(); ++end) {
        // Asking for 1 character of "é!" passes both bytes of é and stops at the next beginning,
        // so no character is split.
        if (beginsCharacter(text[end]) && count-- == 0) break;
    }
    return std::string(text.substr(0, end));
}

void TextField::text(std::string text) {
    if (text == Label->text()) return;
    Label->text(text);
    showCaret();
    changed(text);
}

void TextField::activate() {
    isActivated_ = isSelected_ = true;
    Window::showKeyboard(true);
    showCaret();
}

void TextField::deactivate() {
    // A second call does nothing, so a field without the keyboard doesn't hide it from another
    // when disabled.
    if (!std::exchange(isActivated_, false)) return;
    Window::showKeyboard(false);
    showCaret();
}

void TextField::OnPointerClick(const PointerEvent&) {
    if (answers()) activate();
}

void TextField::eachStep() {
    for (const InputEvent& event : UserInput::events()) {
        if (!isActivated_) return;
        const bool isKey = event.kind == InputEvent::KeyDown;
        if (event.kind == InputEvent::Text) {
            type(event.text);
        } else if (isKey && event.key == Key::Backspace) {
            erase();
        } else if (isKey && (event.key == Key::Right || event.key == Key::End)) {
            isSelected_ = false;
            showCaret();
        } else if (isKey && event.key == Key::Enter) {
            // Comes before `submitted`, so a handler may activate the field again.
            deactivate();
            submitted(std::string(text()));
        } else if (event.kind == InputEvent::PointerDown && !UserInput::released() &&
                   !rect().contains(event.position)) {
            deactivate();
        }
    }
}

// Labels read "<" as the beginning of a tag, so it can't be typed.
void TextField::type(std::string_view letters) {
    std::string typed = std::exchange(isSelected_, false) ? "" : text();
    for (const char byte : letters) {
        if (std::uint8_t(byte) >= ' ' && byte != '<') typed += byte;
    }
    text(std::move(typed));
    showCaret();
}

void TextField::erase() {
    const auto characters = std::size_t(std::ranges::count_if(text(), beginsCharacter));
    // The test for 0 keeps the unsigned count from wrapping at characters - 1.
    const bool erasesAll = std::exchange(isSelected_, false) || characters == 0;
    text(firstCharacters(text(), erasesAll ? 0 : characters - 1));
    showCaret();
}

void TextField::showCaret() {
    constexpr float Thickness = 4;
    Caret->enabled(isActivated_);
    if (!isActivated_) return;
    // The label may be shown smaller than its set size: 200 wide at size 40, shown at 30, ends at
    // 150.
    const float end = text().empty() ? 0 : Label->preferredSize().x * Label->shownSize() / Label->size();
    const float begin = isSelected_ ? 0 : end;
    UiRect& mark = Caret->rect();
    mark.offsetMin({begin, mark.offsetMin().y});
    mark.offsetMax({end + Thickness, mark.offsetMax().y});
    Caret->alpha(isSelected_ ? 0.3f : 1);
}
