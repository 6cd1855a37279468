/*
 * Checks how long a source counts as playing and where it stands in its sound, by stepping the
 * speaker by hand or by running whole engine frames. The fixture supplies a silent sound of one
 * second, and the last test goes through the sounds of the asset library instead.
 */
#include "engine/sound/sound.h"
#include "engine/core/asset_library.h"
#include "engine/engine.h"
#include "engine/scene/delayed_call.h"

struct SoundTest : testing::Test {
    SceneObject& object = SceneObject::create("speaker");
    SoundSource& source = object.add<SoundSource>();
    std::shared_ptr<SoundAsset> second = std::make_shared<SoundAsset>();

    SoundTest() {
        second->rate = 1000;
        // A thousand samples at a rate of 1000 last one second, so position() reads like
        // milliseconds.
        second->samples.resize(1000);
        source.sound = second;
    }
    ~SoundTest() override {
        object.destroy();
        World::bury();
    }
};

TEST_F(SoundTest, PlaysUntilTheLastSoundHasEnded) {
    source.playOnce(second);
    EXPECT_TRUE(source.isPlaying());
    Speaker::step(0);  // from here on it is counted
    Speaker::step(0.6);
    source.playOnce(second);
    Speaker::step(0);
    // The next 0.4 seconds count as 0.8: the first sound, at 0.6, ends, and the second reaches
    // 0.8. Another 0.2 then carries it past its end.
    source.pitch(2);  // also for what is already sounding
    Speaker::step(0.4);
    EXPECT_TRUE(source.isPlaying());
    Speaker::step(0.2);
    EXPECT_FALSE(source.isPlaying());
}

// Whoever presses a button that builds a screen hears it click.
TEST_F(SoundTest, IsHeardWholeHoweverLongTheFrameTookInWhichItBegan) {
    callLater(nullptr, 0, [this] { source.playOnce(second); });
    // A frame lasts three times as long as the sound, so if either of the first two counted
    // against it, it would already be over.
    Engine::frame(3);
    Engine::frame(3);
    EXPECT_TRUE(source.isPlaying());
    Engine::frame(3);
    EXPECT_FALSE(source.isPlaying());
}

TEST_F(SoundTest, KeepsItsPlaceAcrossAPause) {
    source.loops(true);
    source.play();
    Speaker::step(0);
    // 1250 samples wrap round the loop of 1000 to 250.
    Speaker::step(1.25);
    EXPECT_EQ(source.position(), 250);
    source.pause();
    Speaker::step(10);
    EXPECT_TRUE(source.isPlaying());
    EXPECT_EQ(source.position(), 250);
    source.resume();
    Speaker::step(0.25);
    EXPECT_EQ(source.position(), 500);
    object.active(false);
    EXPECT_FALSE(source.isPlaying());
}

// Every note that is written down became a sound that can be heard, and none is a shock.
TEST(Sounds, AreOneFamily) {
    const std::vector<std::string> names = AssetLibrary::addresses("SoundAsset");
    EXPECT_GE(names.size(), 17u);
    for (const std::string& name : names) {
        const auto sound = AssetLibrary::load<SoundAsset>(name);
        ASSERT_TRUE(sound) << name;
        int loudest = 0;
        for (const int sample : sound->samples) loudest = std::max(loudest, std::abs(sample));
        EXPECT_GT(loudest, 6000) << name;
        EXPECT_LT(loudest, 28000) << name;
        // A sound that starts or ends far from zero would click.
        EXPECT_LT(std::abs(sound->samples.front()) + std::abs(sound->samples.back()), 1000) << name;
        EXPECT_LT(sound->length(), name.ends_with("_music") ? 20 : 2) << name;
    }
}
