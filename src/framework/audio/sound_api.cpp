/*
 * Plays effects through the shared game source, with the clips of the one instance that registered
 * itself on creation. Without an instance or a clip, or while effects are muted, a call does
 * nothing. The mute switch is kept in PlayerPrefs and works without an instance.
 */
#include "framework/audio/sound_api.h"

#include "framework/audio/audio.h"
#include "framework/saving/player_prefs.h"

static constexpr std::string_view MutedKey = "muted";
static Ref<SoundAPI> instance;

void SoundAPI::whenCreated() {
    // The first table stays; one created later doesn't replace it.
    if (!instance) instance = this;
}

void SoundAPI::PlaySfx(SoundType type, float volume) {
    if (instance) PlayAudio(instance->ParseSoundEffects(type), volume);
}

void SoundAPI::PlayAudio(std::shared_ptr<SoundAsset> clip, float volume) {
    if (!instance || !clip || Muted()) return;
    CreateGameAudio(Contexts::sharedInstance().audio, std::move(clip)).AddVolume(volume);
}

bool SoundAPI::Muted() { return PlayerPrefs::GetBool(MutedKey); }
void SoundAPI::MuteAudio(bool mute) { PlayerPrefs::SetBool(MutedKey, mute); }

std::shared_ptr<SoundAsset> SoundAPI::ParseSoundEffects(SoundType type) const {
    const auto name = [type] { return std::string(enumName(enumNames(type), std::int64_t(type))); };
    const auto entry = std::ranges::find(soundEffects, type, &SoundEffect::SoundType);
    if (entry == soundEffects.end()) {
        logInfo("SoundAPI", "The sound type " + name() + " is not recognized.");
        return nullptr;
    }
    // Logged only: the null goes back to the caller, and PlayAudio() drops it.
    if (!entry->AudioClip) logInfo("SoundAPI", "The audio clip for " + name() + " is not found.");
    return entry->AudioClip;
}
