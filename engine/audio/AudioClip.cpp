#include "engine/audio/AudioClip.h"

#include <algorithm>

#include "engine/audio/Synthesizer.h"
#include "engine/base/Types.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

// "C#4"; nothing for what is no note.
std::optional<float> FrequencyOf(std::string_view name) {
    constexpr int halfTones[] = {9, 11, 0, 2, 4, 5, 7};  // from C, for A to G
    if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') return {};
    int halfTone = halfTones[name[0] - 'A'];
    if (name[1] == '#') ++halfTone;
    if (name[1] == 'b') --halfTone;
    const std::string_view octave = name.substr(name[1] == '#' || name[1] == 'b' ? 2 : 1);
    if (octave.size() != 1 || octave[0] < '0' || octave[0] > '9') return {};
    constexpr int halfTonesToA4 = 57;
    return 440 * Pow(2, static_cast<float>((octave[0] - '0') * 12 + halfTone - halfTonesToA4) / 12);
}

std::string_view TakeUntil(std::string_view& text, std::string_view ends) {
    const std::string_view taken = text.substr(0, text.find_first_of(ends));
    text.remove_prefix(taken.size());
    return taken;
}

}  // namespace

bool TextForm<Melody>::Read(std::string_view text, Melody& melody) {
    Melody read;
    read.written = text;
    while (!text.empty()) {
        std::string_view played = TakeUntil(text, " ");
        text.remove_prefix(std::min<size_t>(text.size(), 1));
        if (played.empty() || played == "|") continue;

        std::string_view chord = TakeUntil(played, "*/");
        float beats = 1;
        if (!played.empty()) {
            const float number = ParseFloat(played.substr(1)).value_or(0);
            if (number <= 0) return false;
            beats = played[0] == '*' ? number : 1 / number;
        }
        for (bool hasMore = chord != "-"; hasMore;) {
            const std::optional<float> frequency = FrequencyOf(TakeUntil(chord, "+"));
            if (!frequency) return false;
            read.notes.push_back({read.beats, beats, *frequency});
            hasMore = !chord.empty();
            if (hasMore) chord.remove_prefix(1);
        }
        read.beats += beats;
    }
    melody = std::move(read);
    return true;
}

void AudioVoice::Describe(Fields& fields) {
    FIELDS(wave);
    FIELD(notes, Required());
    FIELD(times, Between(1, 1000));
    FIELD(volume, Between(0, 1));
    FIELD(attack, Between(0, 60));
    FIELD(decay, Between(0, 60));
    FIELD(release, Between(0, 60));
    FIELD(slide, Between(-60, 60));
}

float AudioClip::Seconds() const {
    float seconds = 0;
    for (const AudioVoice& voice : voices) {
        const float end = voice.notes.Beats() * static_cast<float>(voice.times) * 60 / tempo;
        seconds = std::max(seconds, seamless ? end : end + voice.release);
    }
    return seconds;
}

const std::vector<float>& AudioClip::Samples() const {
    if (samples.empty()) samples = Synthesize(*this);
    return samples;
}

void AudioClip::Describe(Fields& fields) {
    FIELD(tempo, Between(1, 10000));
    FIELDS(seamless);
    FIELD(voices, AtLeast(1));
}

}  // namespace dawn
