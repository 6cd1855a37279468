// A theme: what every themed control of the interface wears.
//
// The default one is content/data/config/PrefabThemeConfig.json; others name it as their base and write what
// differs. Whoever wants the present one asks for it each time: Configs::Theme->PopupColor.
#pragma once

#include "engine/core/ease.h"
#include "engine/graphics/sprite.h"
#include "engine/sound/sound.h"
#include "engine/text/text_style.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"

// The values count from 0 and serve as indices in PrefabThemeConfig::of, so a style put in the
// middle shifts all that follow it and the table there must shift too.
enum class UiButtonStyle : std::int32_t { Button, Accent1, Decline, Subtle, Light, Accent2, Reward };
// The names keep the order of the values. They aren't the names of the theme's fields: Accent1
// here is Accent1Button there.
inline const char* enumNames(UiButtonStyle) {
    return "Button, Accent1, Decline, Subtle, Light, Accent2, Reward";
}

// Sixteen values, from 0 for Copy to 15 for DisabledButtonText, each with its entry in the table
// of of(). The theme's WorldText has none, since a WorldLabel reads it directly.
enum class UiLabelStyle : std::int32_t {
    Copy,
    Title,
    PopupCopy,
    PopupTitle,
    GdprCopy,
    GdprTitle,
    ButtonText,
    AccentButtonText,
    DeclineButtonText,
    SubtleButtonText,
    LightButtonText,
    InputFieldPopup,
    InputFieldPlaceholderPopup,
    CurrentLevelInGame,
    RewardButtonText,
    DisabledButtonText
};
inline const char* enumNames(UiLabelStyle) {
    return "Copy, Title, PopupCopy, PopupTitle, GdprCopy, GdprTitle, ButtonText, AccentButtonText, "
           "DeclineButtonText, SubtleButtonText, LightButtonText, InputFieldPopup, "
           "InputFieldPlaceholderPopup, CurrentLevelInGame, RewardButtonText, DisabledButtonText";
}

// Here the values and the theme's fields share their names, but it is still the order that joins
// them.
enum class UiBackgroundStyle : std::int32_t {
    Background,
    GdprBackground,
    PopupBackground,
    AsyncLoadingBackground
};
inline const char* enumNames(UiBackgroundStyle) {
    return "Background, GdprBackground, PopupBackground, AsyncLoadingBackground";
}

// This one has no table: the button compares its style with BottomUiButtonColored, and whatever
// else it holds gets the plain look.
enum class UiBottomUiButtonStyle : std::int32_t { BottomUiButton, BottomUiButtonColored };
inline const char* enumNames(UiBottomUiButtonStyle) { return "BottomUiButton, BottomUiButtonColored"; }

// The common base of the button styles, so that UiButtonBase can play a press without knowing
// which kind of style it wears. Without a Sound the Pitch has no effect.
struct UiPressSound : Record {
    std::shared_ptr<SoundAsset> Sound;
    float Pitch = 0;  // of the same sound on release; 0: the press alone is heard
    FIELDS(Record, Sound, Pitch)
};

// Each colour is multiplied with the one the picture had at its creation, so the template's tint
// still shows through.
struct UiImageButtonStyleContent : UiPressSound {
    Color UpColor, DownColor, DisabledColor;  // what the picture is tinted with
    FIELDS(UiPressSound, UpColor, DownColor, DisabledColor)
};

struct UiButtonStyleContent : UiImageButtonStyleContent {
    // Without a DisabledSprite a switched-off button keeps the usual one. The type is written with
    // a leading :: because the member of the same name hides it in here.
    std::shared_ptr<::Sprite> Sprite, DisabledSprite;
    UiLabelStyle LabelStyle = UiLabelStyle::ButtonText;
    // Optional, because no value is free to mean "none": even 0 is a real style, Copy.
    std::optional<UiLabelStyle> DisabledLabelStyle;  // none: the same
    FIELDS(UiImageButtonStyleContent, Sprite, DisabledSprite, LabelStyle, DisabledLabelStyle)
};

// A button of the bar shows its state by the opacity of its whole group, not by a tint: 1 at rest
// and, unless the theme says otherwise, 0.8 when pressed and 0.5 when switched off. The three
// colours are the same in each state.
struct UiBottomUiButtonStyleContent : UiPressSound {
    Color BorderColor, IconColor, LabelColor;
    float AlphaOnPress = 0.8f, AlphaOnDisable = 0.5f;
    FIELDS(UiPressSound, BorderColor, IconColor, LabelColor, AlphaOnPress, AlphaOnDisable)
};

// Both are put on the picture as they are; unlike a button's, its earlier colour doesn't count.
struct UiBackgroundStyleContent : Record {
    std::shared_ptr<::Sprite> Sprite;
    ::Color Color;
    FIELDS(Record, Sprite, Color)
};

// The typeface of a language that the theme's own doesn't suit.
struct UiLabelFontOverwrite : Record {
    // Takes the place of the label's own typeface while Language equals the current one to the
    // letter. If two entries name the same language, the first in the list is used.
    std::shared_ptr<FontAsset> Font;
    std::string Language;
    FIELDS(Record, Font, Language)
};

// One object holds the whole look. Styles with a number are reached through of(), the rest by the
// field's name. Elements read it anew in each UpdateState, which they also run when a config of
// this type is announced, so a new theme needs no other call to reach those that are running.
struct PrefabThemeConfig : Config {
    std::string Id = "Default";
    std::shared_ptr<SoundAsset> Music;
    Color CameraBackgroundColor = Color::hex(0x7fd8d0), BannerBackgroundColor = Color::hex(0x123c52);

    // A further field here can be chosen by a UiButton only once it also has a value in
    // UiButtonStyle and a place in the table of of().
    UiButtonStyleContent Button, Accent1Button, DeclineButton, SubtleButton, LightButton, Accent2Button,
        RewardButton;
    // UiImageButton is read by its name, so picture buttons have no choice of style and share one
    // tint and one sound.
    UiImageButtonStyleContent UiImageButton, PlayButton;
    UiBottomUiButtonStyleContent BottomUiButton, BottomUiButtonColored;
    UiBackgroundStyleContent Background, GdprBackground, PopupBackground, AsyncLoadingBackground;
    // Replaces the colour of a UiThemeableImage outright.
    Color UiThemeableImage;

    // A null style is allowed: a label that finds one keeps the style it has and changes only its
    // typeface.
    std::shared_ptr<TextStyle> Copy, Title, PopupCopy, PopupTitle, GdprCopy, GdprTitle, ButtonText,
        AccentButtonText, DeclineButtonText, SubtleButtonText, LightButtonText, InputFieldPopup,
        InputFieldPlaceholderPopup, CurrentLevelInGame, RewardButtonText, DisabledButtonText, WorldText;
    // The first list is for labels on a canvas, the second for those in the scene. A language that
    // needs another typeface in both places needs an entry in both.
    std::vector<UiLabelFontOverwrite> FontOverwrite, WorldFontOverwrite;

    std::shared_ptr<Sprite> PopupSprite;
    Color PopupColor;
    float PopupAnimationBlur = 0;
    float PopupAnimationDuration = 0.3f;  // seconds
    Ease PopupAnimationEase = Ease::OutBack;
    float ScreenAnimationDuration = 0.35f;
    Ease ScreenAnimationEase = Ease::OutCubic;

    Color AsyncLoadingInnerColor, AsyncLoadingOuterColor;
    float AsyncLoadingFadeInDuration = 0.3f;

    std::shared_ptr<Sprite> ScrollbarSprite;
    Color ScrollbarColor = Color::hex(0x123c52, 0.3f);

    std::shared_ptr<Sprite> SwitchOuterSprite, SwitchInnerSprite, SwitchKnobSprite;
    // Only the inner part tells on from off, so it has four colours in all: on and off, each
    // enabled and disabled. The outer part and the knob have two, for enabled and disabled.
    Color SwitchOuterColor, SwitchInnerOnColor, SwitchInnerOffColor, SwitchKnobColor;
    Color SwitchOuterDisabledColor, SwitchInnerDisabledOnColor, SwitchInnerDisabledOffColor,
        SwitchKnobDisabledColor;

    FIELDS(Config, Id, Music, CameraBackgroundColor, BannerBackgroundColor, Button, Accent1Button,
           DeclineButton, SubtleButton, LightButton, Accent2Button, RewardButton, UiImageButton, PlayButton,
           BottomUiButton, BottomUiButtonColored, Background, GdprBackground, PopupBackground,
           AsyncLoadingBackground, UiThemeableImage, Copy, Title, PopupCopy, PopupTitle, GdprCopy, GdprTitle,
           ButtonText, AccentButtonText, DeclineButtonText, SubtleButtonText, LightButtonText,
           InputFieldPopup, InputFieldPlaceholderPopup, CurrentLevelInGame, RewardButtonText,
           DisabledButtonText, WorldText, FontOverwrite, WorldFontOverwrite, PopupSprite, PopupColor,
           PopupAnimationBlur, PopupAnimationDuration, PopupAnimationEase, ScreenAnimationDuration,
           ScreenAnimationEase, AsyncLoadingInnerColor, AsyncLoadingOuterColor, AsyncLoadingFadeInDuration,
           ScrollbarSprite, ScrollbarColor, SwitchOuterSprite, SwitchInnerSprite, SwitchKnobSprite,
           SwitchOuterColor, SwitchInnerOnColor, SwitchInnerOffColor, SwitchKnobColor,
           SwitchOuterDisabledColor, SwitchInnerDisabledOnColor, SwitchInnerDisabledOffColor,
           SwitchKnobDisabledColor)

    const UiButtonStyleContent& of(UiButtonStyle style) const;
    const UiBackgroundStyleContent& of(UiBackgroundStyle style) const;
    const std::shared_ptr<TextStyle>& of(UiLabelStyle style) const;
};

namespace Configs {
inline constexpr ConfigOf<PrefabThemeConfig> Theme{};
}
