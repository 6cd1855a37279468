// Sounds and what plays them.
//
// A SoundSource plays one sound as its own (play, loop, pause, stop) and any number of others at once as
// one-shots that share its pitch and its mute switch. Without a sound card everything behaves the same, only
// silently: sounds begin, take their time and end.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/asset.h"
#include "engine/behaviour.h"

class SoundAsset : public Asset {
public:
    FIELDS(Asset)

    ~SoundAsset() override;
    double length() const { return double(samples.size()) / rate; }  // seconds

    std::vector<std::int16_t> samples;  // one channel
    int rate = 44100;

private:
    friend class Speaker;
    unsigned buffer_ = 0;
};

class SoundSource : public Behaviour {
public:
    std::shared_ptr<SoundAsset> Sound;
    float Volume = 1;
    float Pitch = 1;
    bool Muted = false;
    bool Loops = false;
    bool PlaysAtOnce = false;  // when the source is first enabled
    FIELDS(Behaviour, Sound, Volume, Pitch, Muted, Loops, PlaysAtOnce)

    void play();
    void playOnce(std::shared_ptr<SoundAsset> sound, float volume = 1);
    void stop();  // all of it, one-shots too
    void pause();
    void resume();
    // True from the call that starts a sound until the last one has ended, also across a pause.
    bool isPlaying() const;
    // How many samples of the own sound have been heard; for what moves with the music.
    std::int64_t position() const;

    float volume() const { return Volume; }
    void volume(float volume);
    float pitch() const { return Pitch; }
    void pitch(float pitch);  // applies to what is already sounding
    bool muted() const { return Muted; }
    void muted(bool muted);
    bool loops() const { return Loops; }
    void loops(bool loops);

protected:
    void whenEnabled() override;
    void whenDisabled() override;  // falls silent

private:
    friend class Speaker;
    bool hasPlayed_ = false;
};

// Everything that sounds goes through here.
class Speaker {
public:
    static float volume();
    static void volume(float volume);  // 0 silences what is sounding at once

    static void start(bool hasSoundCard);
    static void step(double seconds);
    static void pause(bool paused);
    static void reset();  // takes the output up again after another program had it
    static void stop();
};
