/*
 * Turns the description of a clip into a Score, the list of notes that a performance plays.
 * GetScore writes it at the first request and keeps it: each voice becomes a part, each section a
 * list of notes for each voice, and steps of a scale become half-tones by the chord that sounds at
 * that moment. OnLoaded drops a form that names a section without chords, and both Seconds and
 * GetScore rely on this when they look sections up.
 */
#include "engine/audio/AudioClip.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Performance.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"

namespace dawn {

namespace {

float HalfToneOf(const Melody::Note& note, const AudioVoice& voice, const Harmony::Chord& chord) {
    // Step 0 marks a note with a pitch of its own, which no chord changes.
    if (note.step == 0) return note.halfTone + voice.higher;
    // The octave from which on the roots lie, and the place of this one in it.
    const int low = static_cast<int>(std::lround(voice.octave * 12));
    // The remainder is taken twice because it can be negative. With octave 2.5, low is 30; a chord
    // root of 5 gives -25 % 12 = -1, then 11, so the root is 41.
    const int root = low + ((chord.root - low) % 12 + 12) % 12;
    const int step = note.step - 1;
    // Step 1 is the root itself. Step 8 is 7 after the subtraction, the first of the scale again
    // and 12 half-tones higher.
    const int halfTone = root + (*chord.scale)[static_cast<size_t>(step % 7)] + step / 7 * 12;
    // With low at 48, a close voice turns 64 into 48 + 16 % 12 = 52.
    return static_cast<float>(voice.isClose ? low + (halfTone - low) % 12 : halfTone) + voice.higher;
}

// Over and over, up to the end of the section.
std::vector<Score::Note> Write(const Melody& melody, const AudioVoice& voice, const Harmony& chords, float beats) {
    std::vector<Score::Note> written;
    // A melody without length would never reach the end of the loop below.
    if (melody.Beats() <= 0) return written;
    // The small margin keeps rounding from starting the melody once more just before the end.
    for (float start = 0; start < beats - 0.001f; start += melody.Beats()) {
        for (const Melody::Note& note : melody.Notes()) {
            const float at = start + note.start;
            // Relies on notes sorted by their start. A note that begins in time keeps its full
            // length, even past the end.
            if (at >= beats - 0.001f) break;
            const float halfTone = HalfToneOf(note, voice, chords.At(at));
            written.push_back({at, note.beats, halfTone, note.strength, note.isRare});
        }
    }
    return written;
}

}  // namespace

void Timbre::Describe(Fields& fields) {
    FIELDS(wave);
    FIELD(attack, Between(0, 60));
    FIELD(decay, Between(0, 60));
    FIELD(release, Between(0, 60));
    FIELD(slide, Between(-60, 60));
    FIELD(brightness, Between(0, 100));
    FIELD(ratio, Between(0.1, 30));
    FIELD(strike, Between(0, 20));
    FIELD(width, Between(0, 12));
    FIELD(vibrato, Between(0, 12));
    FIELD(wander, Between(0, 36));
    FIELD(room, Between(0, 1));
}

void AudioVoice::Describe(Fields& fields) {
    FIELDS(instrument);
    // The voice takes these as fields of its own, so a text can give `decay` directly in a voice.
    timbre.Describe(fields);
    FIELDS(notes, higher);
    FIELD(times, Between(1, 1000));
    FIELD(octave, Between(0, 9));
    FIELDS(isClose);
    FIELD(volume, Between(0, 1));
    FIELD(pan, Between(-1, 1));
    FIELDS(only, melodies);
    FIELD(often, Between(0, 1));
    FIELDS(mood);
}

float AudioClip::Seconds() const {
    const float beat = 60 / tempo;
    if (!form.empty()) {
        float beats = 0;
        // With tempo 80, a form AABA and 8 beats in each section, this gives 32 beats of 0.75
        // seconds, so 24 seconds.
        for (char section : form) beats += chords.Find(std::string(1, section))->Beats();
        return beats * beat;
    }
    float seconds = 0;
    for (const AudioVoice& voice : voices) {
        const float end = voice.notes.Beats() * static_cast<float>(voice.times) * beat;
        seconds = std::max(seconds, end + voice.Sound().release);
    }
    return seconds;
}

std::shared_ptr<const Score> AudioClip::GetScore() const {
    // Changes to the clip after the first request are not heard, because the score is kept.
    if (score) return score;
    auto written = std::make_shared<Score>();
    written->beat = 60 / tempo;
    for (const AudioVoice& voice : voices) {
        written->parts.push_back({voice.Sound(), voice.volume, voice.pan, voice.often,
                                  voice.mood.empty() ? nullptr : AudioMixer::Get().Mood(voice.mood)});
    }
    if (form.empty()) {
        // Without sections there are no chords to follow, so steps are counted in C.
        static const Harmony none = [] {
            Harmony c;
            TextForm<Harmony>::Read("C", c);
            return c;
        }();
        Score::Section& all = written->sections.emplace_back();
        written->form = {0};
        for (const AudioVoice& voice : voices) {
            const float beats = voice.notes.Beats() * static_cast<float>(voice.times);
            all.beats = std::max(all.beats, beats);
            all.notes.push_back(Write(voice.notes, voice, none, beats));
        }
    }
    std::string names;
    for (const auto& [name, harmony] : chords) {
        names += name;
        Score::Section& section = written->sections.emplace_back(Score::Section{.beats = harmony.Beats()});
        for (const AudioVoice& voice : voices) {
            const Melody* melody = voice.melodies.Find(name);
            // A melody written for this section comes first, even if `only` leaves the section
            // out. Next come the voice's own notes, and the theme only for a voice that has
            // neither notes nor melodies.
            if (!melody && (voice.only.empty() || voice.only.find(name) != std::string::npos)) {
                const bool hasOwn = voice.notes.Beats() > 0 || !voice.melodies.IsEmpty();
                melody = hasOwn ? &voice.notes : theme.Find(name);
            }
            // A silent voice gets an empty list, since the place in `notes` tells which part it
            // belongs to.
            section.notes.push_back(melody ? Write(*melody, voice, harmony, harmony.Beats())
                                           : std::vector<Score::Note>());
        }
    }
    // Sections lie in the order of `names`, so with A and B the form AABA becomes 0, 0, 1, 0. This
    // needs names of one letter.
    for (char section : form) written->form.push_back(names.find(section));
    return score = written;
}

void AudioClip::OnLoaded() {
    for (char section : form) {
        if (!chords.Contains(std::string(1, section))) {
            Assets::Get().Report(Name() + ": its form has a section without chords, " + section);
            // Without a form the clip counts as one without sections.
            form = "";
            return;
        }
    }
}

void AudioClip::Describe(Fields& fields) {
    FIELD(tempo, Between(1, 10000));
    FIELDS(chords, theme, form);
    FIELD(varies, Between(0, 12));
    FIELD(voices, AtLeast(1));
}

}  // namespace dawn
