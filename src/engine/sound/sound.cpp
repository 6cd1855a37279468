/*
 * Keeps the sounds under way as entries in one list, where begin puts them and end takes them out,
 * and lets an OpenAL voice follow an entry when there is one. Speaker::step moves the positions on
 * and decides when a sound is over; the card is never asked. As the entries hold what a voice
 * needs, closeCard and openCard can change the output in the middle of a sound.
 */
#include "engine/sound/sound.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>

#include "engine/core/asset_library.h"
#include "engine/sound/sound_time.h"

namespace {

// One sound on its way. The card's voice is 0 when there is no card or it has no voice left.
struct Playing {
    Ref<SoundSource> source;
    std::shared_ptr<SoundAsset> sound;
    float volume = 1;
    bool isOneShot = false;
    bool isPaused = false;
    bool isNew = true;    // since the last step
    double position = 0;  // in samples
    ALuint voice = 0;
};

struct Output {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::map<const SoundAsset*, ALuint> buffers;
};

// Sounds begun and not yet over, with at most one for each source that isn't a one-shot. Adding or
// erasing moves the entries, so pointers into it must not be kept.
std::vector<Playing> playing;
float masterVolume = 1;
bool isPaused = false;

// Assets may outlive everything else here.
Output& output() {
    static Output& instance = *new Output;
    return instance;
}

ALuint bufferOf(const SoundAsset& sound) {
    ALuint& buffer = output().buffers[&sound];
    // A fresh map entry is 0: the samples haven't gone to this card yet. They go once, on the
    // sound's first voice.
    if (buffer == 0) {
        alGenBuffers(1, &buffer);
        alBufferData(buffer, AL_FORMAT_MONO16, sound.samples.data(), ALsizei(sound.samples.size() * 2),
                     sound.rate);
    }
    return buffer;
}

void adjust(const Playing& each) {
    if (each.voice == 0) return;
    const SoundSource& source = *each.source;
    alSourcef(each.voice, AL_GAIN, source.muted() ? 0 : std::max(0.0f, source.volume() * each.volume));
    // OpenAL takes no pitch of 0 or less. step uses the same floor, so the count and the card keep
    // one pace.
    alSourcef(each.voice, AL_PITCH, std::max(0.01f, source.pitch()));
    alSourcei(each.voice, AL_LOOPING, !each.isOneShot && source.loops());
}

// Lets the card go on, or rest, where this sound stands.
void follow(const Playing& each) {
    if (each.voice == 0) return;
    if (each.isPaused || isPaused)
        alSourcePause(each.voice);
    else
        alSourcePlay(each.voice);
}

void giveVoice(Playing& each) {
    if (!output().context) return;
    // Clears an older error, so that the check below speaks of alGenSources alone.
    alGetError();
    alGenSources(1, &each.voice);
    if (alGetError() != AL_NO_ERROR) {  // the card has no more
        // The entry stays in the list and is counted to its end without a voice.
        each.voice = 0;
        return;
    }
    alSourcei(each.voice, AL_SOURCE_RELATIVE, AL_TRUE);  // no sound has a place in the world
    alSourcei(each.voice, AL_BUFFER, ALint(bufferOf(*each.sound)));
    alSourcei(each.voice, AL_SAMPLE_OFFSET, ALint(each.position));
    adjust(each);
    follow(each);
}

void takeVoice(Playing& each) {
    if (each.voice == 0) return;
    alSourceStop(each.voice);
    alDeleteSources(1, &each.voice);
    each.voice = 0;
}

void begin(SoundSource& source, std::shared_ptr<SoundAsset> sound, float volume, bool isOneShot) {
    // An empty sound must not get in: step would take a remainder by its length of 0.
    if (!sound || sound->samples.empty() || !source.isRunning()) return;
    playing.push_back(
        {.source = &source, .sound = std::move(sound), .volume = volume, .isOneShot = isOneShot});
    giveVoice(playing.back());
}

// The voice goes before the entry. Playing has no destructor to free it, and the entry may hold
// the last reference to the asset, whose buffer can't be deleted while a voice uses it.
template <class Condition>
void end(Condition isOver) {
    std::erase_if(playing, [&](Playing& each) {
        if (!isOver(each)) return false;
        takeVoice(each);
        return true;
    });
}

Playing* ownSoundOf(const SoundSource& source) {
    const auto found = std::find_if(playing.begin(), playing.end(), [&](const Playing& each) {
        return each.source == &source && !each.isOneShot;
    });
    return found == playing.end() ? nullptr : &*found;
}

void adjustAll(const SoundSource& source) {
    for (const Playing& each : playing) {
        if (each.source == &source) adjust(each);
    }
}

void openCard() {
    // A machine without a card is no fault, but the libraries below would complain at length.
    ::setenv("ALSOFT_LOGLEVEL", "0", 0);
    if (!std::filesystem::exists("/dev/snd")) ::setenv("ALSOFT_DRIVERS", "pulse", 0);
    output().device = alcOpenDevice(nullptr);
    if (!output().device) return;
    output().context = alcCreateContext(output().device, nullptr);
    alcMakeContextCurrent(output().context);
    alListenerf(AL_GAIN, masterVolume);
    // Sounds that began without a card, or lost their voices in closeCard, go on from their
    // counted positions.
    for (Playing& each : playing) giveVoice(each);
}

void closeCard() {
    if (!output().device) return;
    // The order matters: OpenAL deletes no buffer that a voice still holds, and closes no device
    // that still has a context.
    for (Playing& each : playing) takeVoice(each);
    for (const auto& [sound, buffer] : output().buffers) alDeleteBuffers(1, &buffer);
    alcMakeContextCurrent(nullptr);
    if (output().context) alcDestroyContext(output().context);
    alcCloseDevice(output().device);
    // Forgets the buffer names too, as they belonged to the closed device; bufferOf uploads again.
    output() = {};
}

// Waves of 16 bits and one or two channels; two are mixed into one.
std::shared_ptr<Asset> readWave(const std::string& file, std::string_view address) {
    std::ifstream stream(file, std::ios::binary);
    const auto read = [&](auto& record) {
        return bool(stream.read(reinterpret_cast<char*>(&record), sizeof record));
    };
    struct {
        char kind[4];
        std::uint32_t size;
    } part;
    struct {
        std::uint16_t kind, channels;
        std::uint32_t rate, bytesASecond;
        std::uint16_t bytesATime, bits;
    } format{};
    auto sound = std::make_shared<SoundAsset>();
    const auto fileSize = std::streamoff(std::filesystem::file_size(file));
    // Parts begin after a header of 12 bytes. Each has 8 bytes ahead of its content, and odd
    // content is padded: 5 bytes move on by 8 + 5 + 1 = 14.
    for (std::streamoff at = 12; stream.seekg(at) && read(part); at += 8 + part.size + part.size % 2) {
        const std::string_view kind(part.kind, sizeof part.kind);
        if (kind == "fmt ") read(format);
        // The format starts as zeros, so data ahead of its format is passed over. The subtraction
        // is unsigned: 0 channels wrap to a huge number and fail as 3 do.
        if (kind != "data" || format.kind != 1 || format.bits != 16 || format.channels - 1u > 1) continue;
        sound->rate = int(format.rate);
        std::vector<std::int16_t>& samples = sound->samples;
        // A part may claim more than the file holds: 1000 bytes at 36 in a file of 444 leave 444 -
        // 36 - 8 = 400, or 200 samples.
        samples.resize(std::size_t(std::min<std::streamoff>(part.size, fileSize - at - 8)) / 2);
        stream.read(reinterpret_cast<char*>(samples.data()), std::streamsize(samples.size() * 2));
        if (format.channels == 1) continue;
        for (std::size_t i = 0; i + 1 < samples.size(); i += 2)
            samples[i / 2] = std::int16_t((samples[i] + samples[i + 1]) / 2);
        samples.resize(samples.size() / 2);
    }
    if (!sound->samples.empty() && sound->rate > 0) return sound;
    logError("SoundAsset", "\"" + std::string(address) + "\" isn't a wave of 16 bits");
    return nullptr;
}

const bool isKnown = (AssetLibrary::add("SoundAsset", {"sounds", {".wav"}, readWave}), true);

}  // namespace

// The map goes by address, so the entry must leave it before another asset can land in the same
// place.
SoundAsset::~SoundAsset() {
    const auto known = output().buffers.find(this);
    if (known == output().buffers.end()) return;
    alDeleteBuffers(1, &known->second);
    output().buffers.erase(known);
}

// The old own sound ends first, which keeps it the only one, and ends even if begin refuses the
// new one.
void SoundSource::play() {
    end([this](const Playing& each) { return each.source == this && !each.isOneShot; });
    begin(*this, sound, 1, false);
}

void SoundSource::playOnce(std::shared_ptr<SoundAsset> sound, float volume) {
    begin(*this, std::move(sound), volume, true);
}

void SoundSource::stop() {
    end([this](const Playing& each) { return each.source == this; });
}

static void hold(const SoundSource& source, bool isHeld) {
    for (Playing& each : playing) {
        if (each.source != &source) continue;
        each.isPaused = isHeld;
        follow(each);
    }
}
void SoundSource::pause() { hold(*this, true); }
void SoundSource::resume() { hold(*this, false); }

bool SoundSource::isPlaying() const {
    return std::any_of(playing.begin(), playing.end(),
                       [this](const Playing& each) { return each.source == this; });
}

std::int64_t SoundSource::position() const {
    const Playing* own = ownSoundOf(*this);
    return own ? std::int64_t(own->position) : 0;
}

void SoundSource::volume(float volume) {
    volume_ = volume;
    adjustAll(*this);
}
void SoundSource::pitch(float pitch) {
    pitch_ = pitch;
    adjustAll(*this);
}
void SoundSource::muted(bool muted) {
    muted_ = muted;
    adjustAll(*this);
}
void SoundSource::loops(bool loops) {
    loops_ = loops;
    adjustAll(*this);
}

void SoundSource::whenEnabled() {
    if (playsAtOnce && !hasPlayed_) play();
    // Set even when nothing was played, so turning playsAtOnce on later starts nothing at the next
    // enabling.
    hasPlayed_ = true;
}
void SoundSource::whenDisabled() { stop(); }

void Speaker::volume(float volume) {
    masterVolume = std::max(0.0f, volume);
    if (output().context) alListenerf(AL_GAIN, masterVolume);
}

void Speaker::start(bool hasSoundCard) {
    isPaused = false;
    if (hasSoundCard) openCard();
}

static double heardSeconds = 0;
double soundTime() { return heardSeconds; }

void Speaker::step(double seconds) {
    heardSeconds += seconds;
    end([seconds](Playing& each) {
        if (!each.source) return true;
        // Asked before isNew, so a sound held since it began is still new when it resumes.
        if (each.isPaused) return false;
        // It counts from now on: the frame in which it began may have taken long before it.
        if (std::exchange(each.isNew, false)) return false;
        const auto count = double(each.sound->samples.size());
        each.position += seconds * each.sound->rate * std::max(0.01f, each.source->pitch());
        if (each.position < count) return false;
        if (each.isOneShot || !each.source->loops()) return true;
        // Keeps the overshoot, so that loops don't drift: 2300 in a sound of 1000 goes on at 300.
        each.position = std::fmod(each.position, count);
        return false;
    });
}

void Speaker::pause(bool paused) {
    isPaused = paused;
    // Sounds paused on their own stay so when the rest goes on, since follow asks both flags.
    for (const Playing& each : playing) follow(each);
}

void Speaker::reset() {
    if (!output().device) return;
    closeCard();
    openCard();
}

void Speaker::stop() {
    closeCard();
    playing.clear();
}
