/*
 * Makes the start picture opaque, fades it out over the configured time and then destroys its
 * object.
 */
#include "features/game/splash_fade.h"

#include "engine/scene/tween.h"
#include "features/shared/settings/coilvane_config.h"

void SplashScreen::whenStarted() {
    Image->alpha(1);
    Tween::fade(Image, 0, Configs::Coilvane->SplashScreenFadeTime).ease(Ease::InCubic).whenCompleted([this] {
        object().destroy();
    });
}
