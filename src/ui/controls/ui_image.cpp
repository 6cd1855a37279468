/*
 * Puts the theme's sprites and colours on pictures, popup panels, scroll bars and backgrounds, and
 * finds the sprite that suits the language. Each UpdateState here leaves an element alone that
 * isn't themeable. A background also follows the safe area while it is active, themeable or not.
 */
#include "ui/controls/ui_image.h"

#include "components/app.h"
#include "engine/core/asset_library.h"
#include "framework/text/localization.h"
#include "ui/controls/safe_area.h"

void UiThemeableImage::UpdateState() {
    if (IsThemeable) Image->color(Configs::Theme->UiThemeableImage);
}

void UiPopupPanel::UpdateState() {
    if (!IsThemeable) return;
    Image->sprite(Configs::Theme->PopupSprite);
    Image->color(Configs::Theme->PopupColor);
}

void UiLocalizableImage::say(const std::string& sprite) {
    // Tried from the special to the general: in German, "logo" looks for "logo_German" and then
    // for "logo". If neither exists, the picture keeps the sprite it has.
    for (const std::string& name : {sprite + "_" + LocalizationService::Instance().Language(), sprite}) {
        if (AssetLibrary::exists("Sprite", name)) return Image->sprite(AssetLibrary::load<Sprite>(name));
    }
}

void UiScrollView::UpdateState() {
    if (!IsThemeable) return;
    for (const Ref<UiImage>& bar : {HorizontalScrollbar, VerticalScrollbar}) {
        // A scroll area may have one bar, both or none.
        if (!bar) continue;
        bar->sprite(Configs::Theme->ScrollbarSprite);
        bar->color(Configs::Theme->ScrollbarColor);
    }
}

// --- backgrounds ---

void UiBackground::whenEnabled() {
    AppContext& app = Contexts::sharedInstance().app;
    listener_.create(app).AddAnySafeAreaListener(*this);
    // An area that is already known is applied at once, so the background doesn't have to wait for
    // the next change.
    if (app.hasSafeArea()) {
        const SafeAreaComponent& area = app.safeArea();
        OnAnySafeArea(*app.safeAreaEntity(), area.Top, area.Bottom, area.Left, area.Right);
    }
    UiElement::whenEnabled();
}

void UiBackground::whenDisabled() {
    listener_.destroy();
    UiElement::whenDisabled();
}

void UiBackground::OnAnySafeArea(AppEntity&, std::int32_t top, std::int32_t bottom, std::int32_t,
                                 std::int32_t) {
    const auto units = [](int pixels) { return float(SafeAreaUtil::CalculatePhysicalHeight(float(pixels))); };
    // The middle moves by half the difference and the height grows by the sum. With 100 pixels
    // above and 40 below, the shift is 30 pixels and the growth 140, each turned into canvas
    // units, plus one unit. The halving is in whole pixels: 101 and 40 also give 30.
    rect().anchoredPosition({0, units((top - bottom) / 2)});
    rect().sizeDelta({0, units(top + bottom) + 1});
}

void UiBackground::UpdateState() {
    if (!IsThemeable) return;
    const UiBackgroundStyleContent& style = Configs::Theme->of(Style);
    Image->sprite(style.Sprite);
    Image->color(style.Color);
}
