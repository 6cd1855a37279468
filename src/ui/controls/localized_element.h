// The base of what follows the player's language: a key, and what is made of its text, anew whenever the
// language changes. Without a key it stays as it is.
#pragma once

#include "components/app_listeners.h"
#include "ecs/listener_entity.h"
#include "ui/controls/ui_element.h"

class LocalizedElement : public UiElement, public IAnyLocalizationListener {
public:
    bool IsLocalizable = true;  // false: the key means nothing

    void OnAnyLocalization(AppEntity& entity, const std::shared_ptr<Localization>& value) override;

    FIELDS(UiElement, IsLocalizable, key_)

protected:
    const std::string& key() const { return key_; }
    void key(std::string key);

    void whenEnabled() override;
    void whenDisabled() override;
    virtual void say(const std::string& text) = 0;

private:
    void localize();

    std::string key_;
    ListenerEntity<AppEntity> listener_;
};
