/*
 * Reads written notes and chords into lists with their starts and lengths in beats. ReadInTurn
 * splits the text at spaces, works out the beats of each word and hands the rest of it to a
 * function from Melody's or Harmony's Read. The small Take functions shorten the text that they
 * are given, so their order matters. One unreadable word refuses the whole text.
 */
#include "engine/audio/Melody.h"

#include <algorithm>
#include <optional>

#include "engine/text/Format.h"

namespace dawn {

namespace {

std::string_view TakeUntil(std::string_view& text, std::string_view ends) {
    // Without any of the ends, this takes all that is left. The end itself stays in the text for
    // the caller.
    const std::string_view taken = text.substr(0, text.find_first_of(ends));
    text.remove_prefix(taken.size());
    return taken;
}

bool TakeEnd(std::string_view& text, char end) {
    const bool isThere = text.ends_with(end);
    if (isThere) text.remove_suffix(1);
    return isThere;
}

// "C#", "Bb": from 0 for C to 11 for B. Takes it off the text.
std::optional<int> TakePitch(std::string_view& text) {
    constexpr int halfTones[] = {9, 11, 0, 2, 4, 5, 7};  // for A to G
    if (text.empty() || text[0] < 'A' || text[0] > 'G') return {};
    int halfTone = halfTones[text[0] - 'A'];
    text.remove_prefix(1);
    if (text.starts_with('#')) ++halfTone;
    else if (text.starts_with('b')) --halfTone;
    else return halfTone;
    text.remove_prefix(1);
    // A flat C would be -1; adding 12 first makes it 11.
    return (halfTone + 12) % 12;
}

// What is written, one after the other, each with its beats. Gives the beats of all, or none when it can't be read.
template <class Take>
std::optional<float> ReadInTurn(std::string_view text, Take take) {
    float start = 0;
    while (!text.empty()) {
        std::string_view word = TakeUntil(text, " ");
        // The last word has no space after it, hence the limit. Several spaces in a row give empty
        // words, which are skipped like bars.
        text.remove_prefix(std::min<size_t>(text.size(), 1));
        if (word.empty() || word == "|") continue;
        const std::string_view what = TakeUntil(word, "*/");
        float beats = 1;
        if (!word.empty()) {
            const float number = ParseFloat(word.substr(1)).value_or(0);
            // Refusing 0 also keeps the division below from failing. "C4*2" lasts 2 beats, "C4/2"
            // half of one.
            if (number <= 0) return {};
            beats = word[0] == '*' ? number : 1 / number;
        }
        if (!take(what, start, beats)) return {};
        start += beats;
    }
    return start;
}

// "A4", or a step such as "5".
bool ReadNote(std::string_view text, Melody::Note& note) {
    if (!text.empty() && text[0] >= '1' && text[0] <= '9') {
        const std::optional<float> step = ParseFloat(text);
        note.step = step ? static_cast<int>(*step) : 0;
        return note.step > 0 && note.step < 30;
    }
    const bool isBelowC = text.starts_with("Cb");
    const std::optional<int> pitch = TakePitch(text);
    if (!pitch || text.size() != 1 || text[0] < '0' || text[0] > '9') return false;
    // Cb belongs to the octave above its sound: Cb4 is 4 * 12 + 11 - 12 = 47, the same as B3.
    note.halfTone = static_cast<float>((text[0] - '0') * 12 + *pitch - (isBelowC ? 12 : 0));
    return true;
}

constexpr std::array<int, 7> Major{0, 2, 4, 5, 7, 9, 11}, Minor{0, 2, 3, 5, 7, 8, 10}, Seventh{0, 2, 4, 5, 7, 9, 10},
    Dorian{0, 2, 3, 5, 7, 9, 10}, Suspended{0, 2, 5, 5, 7, 9, 10}, Diminished{0, 1, 3, 5, 6, 8, 9};

const std::array<int, 7>* ScaleOf(std::string_view kind) {
    constexpr std::pair<std::string_view, const std::array<int, 7>*> scales[] = {
        {"", &Major}, {"m", &Minor}, {"7", &Seventh}, {"m6", &Dorian}, {"sus", &Suspended}, {"dim", &Diminished}};
    // These tables last as long as the program, so chords can keep plain pointers to them.
    const auto* found = std::ranges::find(scales, kind, [](const auto& scale) { return scale.first; });
    return found == std::end(scales) ? nullptr : found->second;
}

}  // namespace

bool TextForm<Melody>::Read(std::string_view text, Melody& melody) {
    // Filled aside, so that the caller's melody stays as it was when the text can't be read.
    Melody read;
    read.written = text;
    const std::optional<float> beats = ReadInTurn(text, [&](std::string_view chord, float start, float length) {
        if (chord == "-") return true;
        // The marks count for all notes of the word and are taken from its end, so "C4!?" is read
        // but "C4?!" is not.
        const bool isRare = TakeEnd(chord, '?'), isAccent = TakeEnd(chord, '!');
        for (bool hasMore = true; hasMore;) {
            Melody::Note note{.start = start, .beats = length, .strength = isAccent ? 1.5f : 1, .isRare = isRare};
            if (!ReadNote(TakeUntil(chord, "+"), note)) return false;
            read.notes.push_back(note);
            hasMore = !chord.empty();
            // After a last + nothing is left, and the next round refuses the empty note.
            if (hasMore) chord.remove_prefix(1);
        }
        return true;
    });
    if (!beats) return false;
    read.beats = *beats;
    melody = std::move(read);
    return true;
}

bool TextForm<Harmony>::Read(std::string_view text, Harmony& harmony) {
    Harmony read;
    read.written = text;
    const std::optional<float> beats = ReadInTurn(text, [&](std::string_view chord, float start, float length) {
        const std::optional<int> root = TakePitch(chord);
        // TakePitch has to come first: of "Bb7" it leaves "7", which names the scale.
        const std::array<int, 7>* scale = ScaleOf(chord);
        if (!root || !scale) return false;
        read.chords.push_back({start, length, *root, scale});
        return true;
    });
    if (!beats || read.chords.empty()) return false;
    read.beats = *beats;
    harmony = std::move(read);
    return true;
}

const Harmony::Chord& Harmony::At(float beat) const {
    // Starts only grow, so the chord before the first later one is meant. With starts 0, 4 and 6,
    // beat 5 gives the one at 4. The small addition lets 3.9999 count as 4. There must be at least
    // one chord, which Read makes sure of.
    const auto after = std::ranges::upper_bound(chords, beat + 0.001f, {}, &Chord::start);
    return after == chords.begin() ? chords.front() : *(after - 1);
}

}  // namespace dawn
