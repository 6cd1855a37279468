#include "publisher/vimbel_popup.h"

#include "engine/asset_library.h"
#include "engine/phone.h"
#include "engine/template.h"
#include "publisher/records.h"

static constexpr std::string_view LinkColor = "#4A9EFF";

static Ref<VimbelPopup> current;

// Servers indent their texts.
static std::string withoutMargins(const std::string& text) {
    std::string result;
    for (const std::string& line : splitAt('\n', text)) {
        const std::size_t first = line.find_first_not_of(" \t\r"), last = line.find_last_not_of(" \t\r");
        if (!result.empty()) result += '\n';
        if (first != line.npos) result += line.substr(first, last - first + 1);
    }
    return result;
}

static std::string withLinks(std::string text, const std::vector<PopupLink>& links) {
    for (const auto& [mask, name, url] : links) {
        const std::string shown = url.empty() ? name : format("<color={0}>{1}</color>", LinkColor, name);
        for (std::size_t at = 0; (at = text.find(mask, at)) != text.npos; at += shown.size())
            text.replace(at, mask.size(), shown);
    }
    return text;
}

Ref<VimbelPopup> VimbelPopup::show(const PopupContent& content) {
    const auto asset = current ? nullptr : AssetLibrary::load<Template>("VimbelPopup");
    if (!asset) return nullptr;
    current = asset->instantiate().get<VimbelPopup>();
    current->fill(content);
    return current;
}

Task<int> VimbelPopup::ask(PopupContent content) {
    co_await Wait::until([] { return !current; });
    const Ref<VimbelPopup> popup = show(content);
    const Completion<int> choice;
    popup->chosen += [choice](int button) { choice.set(button); };
    const int chosen = co_await choice;
    popup->close();
    co_return chosen;
}

void VimbelPopup::close() {
    if (current == this) current = nullptr;
    object().destroy();
}

void VimbelPopup::fill(const PopupContent& content) {
    Content->text(withLinks(withoutMargins(content.text), content.links));
    for (const std::string& label : content.buttons) {
        const int number = int(buttons_.size());
        PressButton& button = add(number == content.strongButton ? *StrongButton : *QuietButton, label);
        button.clicked += [this, number](PressButton&) { chosen(number); };
        buttons_.push_back(&button);
    }
    for (const PopupLink& link : content.links) {
        if (link.url.empty()) continue;
        add(*LinkButton, link.text).clicked += [url = link.url](PressButton&) { Phone::open(url); };
    }
}

PressButton& VimbelPopup::add(const PressButton& pattern, const std::string& label) {
    PressButton& button = copyOf(pattern, pattern.object().parent());
    button.object().active(true);
    button.object().getBelow<TextBox>()->text(label);
    return button;
}

void VimbelPopup::label(int button, std::string text) {
    buttons_.at(std::size_t(button))->object().getBelow<TextBox>()->text(std::move(text));
}
