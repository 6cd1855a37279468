#include "features/puzzle/obstacles/obstacle_effects.h"

#include "framework/audio/audio.h"
#include "framework/helpers/random_service.h"
#include "ui/views/effects.h"

std::shared_ptr<SoundAsset> anyOf(const SoundClips& clips) {
    return clips.empty() ? nullptr : RandomService::View.pick(clips);
}

void showBurst(std::string effect, Vector3 place) {
    CreateEffect(game(), std::move(effect), {.position = place});
}

void playObstacleSound(std::shared_ptr<SoundAsset> clip, Vector2 pitch) {
    playEventSound(std::move(clip), 0.3f, RandomService::View.real(pitch.x, pitch.y));
}

void playEventSound(std::shared_ptr<SoundAsset> clip, float volume, float pitch) {
    if (!clip || !audio().hasAudioSourcePool()) return;  // a board without the rest of the game is silent
    // A source of its own, or the pitch would bend whatever is still ringing.
    AudioEntity& request = CreatePooledAudio(audio(), std::move(clip));
    request.AddVolume(volume);
    request.AddPitch(pitch);
}
