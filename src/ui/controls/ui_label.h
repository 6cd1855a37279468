// Texts that wear the theme and speak the player's language.
//
// The style comes from the theme unless the template names a text style. A colour, size or typeface of the
// label's own stands over either.
#pragma once

#include "engine/canvas/text_box.h"
#include "engine/render/scene_text.h"
#include "ui/controls/localized_element.h"
#include "ui/controls/theme.h"

class BaseLabel : public LocalizedElement {
public:
    const std::string& Text() const { return words().text(); }
    void Text(std::string text) { words().text(std::move(text)); }
    const std::string& LocalizeTextKey() const { return key(); }
    void LocalizeTextKey(std::string key) { this->key(std::move(key)); }
    // From now on a key's text, or one that no language changes.
    void SetLocalizedText(std::string key);
    void SetStaticText(std::string text);
    virtual Color color() const = 0;
    virtual void color(Color color) = 0;
    float alpha() const { return color().a; }
    void alpha(float alpha) { color(color().withAlpha(alpha)); }

    void UpdateState() override;
    void OnAnyLocalization(AppEntity& entity, const std::shared_ptr<Localization>& value) override;

    FIELDS(LocalizedElement)

protected:
    void whenCreated() override;
    void say(const std::string& text) override { Text(text); }

    virtual StyledText& words() const = 0;
    virtual const std::shared_ptr<TextStyle>& style() const = 0;
    virtual const std::vector<UiLabelFontOverwrite>& fonts() const = 0;

private:
    void chooseFont();

    std::shared_ptr<FontAsset> ownFont_;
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
    const std::vector<UiLabelFontOverwrite>& fonts() const override;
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
    const std::vector<UiLabelFontOverwrite>& fonts() const override;
};
