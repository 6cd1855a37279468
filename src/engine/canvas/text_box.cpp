/*
 * Ties StyledText to the canvas, repainting and touching the layout when text changes, and asking
 * it for sizes and links in local units.
 */
#include "engine/canvas/text_box.h"

void TextBox::whenCreated() {
    ensureStyle();
    // A colour set beforehand wins over the style's.
    if (style_ && color() == FromStyle) color(style_->color);
}

void TextBox::textChanged() {
    repaint();
    UiRect::touch();  // a layout may depend on it
}

Vector2 TextBox::preferredSize(float widest) const {
    const Vector2 size = neededSize(widest);
    return {std::ceil(size.x), std::ceil(size.y)};
}

std::string TextBox::linkAt(Vector2 pixel) const {
    const Rect room = rect().rect();
    return StyledText::linkAt(room, object().toLocal({pixel.x, pixel.y, 0}).xy());
}
