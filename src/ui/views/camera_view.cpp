/*
 * Remembers how the camera stood at creation and restores that at each main menu notice. It also
 * takes its background colour from the theme, once at creation and again with each update of that
 * config.
 */
#include "ui/views/camera_view.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/scene/tween.h"
#include "ui/controls/theme.h"

void CameraView::whenCreated() {
    listener_.create(Contexts::sharedInstance().game).AddAnyMainMenuListener(*this);
    position_ = object().position();
    rotation_ = object().rotation();
    fieldOfView_ = get<ViewCamera>()->fieldOfView;
    ConfigCatalog::ConfigUpdated() += {this, &CameraView::OnConfigUpdated};
    // Called by hand, because the subscription only brings later updates.
    OnConfigUpdated(*Configs::Theme);
}

void CameraView::whenDestroyed() {
    ConfigCatalog::ConfigUpdated() -= {this, &CameraView::OnConfigUpdated};
    listener_.destroy();
}

void CameraView::OnConfigUpdated(Config& config) {
    // The event hands over any kind of config; for others the cast gives null and the colour
    // stays.
    if (const auto* theme = dynamic_cast<const PrefabThemeConfig*>(&config))
        get<ViewCamera>()->backgroundColor = theme->CameraBackgroundColor;
}

void CameraView::OnAnyMainMenu(GameEntity&) {
    Tween::completeAll(object());  // a tremble would end where the level had the camera
    object().position(position_);
    object().rotation(rotation_);
    get<ViewCamera>()->fieldOfView = fieldOfView_;
}
