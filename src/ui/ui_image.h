// The pictures of a view. A plain one is the engine's; those below follow the theme or the language.
#pragma once

#include "engine/picture.h"
#include "ui/theme.h"
#include "ui/ui_element.h"

using UiImage = Picture;
using UiRawImage = Picture;

class UiThemeableImage final : public UiElement {
public:
    Ref<UiImage> Image;
    void UpdateState() override;
    FIELDS(UiElement, Image)
};

// The bars of a scroll area.
class UiScrollView final : public UiElement {
public:
    RefOrNone<UiImage> HorizontalScrollbar, VerticalScrollbar;
    void UpdateState() override;
    FIELDS(UiElement, HorizontalScrollbar, VerticalScrollbar)
};

// Fills a canvas that keeps to the safe area, and what lies above and below that.
class UiBackground final : public UiElement {
public:
    Ref<UiImage> Image;
    UiBackgroundStyle Style = UiBackgroundStyle::Background;

    void UpdateState() override;
    FIELDS(UiElement, Image, Style)
};
