/*
 * Turns the notes of a clip into one row of samples. Synthesize makes a buffer as long as the
 * clip, and Play adds each note to it, so that notes which overlap sum up. Play takes its samples
 * from a tone's table or from filtered hiss and shapes them with Loudness. The peak is brought
 * down only when all notes are in, as no single note can tell how high the sum will go.
 */
#include "engine/audio/Synthesizer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "engine/audio/AudioClip.h"

namespace dawn {

namespace {

constexpr float Rate = AudioClip::SampleRate;

// One swing of a tone, made of its overtones.
class Tone {
public:
    // The overtones are sines that start at zero, so the swing goes as far down as up, and
    // dividing by its highest value fits both sides into -1 to 1.
    Tone(std::initializer_list<float> overtones) {
        for (size_t i = 0; i < Size; ++i) {
            const float angle = 2 * Pi * static_cast<float>(i) / Size;
            int number = 0;
            for (float strength : overtones) values[i] += strength * Sin(angle * static_cast<float>(++number));
        }
        const float loudest = *std::ranges::max_element(values);
        for (float& value : values) value /= loudest;
    }
    // At a part of the swing, from 0 to 1.
    float At(float phase) const {
        const float place = phase * Size;
        const size_t index = static_cast<size_t>(place);
        // Both places wrap, so the last value blends into the first, and a phase of 1 reads like
        // 0.
        const float next = values[(index + 1) % Size], here = values[index % Size];
        return here + (next - here) * (place - static_cast<float>(index));
    }

private:
    static constexpr size_t Size = 1024;
    std::array<float, Size> values{};
};

const Tone& ToneOf(AudioWave wave) {
    static const Tone sine{1}, soft{1, 0, -0.111f, 0, 0.04f}, reed{1, 0.1f, 0.33f, 0.05f, 0.2f, 0, 0.1f},
        bright{1, 0.5f, 0.33f, 0.25f, 0.2f};
    switch (wave) {
        case AudioWave::Soft: return soft;
        case AudioWave::Reed: return reed;
        case AudioWave::Bright: return bright;
        default: return sine;
    }
}

// Hiss, of which a filter leaves what lies around a frequency.
class Noise {
public:
    float Next(float frequency) {
        constexpr float width = 0.5f;
        // The limit on the frequency keeps step at 2 * sin(Pi / 6) = 1 or below, since this kind
        // of filter runs away when its step grows too large.
        const float step = 2 * std::sin(Pi * std::min(frequency, Rate / 6) / Rate);
        seed = seed * 1664525u + 1013904223u;
        const float hiss = static_cast<float>(seed >> 8) / 8388608.0f - 1;
        low += step * band;
        band += step * (hiss - low - width * band);
        return band;
    }

private:
    uint32_t seed = 1;
    float low = 0, band = 0;
};

// How loud a note is at a moment of it.
float Loudness(const AudioVoice& voice, float time, float length) {
    float loudness = voice.volume;
    if (time < voice.attack) loudness *= time / voice.attack;
    else if (voice.decay > 0) loudness *= std::exp((voice.attack - time) / voice.decay);
    // With a release of 0.2, a note is down to half its level 0.1 seconds after its length. A
    // release of 0 never divides here, because Play then stops at the length.
    if (time > length) loudness *= 1 - (time - length) / voice.release;
    return loudness;
}

void Play(const AudioVoice& voice, const Melody::Note& note, float start, float length, std::span<float> samples) {
    const Tone& tone = ToneOf(voice.wave);
    Noise noise;
    // The factor for one sample: a slide of 12 doubles the frequency over the note's length.
    const float rise = std::exp2(voice.slide / 12 / std::max(1.0f, length * Rate));
    float frequency = note.frequency, phase = 0;
    const size_t first = static_cast<size_t>(start * Rate);
    const size_t count = static_cast<size_t>((length + voice.release) * Rate);
    for (size_t i = 0; i < count; ++i) {
        const float value = voice.wave == AudioWave::Noise ? noise.Next(frequency) : tone.At(phase);
        // What sounds on past the end of the buffer is added at its beginning instead of being cut
        // off.
        samples[(first + i) % samples.size()] += value * Loudness(voice, static_cast<float>(i) / Rate, length);
        phase += frequency / Rate;
        phase -= std::floor(phase);
        frequency *= rise;
    }
}

}  // namespace

std::vector<float> Synthesize(const AudioClip& clip) {
    // There is at least one sample, because Play takes a remainder by the size.
    std::vector<float> samples(static_cast<size_t>(std::max(1.0f, std::ceil(clip.Seconds() * Rate))));
    const float beat = 60 / clip.tempo;
    for (const AudioVoice& voice : clip.voices) {
        for (int time = 0; time < voice.times; ++time) {
            const float start = voice.notes.Beats() * static_cast<float>(time);
            for (const Melody::Note& note : voice.notes.Notes()) {
                Play(voice, note, (start + note.start) * beat, note.beats * beat, samples);
            }
        }
    }
    // Starting from 1 leaves a quiet clip as it is, while a peak of 2 halves every sample.
    float loudest = 1;
    for (float sample : samples) loudest = std::max(loudest, std::abs(sample));
    for (float& sample : samples) sample /= loudest;
    return samples;
}

}  // namespace dawn
