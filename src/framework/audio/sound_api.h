// The puzzle's sound effects by what they stand for, so that no snake has to know a clip.
//
//     SoundAPI::PlaySfx(SoundType::SnakeHit, 0.25f);
//
// The table of clips stands in the scene; without one nothing is heard. Effects have a switch of their own,
// beside the one for all sound.
#pragma once

#include "engine/scene/behaviour.h"
#include "engine/sound/sound.h"

enum class SoundType : std::int32_t { LevelComplete, SnakeMove, SnakeHit, TrapActivated, CoinsCollect };
inline const char* enumNames(SoundType) {
    return "LevelComplete, SnakeMove, SnakeHit, TrapActivated, CoinsCollect";
}

struct SoundEffect : Record {
    ::SoundType SoundType = ::SoundType::LevelComplete;
    std::shared_ptr<SoundAsset> AudioClip;
    FIELDS(Record, SoundType, AudioClip)
};

class SoundAPI final : public Behaviour {
public:
    std::vector<SoundEffect> soundEffects;  // the first entry of a type counts
    FIELDS(Behaviour, soundEffects)

    static void PlaySfx(SoundType type, float volume);
    static void PlayAudio(std::shared_ptr<SoundAsset> clip, float volume);

    static bool Muted();
    static void MuteAudio(bool mute);
    static void SwitchMuted() { MuteAudio(!Muted()); }

protected:
    void whenCreated() override;

private:
    std::shared_ptr<SoundAsset> ParseSoundEffects(SoundType type) const;
};
