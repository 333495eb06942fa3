#pragma once

#include "engine/base/Fields.h"
#include "engine/content/Asset.h"

namespace dawn {

#define AUDIO_WAVES(X)                                                              \
    X(Sine, 0) X(Soft, 1) X(Reed, 2) X(Bright, 3) X(Noise, 4) /* hiss around a note */ \
    X(Hollow, 5) X(Saw, 6) X(String, 7) /* plucked */ X(Voice, 8) /* sings or mumbles */
NAMED_ENUM(AudioWave, int32_t, AUDIO_WAVES)

// How each note of an instrument sounds.
struct Timbre {
    AudioWave wave = AudioWave::Sine;
    float attack = 0.005f;  // seconds until a note is at its loudest
    float decay = 0;        // seconds from there until a third of it is left, or 0 to hold it
    float release = 0.03f;  // seconds from the end of the note to silence
    float slide = 0;        // half-tones that each note rises by, as it decays
    float brightness = 0;   // overtones that are heard when it is loudest, and fewer as it fades; 0 for all
    float ratio = 1;        // a second tone, so many times as high, makes it sound struck: bells, wood, glass
    float strike = 0;       // how strong that second tone is
    float width = 0;        // half-tones between its left and its right half
    float vibrato = 0;      // half-tones
    float wander = 0;       // half-tones that it drifts by, without aim; hiss gets louder and softer with it
    float room = 0.15f;     // how much of it comes back from the walls

    void Describe(Fields& fields);
};

// An instrument that several clips play.
//
//     Instrument: { Harp: { wave: "String", decay: 1.2, room: 0.3 } }
class Instrument : public Asset {
public:
    Timbre timbre;
    void Describe(Fields& fields) override { timbre.Describe(fields); }
};

}  // namespace dawn
