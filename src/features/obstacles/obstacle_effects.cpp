/*
 * Shows particles and plays sounds for obstacles, both loaded by name.
 */
#include "features/obstacles/obstacle_effects.h"

#include "app/audio.h"
#include "engine/asset_library.h"
#include "engine/delayed_call.h"
#include "framework/random_service.h"

void showBurst(std::string_view effect, Vector3 place) {
    constexpr float LongestLife = 3;
    const auto prefab = AssetLibrary::load<Template>(std::string(effect));
    if (!prefab) return;
    SceneObject& burst = prefab->instantiate(place, {});
    // An effect that would last beyond LongestLife is cut off here.
    callLater(&burst, LongestLife, [&burst] { burst.destroy(); });
}

void playObstacleSound(std::string_view sound, float volume, Vector2 pitch) {
    AudioContext& audio = Contexts::sharedInstance().audio;
    AudioEntity& request = CreateGameAudio(audio, AssetLibrary::load<SoundAsset>(std::string(sound)));
    request.AddVolume(volume);
    // Drawn anew for each call; the default range of 1 to 1 leaves the pitch as it is.
    request.AddPitch(RandomService::View.real(pitch.x, pitch.y));
}
