#include "ui/ui_label.h"

void BaseLabel::whenCreated() {
    if (const auto& own = words().style(); own && own->name() != "Text") IsThemeable = false;
}

void BaseLabel::UpdateState() {
    const std::shared_ptr<TextStyle>& next = style();
    if (!IsThemeable || !next) return;
    StyledText& text = words();
    const Color present = color();
    const bool isOwn = text.style() && present != text.style()->color;
    text.style(next);
    if (isOwn) color(present);
}

const std::shared_ptr<TextStyle>& UiLabel::style() const { return Configs::Theme->of(Style); }

const std::shared_ptr<TextStyle>& WorldLabel::style() const { return Configs::Theme->WorldText; }
