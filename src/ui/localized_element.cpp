/*
 * Shows the text that the app's localization holds for a key. It listens for a new localization
 * only while it is enabled, and catches up with a fresh lookup on being enabled again.
 */
#include "ui/localized_element.h"

#include "app/localization.h"
#include "components/app.h"
#include "ecs/listener_entity.h"

void LocalizedElement::whenEnabled() {
    listening_ = &CreateListenerEntity(Contexts::sharedInstance().app);
    listening_->AddAnyLocalizationListener(*this);
    UiElement::whenEnabled();
    localize();
}

void LocalizedElement::whenDisabled() {
    DestroyListenerEntity(*listening_);
    UiElement::whenDisabled();
}

void LocalizedElement::OnAnyLocalization(AppEntity&, const std::shared_ptr<Localization>&) { localize(); }

void LocalizedElement::key(std::string key) {
    key_ = std::move(key);
    localize();
}

void LocalizedElement::localize() {
    AppContext& app = Contexts::sharedInstance().app;
    // Without a key or a localization the words stay as they are.
    if (IsLocalizable && !key_.empty() && app.hasLocalization()) say((*app.localization().value)[key_]);
}
