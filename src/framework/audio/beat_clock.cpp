/*
 * Measures the time of the music in samples and creates a flagged entity for each beat that is
 * due. Each counter remembers the position of its next beat; CheckBeat() compares it with now and
 * moves it on by one step. Initialize() sets the step and the starting point, so it has to come
 * before the first check. The two systems put the same now to all their counters in a run.
 */
#include "framework/audio/beat_clock.h"

#include "components/audio.h"
#include "engine/sound/sound_time.h"

// How many of a note fit into a quarter; a dotted one lasts half as long again.
static constexpr float Dotted = 1.5f;
// Indexed by BeatValue, so the order must be that of the enum.
static constexpr float PerQuarter[] = {0,          4,    4 / Dotted,    2,     2 / Dotted,    1,
                                       1 / Dotted, 0.5f, 0.5f / Dotted, 0.25f, 0.25f / Dotted};

// The length of a note in samples. At 120 bpm and a rate of 48000 an eighth has 60 / (120 * 2) *
// 48000 = 12000, a dotted eighth 18000.
static float samplesOf(BeatValue note, float bpm, const std::shared_ptr<SoundAsset>& music) {
    return 60 / (bpm * PerQuarter[std::size_t(note)]) * float(music->rate);
}

void BeatCounter::Initialize(float now) {
    period_ = samplesOf(BeatValue, Bpm, AudioClip);
    // None has the entry 0, which would be a division by zero, so it is caught first.
    offset_ = BeatOffset == ::BeatValue::None ? 0 : samplesOf(BeatOffset, Bpm, AudioClip);
    // Earlier by an offset is the same as later by the rest of the period: 24000 and 6000 give
    // 18000. This comes before the scaling, which then stretches both alike.
    if (offset_ > 0 && NegativeBeatOffset) offset_ = period_ - offset_;
    period_ *= float(BeatScalar);
    offset_ *= float(BeatScalar);
    next_ = now * float(AudioClip->rate);
}

bool BeatCounter::CheckBeat(float now) {
    if (now * float(AudioClip->rate) < next_ + offset_) return false;
    // Counted from the beat that was due and not from now, so late frames don't add up to a drift.
    next_ += period_;
    return true;
}

void PatternCounter::Initialize(float now) {
    periods_.clear();
    for (const BeatValue note : BeatValues)
        periods_.push_back(samplesOf(note, Bpm, AudioClip) * float(BeatScalar));
    index_ = 0;
    next_ = now * float(AudioClip->rate);
}

bool PatternCounter::CheckBeat(float now) {
    if (periods_.empty() || now * float(AudioClip->rate) < next_) return false;
    // The note that begins now decides how long the next one waits. A quarter and two eighths at
    // 120 bpm and a rate of 48000 wait 24000, 12000 and 12000 samples, then the row starts over.
    next_ += periods_[index_];
    index_ = (index_ + 1) % periods_.size();
    return true;
}

class BeatCounterSystem final : public IExecuteSystem {
public:
    explicit BeatCounterSystem(Contexts& contexts) : audio_(contexts.audio) {}
    void Execute() override {
        const auto now = float(soundTime());
        for (AudioEntity& entity : audio_.GetEntities(AudioMatcher::BeatCounter())) {
            BeatCounter& counter = *entity.beatCounter().value;
            if (!counter.CheckBeat(now)) continue;
            AudioEntity& signal = audio_.CreateEntity();
            switch (counter.BeatType) {
                case BeatType::OffBeat: signal.isOffBeat(true); break;
                case BeatType::OnBeat: signal.isOnBeat(true); break;
                case BeatType::UpBeat: signal.isUpBeat(true); break;
                case BeatType::DownBeat: signal.isDownBeat(true); break;
            }
        }
    }

private:
    AudioContext& audio_;
};

class PatternCounterSystem final : public IExecuteSystem {
public:
    explicit PatternCounterSystem(Contexts& contexts) : audio_(contexts.audio) {}
    void Execute() override {
        const auto now = float(soundTime());
        for (AudioEntity& entity : audio_.GetEntities(AudioMatcher::PatternCounter())) {
            if (entity.patternCounter().value->CheckBeat(now)) audio_.CreateEntity().isBeatPattern(true);
        }
    }

private:
    AudioContext& audio_;
};

BeatClockFeature::BeatClockFeature(Contexts& contexts) {
    Add<BeatCounterSystem>(contexts);
    Add<PatternCounterSystem>(contexts);
}
