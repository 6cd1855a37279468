/*
 * Turns a style's number into what the present theme holds for it. Each overload of of() lists the
 * addresses of the theme's fields in the order of its enum, and pick() takes one by its index.
 * Nothing is copied: the reference that comes back points into the theme and lasts no longer than
 * it does.
 */
#include "ui/controls/theme.h"

// The look that a style's number stands for; an unknown number stands for the first.
template <class T, std::size_t N>
static const T& pick(const T* const (&all)[N], std::int32_t style) {
    // N is the length of the table, so no number reads past it: with the four backgrounds, 3 gives
    // the last, while 4 and -1 both give entry 0.
    return *all[style >= 0 && style < std::int32_t(N) ? style : 0];
}

const UiButtonStyleContent& PrefabThemeConfig::of(UiButtonStyle style) const {
    // A place in this list is the enum's value: Decline is 2 and finds DeclineButton. A new style
    // has to take the same place in both.
    const UiButtonStyleContent* const all[] = {&Button,      &Accent1Button, &DeclineButton, &SubtleButton,
                                               &LightButton, &Accent2Button, &RewardButton};
    return pick(all, std::int32_t(style));
}

const UiBackgroundStyleContent& PrefabThemeConfig::of(UiBackgroundStyle style) const {
    const UiBackgroundStyleContent* const all[] = {&Background, &GdprBackground, &PopupBackground,
                                                   &AsyncLoadingBackground};
    return pick(all, std::int32_t(style));
}

const std::shared_ptr<TextStyle>& PrefabThemeConfig::of(UiLabelStyle style) const {
    // These point to the shared pointers themselves, so a lookup doesn't touch their counts. A
    // theme may leave one null, and the caller then gets that null.
    const std::shared_ptr<TextStyle>* const all[] = {&Copy,
                                                     &Title,
                                                     &PopupCopy,
                                                     &PopupTitle,
                                                     &GdprCopy,
                                                     &GdprTitle,
                                                     &ButtonText,
                                                     &AccentButtonText,
                                                     &DeclineButtonText,
                                                     &SubtleButtonText,
                                                     &LightButtonText,
                                                     &InputFieldPopup,
                                                     &InputFieldPlaceholderPopup,
                                                     &CurrentLevelInGame,
                                                     &RewardButtonText,
                                                     &DisabledButtonText};
    return pick(all, std::int32_t(style));
}
