// Makes a sound out of a few lines of text: sound_maker OUTPUT_FOLDER FILE.txt...
//
// Each line is one voice: when it begins, its instrument, its pitch, its length in seconds and its volume.
//
//     0.00 bell  E6     0.3 0.5     a struck wooden bar; rings out
//     0.05 pop   C5>G5  0.1 0.6     a round drop that glides from pitch to pitch
//     0.00 soft  C4     0.8 0.3     a warm held tone that comes and goes gently
//     0.00 hiss  C7>C5  0.3 0.2     a breath of air; the pitch says how bright it is
//     0.00 drum  C3>C2  0.4 0.8     a low skin, struck softly
//     0.00 reed  F5>D5  0.1 0.3     a toy that is squeezed: nasal and buzzing
//
// The line "round" is for what is played round and round: its end rings on into its beginning. A line that
// begins with "#" is a comment. A phone's own speaker gives little below G4, so what counts lies above it.
// All sounds stand in the same small room and none has a hard edge, which is what makes them one family.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

static constexpr int Rate = 44100;
static constexpr double Pi = 3.14159265358979323846;

using Samples = std::vector<double>;

struct Voice {
    double begin = 0;
    std::string instrument;
    double from = 0, to = 0;  // hertz
    double length = 0, volume = 0;
};

// "C4", "F#5", "Bb3"; A4 is 440 hertz.
static double pitchOf(const std::string& name) {
    static const std::string letters = "C D EF G A B";
    const std::size_t step = name.empty() ? std::string::npos : letters.find(name[0]);
    if (step == std::string::npos || name[0] == ' ') throw std::runtime_error("\"" + name + "\" is no pitch");
    int tone = int(step);
    std::size_t at = 1;
    if (name.substr(at, 1) == "#") {
        ++tone;
        ++at;
    }
    if (name.substr(at, 1) == "b") {
        --tone;
        ++at;
    }
    const int octave = std::stoi(name.substr(at));
    return 440 * std::pow(2, (tone - 9) / 12.0 + octave - 4);
}

static Voice parse(const std::string& line) {
    Voice voice;
    std::string pitch;
    std::istringstream words(line);
    if (!(words >> voice.begin >> voice.instrument >> pitch >> voice.length >> voice.volume))
        throw std::runtime_error("expected: begin instrument pitch length volume");
    const std::size_t glide = pitch.find('>');
    voice.from = pitchOf(pitch.substr(0, glide));
    voice.to = glide == std::string::npos ? voice.from : pitchOf(pitch.substr(glide + 1));
    return voice;
}

// How loud a voice is after a part of its length: up within a few milliseconds, then down.
static double ringing(double seconds, double length) {
    return std::min(1.0, seconds / 0.003) * std::exp(-5 * seconds / length);
}
static double swelling(double part) { return std::pow(std::sin(Pi * std::sqrt(part)), 2); }

static void play(const Voice& voice, Samples& out) {
    static std::mt19937 random(7);  // the same hiss at every build
    const auto first = std::size_t(voice.begin * Rate), count = std::size_t(voice.length * Rate);
    if (out.size() < first + count) out.resize(first + count);
    double turn = 0, slow = 0, slower = 0;
    for (std::size_t i = 0; i < count; ++i) {
        const double seconds = double(i) / Rate, part = double(i) / double(count);
        const double pitch = voice.from * std::pow(voice.to / voice.from, std::sqrt(part));
        turn += 2 * Pi * pitch / Rate;
        double value = 0;
        if (voice.instrument == "bell") {
            value = ringing(seconds, voice.length) * std::sin(turn) +
                    0.25 * ringing(seconds, voice.length * 0.3) * std::sin(3.93 * turn) +
                    0.08 * ringing(seconds, voice.length * 0.1) * std::sin(9.2 * turn);
        } else if (voice.instrument == "pop") {
            value = ringing(seconds, voice.length) * (std::sin(turn) + 0.15 * std::sin(2 * turn));
        } else if (voice.instrument == "soft") {
            value =
                swelling(part) * (std::sin(turn) + 0.2 * std::sin(2 * turn) + 0.1 * std::sin(3.01 * turn));
        } else if (voice.instrument == "hiss") {
            const double dull = 1 - std::exp(-2 * Pi * pitch / Rate);
            slow += dull * (std::uniform_real_distribution(-1.0, 1.0)(random) - slow);
            slower += dull * 0.3 * (slow - slower);
            value = 2 * swelling(part) * (slow - slower);
        } else if (voice.instrument == "drum") {
            value = ringing(seconds, voice.length) * std::tanh(1.5 * std::sin(turn));
        } else if (voice.instrument == "reed") {
            for (int overtone = 1; overtone <= 9; ++overtone)
                value += swelling(part) * std::sin(overtone * turn) / (1 + std::abs(overtone - 2));
        } else {
            throw std::runtime_error("There is no instrument \"" + voice.instrument + "\"");
        }
        // The last hundredth fades, so that nothing ends with a click.
        out[first + i] += voice.volume * value * std::min(1.0, (1 - part) * 100);
    }
}

// The room: a few faint echoes at lengths that have nothing in common.
static void addRoom(Samples& samples, bool isRound) {
    if (!isRound) samples.resize(samples.size() + Rate / 6);
    const Samples dry = samples;
    for (const auto& [seconds, volume] :
         {std::pair(0.0113, 0.16), {0.0191, 0.12}, {0.0307, 0.09}, {0.0521, 0.05}}) {
        const auto delay = std::size_t(seconds * Rate);
        double soft = 0;
        for (std::size_t i = 0; i < dry.size(); ++i) {
            soft += 0.35 * (dry[i] - soft);
            samples[(i + delay) % samples.size()] += volume * soft;
        }
    }
}

static void write(const std::string& file, const Samples& samples) {
    std::string data;
    const auto number = [&](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) data += char(value >> (8 * i) & 255);
    };
    const auto size = std::uint32_t(samples.size() * 2);
    data += "RIFF";
    number(36 + size, 4);
    data += "WAVEfmt ";
    const std::pair<std::uint32_t, int> format[] = {{16, 4},       {1, 2}, {1, 2}, {Rate, 4},
                                                    {Rate * 2, 4}, {2, 2}, {16, 2}};
    for (const auto& [value, bytes] : format) number(value, bytes);
    data += "data";
    number(size, 4);
    for (const double sample : samples) number(std::uint32_t(std::int16_t(32000 * std::tanh(sample))), 2);
    std::ofstream(file, std::ios::binary).write(data.data(), std::streamsize(data.size()));
}

int main(int count, char** arguments) {
    for (int i = 2; i < count; ++i) {
        const std::filesystem::path file = arguments[i];
        std::ifstream text(file);
        Samples samples;
        std::string line;
        bool isRound = false;
        for (int number = 1; std::getline(text, line); ++number) {
            if (line.starts_with('#') || line.find_first_not_of(" \t\r") == std::string::npos) continue;
            try {
                if (line == "round")
                    isRound = true;
                else
                    play(parse(line), samples);
            } catch (const std::exception& fault) {
                std::cerr << file.string() << ':' << number << ": " << fault.what() << '\n';
                return 1;
            }
        }
        addRoom(samples, isRound);
        write(std::filesystem::path(arguments[1]) / file.filename().replace_extension(".wav"), samples);
    }
}
