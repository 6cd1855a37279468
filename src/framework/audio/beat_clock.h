// Signals in time with a piece of music.
//
// An entity that carries a counter raises a flag on an entity of its own whenever a beat is due; it is gone
// by the next frame. Whoever wants a beat adds BeatClockFeature to a list, starts the counter and puts it on
// an Audio entity. Now is soundTime(). After a long frame the beats that were missed come one a frame.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "engine/scene/data_asset.h"
#include "engine/sound/sound.h"

enum class BeatType : std::int32_t { OffBeat, OnBeat, UpBeat, DownBeat };
inline const char* enumNames(BeatType) { return "OffBeat, OnBeat, UpBeat, DownBeat"; }

enum class BeatValue : std::int32_t {
    None,
    SixteenthBeat,
    SixteenthDottedBeat,
    EighthBeat,
    EighthDottedBeat,
    QuarterBeat,
    QuarterDottedBeat,
    HalfBeat,
    HalfDottedBeat,
    WholeBeat,
    WholeDottedBeat
};
inline const char* enumNames(BeatValue) {
    return "None, SixteenthBeat, SixteenthDottedBeat, EighthBeat, EighthDottedBeat, QuarterBeat, "
           "QuarterDottedBeat, HalfBeat, HalfDottedBeat, WholeBeat, WholeDottedBeat";
}

class BeatCounter : public DataAsset {
public:
    std::shared_ptr<SoundAsset> AudioClip;  // the music, whose samples are counted
    float Bpm = 120;                        // quarter notes a minute
    ::BeatType BeatType = ::BeatType::OnBeat;
    ::BeatValue BeatValue = ::BeatValue::QuarterBeat;
    std::int32_t BeatScalar = 1;
    ::BeatValue BeatOffset = ::BeatValue::None;  // how much later every beat comes
    bool NegativeBeatOffset = false;             // earlier instead
    FIELDS(DataAsset, AudioClip, Bpm, BeatType, BeatValue, BeatScalar, BeatOffset, NegativeBeatOffset)

    void Initialize(float now);
    bool CheckBeat(float now);  // a beat is due

private:
    float period_ = 0, offset_ = 0, next_ = 0;  // samples
};

// Walks through a row of notes, again and again.
class PatternCounter : public DataAsset {
public:
    std::shared_ptr<SoundAsset> AudioClip;
    float Bpm = 120;
    std::vector<BeatValue> BeatValues;
    std::int32_t BeatScalar = 1;
    FIELDS(DataAsset, AudioClip, Bpm, BeatValues, BeatScalar)

    void Initialize(float now);
    bool CheckBeat(float now);  // never without a pattern

private:
    std::vector<float> periods_;
    std::size_t index_ = 0;
    float next_ = 0;
};

class BeatClockFeature final : public Feature {
public:
    explicit BeatClockFeature(Contexts& contexts);
};
