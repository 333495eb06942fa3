#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/Instrument.h"
#include "engine/audio/Melody.h"

namespace dawn {

class Types;
struct Score;

// One part of a clip: who plays, and what.
struct AudioVoice {
    Handle<Instrument> instrument;  // none: the voice itself has the fields of a Timbre
    Timbre timbre;
    Melody notes;          // played over and over
    float higher = 0;      // half-tones
    int times = 1;         // how often the notes are played, in a clip without sections
    float octave = 4;      // where the roots of the chords lie; 2.5 is from F#2 to F3
    bool isClose = false;  // each step sounds in that octave, so that chords follow each other smoothly
    float volume = 1;
    float pan = 0;  // from -1, left, to 1, right

    // The rest is for a clip with sections. There a voice plays the theme if it has nothing of its own.
    std::string only;                          // the sections in which it plays, such as "BC"; "" for all
    OrderedMap<std::string, Melody> melodies;  // what it plays in a section instead of the theme
    float often = 1;                           // the share of its sections in which it plays
    std::string mood;                          // it is heard only as far as this mood is set: see AudioMixer::SetMood

    const Timbre& Sound() const { return instrument ? instrument->timbre : timbre; }
    void Describe(Fields& fields);
};

// A sound, played by the game's own instruments whenever it is heard:
//
//     AudioClip: { Coins: { tempo: 600, voices: [{ notes: "E6 A6*3", decay: 0.2 }] } }
//
// Music has sections with their chords, and a form in which they follow each other:
//
//     AudioClip: { Evening: {
//         tempo: 80, chords: { A: "Dm*4 Bb*4", B: "F*4 C*4" }, form: "AABA", theme: { B: "A4*6 G4*2" },
//         voices: [{ instrument: "Bass", notes: "1*3 5", octave: 2 }, { instrument: "Flute" }],
//     } }
class AudioClip : public Asset {
public:
    float tempo = 120;                        // beats a minute
    OrderedMap<std::string, Harmony> chords;  // the chords of each section
    OrderedMap<std::string, Melody> theme;    // the melody of each section that has one
    std::string form;                         // a letter for each section that is played
    float varies = 0.15f;  // a playing is higher or lower by up to so many half-tones, unless it is repeated
    std::vector<AudioVoice> voices;

    // The time to the end of its last note.
    float Seconds() const;
    // What its players need of it, who may go on when the clip is gone. It is written when the clip is first heard.
    std::shared_ptr<const Score> GetScore() const;

    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;

private:
    mutable std::shared_ptr<const Score> score;
};

void RegisterAudio(Types& types);

}  // namespace dawn
