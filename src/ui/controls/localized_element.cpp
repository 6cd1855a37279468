/*
 * Looks the key's text up and hands it to say, when enabled, when the key changes and when the
 * language does. While disabled it doesn't listen, so whenEnabled has to look the text up again.
 */
#include "ui/controls/localized_element.h"

#include "components/app.h"
#include "framework/text/localization.h"

void LocalizedElement::whenEnabled() {
    listener_.create(Contexts::sharedInstance().app).AddAnyLocalizationListener(*this);
    UiElement::whenEnabled();
    localize();
}

void LocalizedElement::whenDisabled() {
    listener_.destroy();
    UiElement::whenDisabled();
}

void LocalizedElement::OnAnyLocalization(AppEntity&, const std::shared_ptr<Localization>&) { localize(); }

void LocalizedElement::key(std::string key) {
    key_ = std::move(key);
    localize();
}

void LocalizedElement::localize() {
    AppContext& app = Contexts::sharedInstance().app;
    // A key that comes before the localization is merely kept until the next call.
    if (IsLocalizable && !key_.empty() && app.hasLocalization()) say((*app.localization().value)[key_]);
}
