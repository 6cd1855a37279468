// Sounds and what plays them.
//
// A SoundSource plays one sound as its own (play, loop, pause, stop) and any number of others at once as
// one-shots that share its pitch and its mute switch. How far a sound has come is counted here in the frame's
// time, and the sound card only follows: without one everything behaves the same, silently.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/asset.h"
#include "engine/scene/behaviour.h"

class SoundAsset : public Asset {
public:
    FIELDS(Asset)

    ~SoundAsset() override;
    double length() const { return double(samples.size()) / rate; }  // seconds

    std::vector<std::int16_t> samples;  // one channel
    int rate = 44100;
};

class SoundSource : public Behaviour {
public:
    std::shared_ptr<SoundAsset> sound;
    bool playsAtOnce = false;  // when the source is first enabled
    FIELDS(Behaviour, sound, playsAtOnce, volume_, pitch_, muted_, loops_)

    void play();
    void playOnce(std::shared_ptr<SoundAsset> sound, float volume = 1);
    void stop();  // all of it, one-shots too
    void pause();
    void resume();
    // True from the call that starts a sound until the last one has ended, also across a pause.
    bool isPlaying() const;
    // How many samples of the own sound have been heard; for what moves with the music.
    std::int64_t position() const;

    float volume() const { return volume_; }
    void volume(float volume);
    float pitch() const { return pitch_; }
    void pitch(float pitch);  // applies to what is already sounding
    bool muted() const { return muted_; }
    void muted(bool muted);
    bool loops() const { return loops_; }
    void loops(bool loops);

protected:
    void whenEnabled() override;
    void whenDisabled() override;  // falls silent

private:
    float volume_ = 1;
    float pitch_ = 1;
    bool muted_ = false;
    bool loops_ = false;
    bool hasPlayed_ = false;
};

// Everything that sounds goes through here.
class Speaker {
public:
    static void volume(float volume);  // 0 silences what is sounding at once

    static void start(bool hasSoundCard);
    static void step(double seconds);  // each frame but the paused ones
    static void pause(bool paused);
    static void reset();  // takes the output up again after an advertisement had it
    static void stop();
};
