#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/content/Asset.h"

namespace dawn {

class Types;

// Notes as one writes them: "C4 E4 G4*2 - A3+C4+E4 | Bb4/2 F#4/2". Each lasts a beat, or so many (*) or such a part of
// one (/); - is a rest, + makes a chord, and | may divide them for the eye.
class Melody {
public:
    struct Note {
        float start = 0, beats = 1;
        float frequency = 0;  // in hertz
    };
    const std::vector<Note>& Notes() const { return notes; }
    float Beats() const { return beats; }

private:
    friend struct TextForm<Melody>;
    std::string written;
    std::vector<Note> notes;
    float beats = 0;
};

template <>
struct TextForm<Melody> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "notes such as \"C4 E4 G4*2\"";
    static std::string Write(const Melody& melody) { return melody.written; }
    static bool Read(std::string_view text, Melody& melody);
};

#define AUDIO_WAVES(X) X(Sine, 0) X(Soft, 1) X(Reed, 2) X(Bright, 3) X(Noise, 4)
NAMED_ENUM(AudioWave, int32_t, AUDIO_WAVES)

// One instrument of a clip and what it plays.
struct AudioVoice {
    AudioWave wave = AudioWave::Sine;
    Melody notes;   // of noise: where it is loudest
    int times = 1;  // the notes are played so often in a row
    float volume = 1;
    float attack = 0.005f;  // seconds until a note is at its loudest,
    float decay = 0;        // from there to a third of that, or 0 to hold it,
    float release = 0.03f;  // and from its end to silence
    float slide = 0;        // half-tones that each note rises by

    void Describe(Fields& fields);
};

// A sound, put together from tones and noises:
//
//     AudioClip: { Coins: { tempo: 600, voices: [{ notes: "E6 A6*3", decay: 0.2 }] } }
class AudioClip : public Asset {
public:
    static constexpr int SampleRate = 24000;

    float tempo = 120;  // beats a minute
    // For clips that are repeated: what still sounds at their end goes on over their beginning.
    bool seamless = false;
    std::vector<AudioVoice> voices;

    float Seconds() const;
    // From -1 to 1. Made when it is first heard.
    const std::vector<float>& Samples() const;

    void Describe(Fields& fields) override;

private:
    mutable std::vector<float> samples;
};

void RegisterAudio(Types& types);

}  // namespace dawn
