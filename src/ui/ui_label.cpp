/*
 * Gives a label the theme's text style, unless it came with a style other than the plain one.
 */
#include "ui/ui_label.h"

void BaseLabel::whenCreated() {
    const auto& own = words().style();
    if (own && own != StyledText::plainStyle()) IsThemeable = false;
}

void BaseLabel::UpdateState() {
    const std::shared_ptr<TextStyle>& next = style();
    if (!IsThemeable || !next) return;
    const auto last = words().style();
    const Color present = color();
    words().style(next);
    // A colour unlike the last style's was the label's own, so it outlives the change of style.
    if (last && present != last->color) color(present);
}

const std::shared_ptr<TextStyle>& UiLabel::style() const { return Configs::Theme->of(Style); }

const std::shared_ptr<TextStyle>& WorldLabel::style() const { return Configs::Theme->WorldText; }
