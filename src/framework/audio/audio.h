// Short sounds for everyone: an entity of the Audio context names a sound and the source that plays it, is
// played once in the same frame, and is gone.
//
//     CreateGameAudio(audio(), sound).AddVolume(0.3f);
//
// One clip sounds once a frame, however many ask for it. While the player has switched sound off, requests
// vanish unheard.
#pragma once

#include "components/audio.h"
#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "engine/core/task.h"
#include "engine/scene/template.h"
#include "engine/sound/sound.h"
#include "framework/config/config.h"
#include "framework/config/config_catalog.h"

struct PrefabGameConfig : Config {
    TemplateOf<SoundSource> PooledAudioSource;
    FIELDS(Config, PooledAudioSource)
};

namespace Configs {
inline constexpr ConfigOf<PrefabGameConfig> Game{};
}

AudioEntity& CreateAppAudio(AudioContext& audio, std::shared_ptr<SoundAsset> sound);   // of the interface
AudioEntity& CreateGameAudio(AudioContext& audio, std::shared_ptr<SoundAsset> sound);  // of the game
// On a source of its own, for sounds that overlap themselves.
AudioEntity& CreatePooledAudio(AudioContext& audio, std::shared_ptr<SoundAsset> sound);

class AudioVeskFeature final : public Feature {
public:
    explicit AudioVeskFeature(Contexts& contexts);
};

// Puts the two shared sources into the scene.
Task<> placeAudioSources(Contexts& contexts);
