/*
 * Turns requests in the Audio context into sound. The Create functions put a clip and a source on
 * a new entity, which PlayAudioSystem plays and destroys; a source lent from the pool is tracked
 * by a second entity until it is silent. The two shared sources, the music and the mute flag are
 * components of the same context, and the systems react to their changes.
 * PlayAudioSystem::Initialize() sets up the pool, so it has to run before the first pooled sound
 * is asked for.
 */
#include "framework/audio/audio.h"

#include "ecs/reactive_system.h"
#include "engine/scene/addressables.h"
#include "framework/helpers/object_pool.h"
#include "framework/saving/stored_values.h"

static AudioEntity& request(AudioContext& audio, std::shared_ptr<SoundAsset> sound, Ref<SoundSource> source) {
    AudioEntity& entity = audio.CreateEntity();
    entity.AddAudio(std::move(sound), std::move(source));
    return entity;
}

AudioEntity& CreateAppAudio(AudioContext& audio, std::shared_ptr<SoundAsset> sound) {
    // Before the shared source has been placed the request carries null, and PlayAudioSystem drops
    // it.
    return request(audio, std::move(sound),
                   audio.hasAppAudioSource() ? audio.appAudioSource().Value : nullptr);
}

AudioEntity& CreateGameAudio(AudioContext& audio, std::shared_ptr<SoundAsset> sound) {
    return request(audio, std::move(sound),
                   audio.hasGameAudioSource() ? audio.gameAudioSource().Value : nullptr);
}

AudioEntity& CreatePooledAudio(AudioContext& audio, std::shared_ptr<SoundAsset> sound) {
    const Ref<SoundSource> source = audio.audioSourcePool().Value->Get();
    // Sources are switched off when they go back to the pool, so each is switched on again as it
    // is lent.
    source->object().active(true);
    // The loan has an entity of its own, because the request is destroyed as soon as it is handled
    // while the source is needed until the sound ends.
    audio.CreateEntity().AddPooledAudioSource(source);
    return request(audio, std::move(sound), source);
}

// The shared sources may come later than the switch, so each hears of it as it comes.
class MuteAudioSystem final : public UnfilteredReactiveSystem<AudioEntity> {
public:
    explicit MuteAudioSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(
              contexts.audio, {AudioMatcher::Muted().AddedOrRemoved(), AudioMatcher::AppAudioSource().Added(),
                               AudioMatcher::GameAudioSource().Added()}),
          audio_(contexts.audio) {}

protected:
    // Sets both sources from the present flag, whichever change was the trigger, so it doesn't
    // matter in which order they come.
    void Trigger() override {
        const auto apply = [&](const Ref<SoundSource>& source) {
            if (source) source->muted(audio_.isMuted());
        };
        if (audio_.hasAppAudioSource()) apply(audio_.appAudioSource().Value);
        if (audio_.hasGameAudioSource()) apply(audio_.gameAudioSource().Value);
    }

private:
    AudioContext& audio_;
};

class MusicSystem final : public ReactiveSystem<AudioEntity> {
public:
    explicit MusicSystem(Contexts& contexts)
        : ReactiveSystem(contexts.audio, {AudioMatcher::Music().Added()}), audio_(contexts.audio) {}

protected:
    bool Filter(AudioEntity& entity) override { return entity.hasMusic(); }
    // The batch is ignored and the music read from the context, so the state that counts is the
    // present one.
    void Execute(Entities) override {
        const auto& [sound, source] = std::tie(audio_.music().AudioClip, audio_.music().AudioSource);
        if (!source) return;
        // The old piece stops before the clip is exchanged; a null clip therefore means silence.
        source->stop();
        source->sound = sound;
        if (sound) source->play();
    }

private:
    AudioContext& audio_;
};

class PlayAudioSystem final : public ReactiveSystem<AudioEntity>, public IInitializeSystem {
public:
    explicit PlayAudioSystem(Contexts& contexts)
        : ReactiveSystem(contexts.audio, {AudioMatcher::Audio().Added()}), audio_(contexts.audio) {}

    void Initialize() override {
        audio_.SetAudioSourcePool(std::make_shared<ObjectPool<Ref<SoundSource>>>(
            [] { return Ref(&Configs::Game->PooledAudioSource.instantiate()); }));
    }

protected:
    bool Filter(AudioEntity& entity) override { return entity.hasAudio(); }
    void Execute(Entities requests) override {
        const bool isMuted = audio_.isMuted();
        std::set<std::shared_ptr<SoundAsset>> played;
        for (AudioEntity& entity : requests) {
            const auto sound = entity.audio().AudioClip;
            const Ref<SoundSource> source = entity.audio().AudioSource;
            // The insertion fails for a clip that was already played in this batch. It stands
            // last, so that a request without a source doesn't use up the turn of a later one that
            // has one. Of two playable requests for one clip with volumes 0.3 and 1, only the
            // first is heard, at 0.3.
            if (!isMuted && sound && source && played.insert(sound).second) {
                source->playOnce(sound, entity.hasVolume() ? entity.volume().Value : 1);
                // The pitch stays with the source, so a request that names none sets it back to 1;
                // otherwise it would inherit that of the request before.
                source->pitch(entity.hasPitch() ? entity.pitch().Value : 1);
            }
            entity.Destroy();
        }
    }

private:
    AudioContext& audio_;
};

// Lent sources come back as soon as they are silent; so do those whose request was never played.
class PushPooledAudioSourceToPoolSystem final : public IExecuteSystem {
public:
    explicit PushPooledAudioSourceToPoolSystem(Contexts& contexts)
        : audio_(contexts.audio), lent_(contexts.audio.GetGroup(AudioMatcher::PooledAudioSource())) {}

    void Execute() override {
        if (lent_.count() == 0) return;
        for (AudioEntity& entity : lent_.GetEntities()) {
            const Ref<SoundSource> source = entity.pooledAudioSource().Value;
            // A source that still plays stays lent. One that no longer exists can't go back, so
            // only its entity is removed.
            if (source && source->isPlaying()) continue;
            if (source) {
                source->object().active(false);
                audio_.audioSourcePool().Value->Push(source);
            }
            entity.Destroy();
        }
    }

private:
    AudioContext& audio_;
    Group<AudioEntity>& lent_;
};

AudioVeskFeature::AudioVeskFeature(Contexts& contexts) {
    Add<StoredValue>(contexts.audio, AudioMatcher::Muted(), "Oskeln.Audio.Muted");
    Add<MuteAudioSystem>(contexts);
    Add<MusicSystem>(contexts);
    Add<PlayAudioSystem>(contexts);
    // Comes after PlayAudioSystem, so that a freshly lent source is already playing when it is
    // looked at. The other way round it would be taken back and switched off before its request
    // was handled.
    Add<PushPooledAudioSourceToPoolSystem>(contexts);
}

static Ref<SoundSource> place(const AssetLoad& load) {
    const auto asset = load.result<Template>();
    if (!asset) throw std::runtime_error("There is no template " + load.address());
    return asset->instantiate().get<SoundSource>();
}

Task<> placeAudioSources(Contexts& contexts) {
    const AssetLoad app = Addressables::load<Template>("App Audio Source");
    const AssetLoad game = Addressables::load<Template>("Game Audio Source");
    // Both loads have been started before this wait, so neither waits for the other. Setting the
    // components afterwards triggers MuteAudioSystem, which gives the new sources the present mute
    // state.
    co_await allOf(app.task(), game.task());
    contexts.audio.SetAppAudioSource(place(app));
    contexts.audio.SetGameAudioSource(place(game));
}
