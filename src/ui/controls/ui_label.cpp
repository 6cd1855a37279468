/*
 * Dresses a label from the theme and the language. It works through words(), style() and fonts(),
 * so texts on a canvas and in the scene share the same steps. What the template chose is noted at
 * creation and later weighed against the theme.
 */
#include "ui/controls/ui_label.h"

#include "framework/text/localization.h"

void BaseLabel::whenCreated() {
    // Has to be read before chooseFont() puts another typeface in; this is what a label returns to
    // when no entry fits the language.
    ownFont_ = words().ownFont();
    const auto& own = words().style();
    // The plain style counts as no choice, so such a label still follows the theme.
    if (own && own != StyledText::plainStyle()) IsThemeable = false;
}

void BaseLabel::SetLocalizedText(std::string key) {
    IsLocalizable = true;
    LocalizeTextKey(std::move(key));
}

void BaseLabel::SetStaticText(std::string text) {
    IsLocalizable = false;
    Text(std::move(text));
}

void BaseLabel::UpdateState() {
    // Stands before the test below, so that an unthemed label gets the typeface of its language
    // too.
    chooseFont();
    const std::shared_ptr<TextStyle>& next = style();
    if (!IsThemeable || !next) return;
    const Color present = color();
    // A colour is the label's own if it differs from that of the style it wears, or from FromStyle
    // if it wears none. This has to be settled before the new style goes in; the colour is then
    // laid over it again.
    const bool isOwn = present != (words().style() ? words().style()->color : StyledText::FromStyle);
    words().style(next);
    if (isOwn) color(present);
}

void BaseLabel::OnAnyLocalization(AppEntity& entity, const std::shared_ptr<Localization>& value) {
    // The typeface changes first, so the new text is set in one that suits its language.
    chooseFont();
    LocalizedElement::OnAnyLocalization(entity, value);
}

void BaseLabel::chooseFont() {
    const std::string& language = LocalizationService::Instance().Language();
    const auto& all = fonts();
    const auto fitting =
        std::find_if(all.begin(), all.end(), [&](const auto& each) { return each.Language == language; });
    words().font(fitting == all.end() ? ownFont_ : fitting->Font);
}

const std::shared_ptr<TextStyle>& UiLabel::style() const { return Configs::Theme->of(Style); }
const std::vector<UiLabelFontOverwrite>& UiLabel::fonts() const { return Configs::Theme->FontOverwrite; }

const std::shared_ptr<TextStyle>& WorldLabel::style() const { return Configs::Theme->WorldText; }
const std::vector<UiLabelFontOverwrite>& WorldLabel::fonts() const {
    return Configs::Theme->WorldFontOverwrite;
}
