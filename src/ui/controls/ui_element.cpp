/*
 * Keeps an element's look in step with its own switch, the elements above it and the theme. A
 * switch refreshes the element and its direct children, as far as they are running, and a running
 * element also listens for configs.
 */
#include "ui/controls/ui_element.h"

#include "ui/controls/theme.h"

// An element that isn't running takes on its look when it begins to run.
void UiElement::IsEnabled(bool isEnabled) {
    if (isEnabled_ == isEnabled) return;
    isEnabled_ = isEnabled;
    if (isRunning()) UpdateState();
    // The loop has its own list, so an UpdateState that changes the object's children doesn't
    // disturb it.
    const std::vector<SceneObject*> children = object().children();
    for (const SceneObject* child : children) {
        if (auto* element = child->get<UiElement>(); element && element->isRunning()) element->UpdateState();
    }
}

bool UiElement::IsEnabledInHierarchy() const {
    for (const UiElement* element = this; element;) {
        if (!element->isEnabled_) return false;
        const SceneObject* parent = element->object().parent();
        element = parent ? parent->get<UiElement>() : nullptr;
    }
    return true;
}

void UiElement::whenEnabled() {
    // Taken back in whenDisabled with the same pair of object and method. The UpdateState after it
    // makes up for themes that came while the element was inactive.
    ConfigCatalog::ConfigUpdated() += {this, &UiElement::OnConfigUpdated};
    UpdateState();
}

void UiElement::whenDisabled() { ConfigCatalog::ConfigUpdated() -= {this, &UiElement::OnConfigUpdated}; }

void UiElement::OnConfigUpdated(Config& config) {
    // Configs of every kind are announced here; the cast gives null for those that aren't themes.
    if (dynamic_cast<PrefabThemeConfig*>(&config)) UpdateState();
}
