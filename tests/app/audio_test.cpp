/*
 * Runs the audio feature against a real sound source and checks that a request is played once and
 * removed, and that muting is stored and reaches the sources. Every test gets its own contexts and
 * feature, and sounds() executes one pass before it asks the source.
 */
#include "framework/audio/audio.h"

#include "engine/engine.h"
#include "framework/helpers/object_pool.h"
#include "framework/saving/player_prefs.h"

namespace {

struct Sounds : testing::Test {
    Sounds() {
        // The flag outlives a test in the preferences, so it goes before the feature is
        // initialized.
        PlayerPrefs::DeleteKey("Oskeln.Audio.Muted");
        feature.CommitChanges();
        feature.Initialize();
        source = &SceneObject::create("Source").add<SoundSource>();
        contexts.audio.SetGameAudioSource(source);
        sound->samples.resize(4410);
    }
    ~Sounds() override { source->object().destroyNow(); }
    // How often it was heard, by what is still sounding afterwards.
    bool sounds() {
        feature.Execute();
        return source->isPlaying();
    }

    // Declared before the feature, which is built on it and is destroyed first.
    Contexts contexts;
    AudioVeskFeature feature{contexts};
    Ref<SoundSource> source;
    const std::shared_ptr<SoundAsset> sound = std::make_shared<SoundAsset>();
};

}  // namespace

TEST_F(Sounds, ARequestIsHeardOnceAndGone) {
    // The context already holds entities of its own, so the count is compared with this one and
    // not with zero.
    const int before = contexts.audio.count();
    CreateGameAudio(contexts.audio, sound).AddVolume(0.5f);
    CreateGameAudio(contexts.audio, sound).AddPitch(2);
    CreateAppAudio(contexts.audio, sound);  // whose source hasn't come yet
    EXPECT_TRUE(sounds());
    EXPECT_EQ(source->pitch(), 1);  // the second request was one too many
    EXPECT_EQ(contexts.audio.count(), before);
}

TEST_F(Sounds, TheMuteSwitchLastsAndReachesWhoComesLater) {
    contexts.audio.isMuted(true);
    CreateGameAudio(contexts.audio, sound);
    EXPECT_FALSE(sounds());
    EXPECT_TRUE(source->muted());
    EXPECT_EQ(PlayerPrefs::GetInt("Oskeln.Audio.Muted"), 1);
    contexts.audio.SetAppAudioSource(source);
    // Both roles share one source, which the first pass has muted. Clearing it by hand shows that
    // the new role alone gets it muted again.
    source->muted(false);
    feature.Execute();
    EXPECT_TRUE(source->muted());
}
