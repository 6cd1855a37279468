/*
 * Shows the start picture in full, lets it fade for the configured time, and removes its object at
 * the end.
 */
#include "features/game_module/splash_fade.h"

#include "engine/tween.h"
#include "features/levels/coilvane_config.h"

void SplashScreen::whenStarted() {
    Image->alpha(1);
    Tween::fade(Image, 0, Configs::Coilvane->SplashScreenFadeTime).ease(Ease::InCubic).whenCompleted([this] {
        object().destroy();
    });
}
