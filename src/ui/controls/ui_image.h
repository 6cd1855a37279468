// The pictures of a view. A plain one is the engine's; those below follow the theme or the language.
#pragma once

#include "ecs/listener_entity.h"
#include "engine/canvas/picture.h"
#include "ui/controls/localized_element.h"
#include "ui/controls/theme.h"

using UiImage = Picture;
using UiRawImage = Picture;

class UiThemeableImage final : public UiElement {
public:
    Ref<UiImage> Image;
    void UpdateState() override;
    FIELDS(UiElement, Image)
};

// What a popup's words and buttons stand on.
class UiPopupPanel final : public UiElement {
public:
    Ref<UiImage> Image;

    void UpdateState() override;

    FIELDS(UiElement, Image)
};

// Its key's text names the sprite; a sprite with the language behind the name comes first: "logo_German".
class UiLocalizableImage final : public LocalizedElement {
public:
    Ref<UiImage> Image;
    const std::string& LocalizeImageKey() const { return key(); }
    void LocalizeImageKey(std::string key) { this->key(std::move(key)); }
    FIELDS(LocalizedElement, Image)

protected:
    void say(const std::string& sprite) override;
};

// The bars of a scroll area.
class UiScrollView final : public UiElement {
public:
    RefOrNone<UiImage> HorizontalScrollbar, VerticalScrollbar;
    void UpdateState() override;
    FIELDS(UiElement, HorizontalScrollbar, VerticalScrollbar)
};

// Fills a canvas that keeps to the safe area, and what lies above and below that.
class UiBackground final : public UiElement, public IAnySafeAreaListener {
public:
    Ref<UiImage> Image;
    UiBackgroundStyle Style = UiBackgroundStyle::Background;

    void UpdateState() override;
    void OnAnySafeArea(AppEntity& entity, std::int32_t top, std::int32_t bottom, std::int32_t left,
                       std::int32_t right) override;
    FIELDS(UiElement, Image, Style)

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    ListenerEntity<AppEntity> listener_;
};
