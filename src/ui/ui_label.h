// Texts that wear the theme and speak the player's language.
//
// The style comes from the theme unless the template names a text style. A colour, size or typeface of the
// label's own stands over either.
#pragma once

#include "engine/scene_text.h"
#include "engine/text_box.h"
#include "ui/theme.h"
#include "ui/ui_element.h"

class BaseLabel : public UiElement {
public:
    bool IsLocalizable = true;  // false: the key means nothing

    const std::string& Text() const { return words().text(); }
    void Text(std::string text) { words().text(std::move(text)); }
    const std::string& LocalizeTextKey() const { return key_; }
    void LocalizeTextKey(std::string key) { key_ = std::move(key); }
    virtual Color color() const = 0;
    virtual void color(Color color) = 0;
    float alpha() const { return color().a; }
    void alpha(float alpha) { color(color().withAlpha(alpha)); }

    void UpdateState() override;

    FIELDS(UiElement, IsLocalizable, key_)

protected:
    void whenCreated() override;

    virtual StyledText& words() const = 0;
    virtual const std::shared_ptr<TextStyle>& style() const = 0;

private:
    std::string key_;
};

class UiLabel : public BaseLabel {
public:
    Ref<TextBox> Label;
    UiLabelStyle Style = UiLabelStyle::Copy;

    Color color() const override { return Label->color(); }
    void color(Color color) override { Label->color(color); }

    FIELDS(BaseLabel, Label, Style)

protected:
    StyledText& words() const override { return *Label; }
    const std::shared_ptr<TextStyle>& style() const override;
};

// A text that stands in the scene.
class WorldLabel final : public BaseLabel {
public:
    Ref<SceneText> Label;

    Color color() const override { return Label->color(); }
    void color(Color color) override { Label->color(color); }

    FIELDS(BaseLabel, Label)

protected:
    StyledText& words() const override { return *Label; }
    const std::shared_ptr<TextStyle>& style() const override;
};
