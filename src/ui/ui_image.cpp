/*
 * Copies the theme's sprites and colours onto images whenever UpdateState runs; elements that
 * aren't themeable keep what they have, and a scroll view passes over a bar it lacks.
 */
#include "ui/ui_image.h"

#include "ui/theme.h"

void UiThemeableImage::UpdateState() {
    if (IsThemeable) Image->color(Configs::Theme->UiThemeableImage);
}

void UiScrollView::UpdateState() {
    if (!IsThemeable) return;
    for (const Ref<UiImage>& bar : {HorizontalScrollbar, VerticalScrollbar}) {
        if (!bar) continue;
        bar->sprite(Configs::Theme->ScrollbarSprite);
        bar->color(Configs::Theme->ScrollbarColor);
    }
}

// --- backgrounds ---

void UiBackground::UpdateState() {
    if (!IsThemeable) return;
    const UiBackgroundStyleContent& style = Configs::Theme->of(Style);
    Image->sprite(style.Sprite);
    Image->color(style.Color);
}
