/*
 * Shows a studio's logo and plays an animation's sound, each only after a check.
 */
#include "publisher/studio_intro.h"

#include "engine/canvas/picture.h"
#include "engine/core/asset_library.h"
#include "framework/config/remote_config.h"
#include "publisher/vimbel_log.h"

void VimbelStudioLogoHelper::whenStarted() {
    constexpr std::string_view Logo = "VimbelResources/StudioLogo";
    // Asked before loading; without the sprite the whole object goes inactive.
    if (!AssetLibrary::exists("Sprite", Logo)) return object().active(false);
    get<Picture>()->sprite(AssetLibrary::load<Sprite>(Logo));
}

void DravinAnimationSound::PlaySound() {
    if (!Source) return VimbelLog::LogError("Audio", "AudioSource missing on " + object().name());
    // Without a word from the server the sound plays.
    if (RemoteConfig::GetInstance().GetBool("animation_sound_enabled", true)) Source->play();
}
