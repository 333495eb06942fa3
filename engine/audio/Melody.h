#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

// Music as one writes it. Everything lasts a beat, or so many ("C4*2") or such a part of one ("C4/2"). Bars may be
// divided by | for the eye.
namespace dawn {

// "C4 E4 G4*2 - A3+C4+E4 | Bb4/2 F#4!/2": - is a rest, + makes several sound together, ! is an accent, and what has a ?
// is played only now and then.
//
// Numbers are steps of the chord that the clip has at that time, so that one figure fits all of them: "1 5 8 10" goes
// up from its root by the fifth and the octave to the third above that.
class Melody {
public:
    struct Note {
        float start = 0, beats = 1;
        float halfTone = 0;  // from C0 on; 57 is A4 with its 440 hertz
        int step = 0;        // of the chord, from 1 on; 0 for a note of its own
        float strength = 1;
        bool isRare = false;
    };
    const std::vector<Note>& Notes() const { return notes; }
    float Beats() const { return beats; }

private:
    friend struct TextForm<Melody>;
    std::string written;
    std::vector<Note> notes;
    float beats = 0;
};

// "Dm*4 Bb*2 C7*2": chords, one after the other.
class Harmony {
public:
    struct Chord {
        float start = 0, beats = 1;
        int root = 0;                       // from 0 for C to 11 for B
        const std::array<int, 7>* scale{};  // the chord's steps, in half-tones above the root
    };
    float Beats() const { return beats; }
    const Chord& At(float beat) const;

private:
    friend struct TextForm<Harmony>;
    std::string written;
    std::vector<Chord> chords;
    float beats = 0;
};

template <>
struct TextForm<Melody> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "notes such as \"C4 E4 G4*2\"";
    static std::string Write(const Melody& melody) { return melody.written; }
    static bool Read(std::string_view text, Melody& melody);
};

template <>
struct TextForm<Harmony> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "chords such as \"Dm*4 Bb*2 C7*2\"";
    static std::string Write(const Harmony& harmony) { return harmony.written; }
    static bool Read(std::string_view text, Harmony& harmony);
};

}  // namespace dawn
