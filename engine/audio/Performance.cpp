/*
 * Turns a score into sound, one block at a time. Performance::Play starts the notes that fall into
 * the block, lets each sounding note add its samples to a buffer of its part, and mixes the parts
 * into left, right and what goes to the walls. Room::Add then adds the echoes, and Limiter::Hold
 * comes last, as it has to see the final peaks. Phases, filters, strings and the place in the
 * score live on between blocks, so blocks have to be made in order, without gaps. Chance comes
 * from the seed alone.
 */
#include "engine/audio/Performance.h"

#include <algorithm>
#include <cmath>

namespace dawn {

namespace {

constexpr float Rate = AudioRate;

// ---- waves ----

// One swing of a tone, made of its overtones. High notes leave out those that nobody could hear.
class Wave {
public:
    static constexpr uint32_t Bits = 10, Size = 1 << Bits;

    template <class Strength>
    explicit Wave(Strength strengthOf) {
        // The swing grows overtone by overtone and is copied whenever their number reaches a power
        // of two: level 0 has 1, level 1 has 2, and level 6 has 64.
        std::array<float, Size> swing{}, sine;
        for (size_t i = 0; i < Size; ++i) sine[i] = std::sin(2 * Pi * static_cast<float>(i) / Size);
        for (size_t overtone = 1, level = 0; level < Levels; ++overtone) {
            const float strength = strengthOf(static_cast<int>(overtone));
            // An overtone is the same sine read in bigger steps: the third one at place 400 reads
            // 1200 % 1024 = 176.
            for (size_t i = 0; i < Size && strength != 0; ++i) swing[i] += strength * sine[i * overtone % Size];
            if (overtone != size_t{1} << level) continue;
            std::ranges::copy(swing, levels[level].begin());
            // The first value again after the last one, so that At can blend towards the next
            // entry without going around.
            levels[level++][Size] = swing[0];
        }
        // One factor for all levels. With a factor each, the keynote would jump in loudness
        // whenever a gliding pitch changes level.
        const float loudest = *std::ranges::max_element(levels[Levels - 1]);
        for (auto& level : levels) {
            for (float& value : level) value /= loudest;
        }
    }
    const float* For(float frequency) const {
        // The next level is taken only while its highest overtone stays below 0.42 of the rate,
        // since overtones above half the rate would come back as wrong tones. At 48000 samples a
        // second, a note of 440 hertz gets 32 overtones: 440 * 32 is 14080, but 440 * 64 exceeds
        // 20160.
        size_t level = 0;
        while (level + 1 < Levels && frequency * static_cast<float>(size_t{2} << level) < Rate * 0.42f) ++level;
        return levels[level].data();
    }

private:
    static constexpr size_t Levels = 7;  // up to 64 overtones
    std::array<std::array<float, Size + 1>, Levels> levels;
};

const Wave& WaveOf(AudioWave wave) {
    const auto listed = [](std::initializer_list<float> strengths) {
        return Wave([strengths](int overtone) {
            return static_cast<size_t>(overtone) <= strengths.size() ? strengths.begin()[overtone - 1] : 0;
        });
    };
    // Built once, at the first call, and kept until the program ends, so pointers into these
    // tables stay valid.
    static const Wave sine = listed({1}), soft = listed({1, 0, -0.111f, 0, 0.04f}),
                      reed = listed({1, 0.1f, 0.5f, 0.08f, 0.33f, 0.1f, 0.2f, 0, 0.12f, 0.05f, 0.08f, 0, 0.05f}),
                      bright = listed({1, 0.5f, 0.33f, 0.25f, 0.2f, 0.12f, 0.08f, 0.05f}),
                      hollow([](int overtone) { return overtone % 2 ? 1 / static_cast<float>(overtone) : 0; }),
                      saw([](int overtone) { return 1 / static_cast<float>(overtone); });
    switch (wave) {
        case AudioWave::Soft: return soft;
        case AudioWave::Reed: return reed;
        case AudioWave::Bright: return bright;
        case AudioWave::Hollow: return hollow;
        case AudioWave::Saw:
        case AudioWave::Voice: return saw;
        default: return sine;
    }
}

float At(const float* table, uint32_t phase) {
    constexpr uint32_t rest = 32 - Wave::Bits;
    // The upper 10 bits choose the entry, and the lower 22 say how far it is to the next one. Half
    // a swing, 1 << 31, is entry 512.
    const uint32_t index = phase >> rest;
    const float share = static_cast<float>(phase & ((1u << rest) - 1)) * (1.0f / (1u << rest));
    return table[index] + (table[index + 1] - table[index]) * share;
}

// A part of a swing as a phase, which goes around.
uint32_t Turn(float swings) { return static_cast<uint32_t>(static_cast<int64_t>(swings * 4294967296.0f)); }

// ---- filters ----

// Lets through what is below a frequency, or around it.
struct Filter {
    // What the filter remembers between samples. Whoever copies it for a loop has to write it
    // back, or the next block starts with a click.
    float first = 0, second = 0;

    struct Shape {
        Shape(float frequency, float width) {
            // The limits keep the tangent positive and finite; it would run off at half the rate.
            // The smaller the width, the narrower the band and the louder its middle, by 1 /
            // width.
            const float g = std::tan(Pi * std::clamp(frequency, 10.0f, Rate * 0.45f) / Rate);
            const float a = 1 / (1 + g * (g + width));
            kept = 2 * a - 1;
            passed = 2 * g * a;
            settled = g * passed;
        }
        float kept, passed, settled;
    };
    struct Passed {
        float low, band;
    };
    // Each sample has to wait for the one before it: as few steps as possible lie between them.
    Passed Pass(float value, const Shape& shape) {
        // Both new values need both old ones, so these are saved before either is overwritten.
        const float was = first, wasSecond = second;
        first = (shape.passed * value + shape.kept * was) - shape.passed * wasSecond;
        second = (shape.settled * value + shape.passed * was) + (1 - shape.settled) * wasSecond;
        return {(wasSecond + second) * 0.5f, (was + first) * 0.5f};
    }
};

// What a mouth does to a voice: two bands for each vowel.
constexpr Vector2 Vowels[] = {{730, 1090}, {570, 840}, {530, 1840}, {390, 1990}, {440, 1020}, {640, 1190}};

}  // namespace

// ---- a note ----

struct Performance::Sounding {
    // A note that is wide sounds a little differently on each side.
    struct Side {
        // `second` is the phase of the striking tone. `filter` shapes the tone or is the first
        // band of a voice, and `mouth` is the second band.
        uint32_t phase = 0, second = 0;
        Filter filter, mouth;
        Hiss hiss{1};
        // A ring with a little more than one swing of the string; `place` is where the next sample
        // is written, and `last` the sample heard before.
        std::vector<float> string;
        size_t place = 0;
        float last = 0;
    };
    // Points into the score, which the performance keeps alive.
    const Timbre* timbre;
    float frequency, strength, length;
    float time = 0;
    int from;  // the first sample that it has in its first block
    float drift;
    size_t vowel, nextVowel;
    std::array<Side, 2> sides;

    bool IsWide() const { return timbre->width > 0; }
    void Pluck(Side& side, float pitch);
    float Loudness(float at) const;
    bool IsOver() const {
        // After seven decays less than a thousandth is left, so a fading note may go before its
        // written length is over.
        return time >= length + timbre->release || (timbre->decay > 0 && time > timbre->attack + timbre->decay * 7);
    }
    void Play(AudioBuffer& heard);
    void Sound(Side& side, float pitch, float loudness, std::span<float> samples);
    void HissOnBothSides(float pitch, float apart, std::span<float> left, std::span<float> right);
    float Wander() const {
        return (std::sin(drift + time * 0.71f) + std::sin(drift * 3 + time * 1.63f) +
                std::sin(drift * 7 + time * 2.9f)) /
               3;
    }
};

float Performance::Sounding::Loudness(float at) const {
    float loudness = strength;
    // With an attack of 0 this is never so, and nothing is divided by 0. Strings don't fade here,
    // because their ring already loses strength in Sound.
    if (at < timbre->attack) loudness *= at / timbre->attack;
    else if (timbre->decay > 0 && timbre->wave != AudioWave::String) {
        loudness *= std::exp((timbre->attack - at) / timbre->decay);
    }
    // The release is a straight line to 0. It multiplies whatever the note has reached, even in
    // the middle of its attack.
    if (at > length) loudness *= std::max(0.0f, 1 - (at - length) / timbre->release);
    return loudness;
}

// A string begins to swing in no shape at all, and loses what is rough about it at each swing.
void Performance::Sounding::Pluck(Side& side, float pitch) {
    // The length is fixed by the first pitch; the four spare samples leave room for reading
    // between two of them.
    side.string.resize(static_cast<size_t>(Rate / pitch) + 4);
    const float sharp = timbre->brightness > 0 ? std::min(1.0f, timbre->brightness * pitch * 6 / Rate) : 1;
    float soft = 0, middle = 0, power = 0;
    // Each value moves from the one before towards fresh hiss by the share `sharp`: at 1 it is the
    // hiss itself, lower shares make a duller string.
    for (float& value : side.string) middle += value = soft += sharp * (side.hiss.Next() - soft);
    middle /= static_cast<float>(side.string.size());
    for (float& value : side.string) power += (value - middle) * (value - middle);
    // Brings every string to the same average strength of 0.4, however much the smoothing took
    // away. The tiny addition avoids dividing by 0.
    const float loudness = 0.4f / std::sqrt(power / static_cast<float>(side.string.size()) + 1e-9f);
    for (float& value : side.string) value = (value - middle) * loudness;
}

void Performance::Sounding::Sound(Side& side, float pitch, float loudness, std::span<float> samples) {
    switch (timbre->wave) {
        case AudioWave::Noise: {
            const Filter::Shape shape(pitch, 0.5f);
            Filter filter = side.filter;  // a copy, so that it stays in registers
            for (float& sample : samples) sample = filter.Pass(side.hiss.Next(), shape).band;
            side.filter = filter;
            return;
        }
        case AudioWave::String: {
            if (side.string.empty()) Pluck(side, pitch);
            const size_t size = side.string.size();
            // Averaging two samples below delays the swing by half a sample, which is taken off
            // here to stay in tune. The limit keeps the reading inside the ring when the pitch
            // slides down.
            const float way = std::min(Rate / pitch - 0.5f, static_cast<float>(size - 2));
            const size_t whole = static_cast<size_t>(way);
            const float share = way - static_cast<float>(whole);
            // Half, for the average of two samples, times the loss of one swing. After `decay`
            // seconds, that is pitch * decay swings, about a third is left. The least decay of
            // 0.05 also serves strings whose decay is 0.
            const float kept = 0.5f * std::exp(-1 / (pitch * std::max(timbre->decay, 0.05f)));
            size_t near = (side.place + size - whole) % size, far = (near + size - 1) % size;
            for (float& sample : samples) {
                sample = side.string[near] + (side.string[far] - side.string[near]) * share;
                side.string[side.place] = (sample + side.last) * kept;
                side.last = sample;
                // `far` is always the sample before `near`, so it takes the old place before
                // `near` moves on.
                far = near;
                if (++near == size) near = 0;
                if (++side.place == size) side.place = 0;
            }
            return;
        }
        default: break;
    }
    const float* table = WaveOf(timbre->wave).For(pitch);
    const uint32_t step = Turn(pitch / Rate);
    if (timbre->strike > 0) {
        static const float* sine = WaveOf(AudioWave::Sine).For(Rate);
        const uint32_t second = Turn(pitch * timbre->ratio / Rate);
        // Radians turned into swings. The bend follows the loudness, so a struck note starts rich
        // and gets purer as it fades.
        const float bend = timbre->strike * loudness / (2 * Pi);
        for (float& sample : samples) {
            // The sine is also negative. Turn goes through a signed number for this: -0.25 swings
            // become three quarters of one.
            sample = At(table, side.phase + Turn(bend * At(sine, side.second)));
            side.phase += step;
            side.second += second;
        }
    } else {
        for (float& sample : samples) {
            sample = At(table, side.phase);
            side.phase += step;
        }
    }
    if (timbre->wave == AudioWave::Voice) {
        // The mouth moves from one vowel to the other during the note and then stays; the small
        // addition allows notes without length.
        const Vector2 mouth = Lerp(Vowels[vowel], Vowels[nextVowel], std::min(1.0f, time / (length + 0.01f)));
        const Filter::Shape low(mouth.x * timbre->ratio, 0.25f), high(mouth.y * timbre->ratio, 0.15f);
        Filter first = side.filter, second = side.mouth;
        for (float& sample : samples) {
            // At its middle a band is 1 / width as loud, so the two come to 4 * 0.3 = 1.2 and
            // about 6.7 * 0.12 = 0.8.
            sample = first.Pass(sample, low).band * 0.3f + second.Pass(sample, high).band * 0.12f;
        }
        side.filter = first;
        side.mouth = second;
    } else if (timbre->brightness > 0) {
        // With a brightness of 4 and a loudness of 0.5, overtones up to about three times the
        // pitch get through; as the note fades, this closes in on the pitch itself.
        const Filter::Shape shape(pitch * (1 + timbre->brightness * loudness), 1.2f);
        Filter filter = side.filter;
        for (float& sample : samples) sample = filter.Pass(sample, shape).low;
        side.filter = filter;
    }
}

// Neither side waits for the other.
void Performance::Sounding::HissOnBothSides(float pitch, float apart, std::span<float> left, std::span<float> right) {
    // Gives what two calls of Sound would, but in one loop, so that the processor can work on both
    // filters at once. The width of 0.5 has to match the one there.
    const Filter::Shape low(pitch / apart, 0.5f), high(pitch * apart, 0.5f);
    Filter first = sides[0].filter, second = sides[1].filter;
    for (size_t i = 0; i < left.size(); ++i) {
        left[i] = first.Pass(sides[0].hiss.Next(), low).band;
        right[i] = second.Pass(sides[1].hiss.Next(), high).band;
    }
    sides[0].filter = first;
    sides[1].filter = second;
}

void Performance::Sounding::Play(AudioBuffer& heard) {
    // Only the first block starts late; from then on the note fills whole blocks.
    const int first = std::exchange(from, 0), count = AudioBlock - first;
    const float next = time + static_cast<float>(count) / Rate;
    float loudness = Loudness(time), end = Loudness(next);
    float halfTones = 0;
    if (timbre->slide != 0) {
        // With a decay, the slide slows down as the note fades. A held note rises evenly over its
        // length.
        const float share = timbre->decay > 0 ? 1 - std::exp(-time / timbre->decay) : time / std::max(length, 0.001f);
        halfTones = timbre->slide * share;
    }
    // Fades in during the first half second, and swings about 33 / 2π = 5 times a second. The
    // drift keeps notes that start together from trembling in step.
    if (timbre->vibrato > 0) halfTones += timbre->vibrato * std::min(1.0f, time * 2) * std::sin(time * 33 + drift);
    if (timbre->wander > 0) {
        const float wander = timbre->wander * Wander();
        halfTones += wander;
        if (timbre->wave == AudioWave::Noise) {
            // Eight half-tones up make the hiss twice as loud. Start and end get the same factor,
            // so the slope between them fits.
            const float gust = std::exp2(wander / 8);
            loudness *= gust;
            end *= gust;
        }
    }
    const float pitch = halfTones == 0 ? frequency : frequency * std::exp2(halfTones / 12);
    const float step = (end - loudness) / static_cast<float>(count);
    // Half of the width goes each way: for 12, the left is divided and the right multiplied by
    // 1.41, an octave apart in all.
    const float apart = IsWide() ? std::exp2(timbre->width / 24) : 1;
    std::array<float, AudioBlock> one, other;
    const std::span<float> left(one.data(), static_cast<size_t>(count)), wide(other.data(), left.size());
    // Without width both names mean the same samples, which are then made only once.
    const std::span<float> right = IsWide() ? wide : left;
    if (IsWide() && timbre->wave == AudioWave::Noise) {
        HissOnBothSides(pitch, apart, left, right);
    } else {
        Sound(sides[0], pitch / apart, loudness, left);
        if (IsWide()) Sound(sides[1], pitch * apart, loudness, right);
    }
    for (int i = 0; i < count; ++i) {
        // Loudness is worked out at both ends of the block only; the line between them avoids
        // steps that would crackle.
        const float now = loudness + step * static_cast<float>(i);
        heard.left[first + i] += left[i] * now;
        heard.right[first + i] += right[i] * now;
    }
    time = next;
}

// ---- a clip ----

Performance::Performance(std::shared_ptr<const Score> played, bool isRepeated, float higher, uint32_t seed)
    : score(std::move(played)), isRepeated(isRepeated), higher(higher), chance(seed), parts(score->parts.size()) {
    for (size_t i = 0; i < parts.size(); ++i) {
        const auto& mood = score->parts[i].mood;
        // Begins at the mood of this moment, so that a clip doesn't first have to fade towards it.
        parts[i].mood = mood ? mood->load(std::memory_order_relaxed) : 1;
    }
    BeginSection();
}
// Has to be here, where Sounding is fully known, so that its vectors can be destroyed.
Performance::~Performance() = default;

void Performance::BeginSection() {
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i].next = 0;
        // Drawn once for a section, so a part plays or rests for the whole of it. Parts that play
        // every time draw no number.
        parts[i].rests = score->parts[i].often < 1 && chance.Fraction() >= score->parts[i].often;
    }
}

void Performance::Start(size_t index, const Score::Note& note, int from) {
    Part& part = parts[index];
    // A note left out because its mood is too faint doesn't come in later when the mood rises.
    if (part.rests || (note.isRare && chance.Next() < 0) || part.mood < 0.02f) return;
    const Timbre& timbre = score->parts[index].timbre;
    // 57 half-tones give 440 hertz, and 12 more give 880. The factor 5.99 keeps the vowels'
    // indices from 0 to 5.
    Sounding& sound = part.notes.emplace_back(Sounding{
        .timbre = &timbre,
        .frequency = 440 * std::exp2((note.halfTone + higher - 57) / 12),
        .strength = note.strength * (1 + 0.12f * chance.Next()),
        .length = note.beats * score->beat,
        .from = from,
        .drift = chance.Fraction() * 6,
        .vowel = static_cast<size_t>(chance.Fraction() * 5.99f),
        .nextVowel = static_cast<size_t>(chance.Fraction() * 5.99f),
    });
    for (Sounding::Side& side : sound.sides) {
        // Seeds of their own make hiss and plucked strings differ from side to side. Wide notes
        // also start at different phases.
        side.hiss = Hiss(chance.Seed());
        if (sound.IsWide()) side.phase = chance.Seed();
    }
}

void Performance::StartNotes() {
    // The length of a block in beats, as score->beat is the seconds of one.
    const double step = static_cast<double>(AudioBlock) / AudioRate / score->beat;
    double until = beat + step;
    while (!isAtEnd) {
        const Score::Section& section = score->sections[score->form[place]];
        for (size_t i = 0; i < parts.size(); ++i) {
            const std::vector<Score::Note>& notes = section.notes[i];
            // Notes have to be sorted by their start, as the first one beyond the block ends the
            // search.
            for (size_t& next = parts[i].next; next < notes.size() && notes[next].start < until; ++next) {
                const double from = (notes[next].start - beat) / step * AudioBlock;
                Start(i, notes[next], std::clamp(static_cast<int>(from), 0, AudioBlock - 1));
            }
        }
        if (until < section.beats) break;
        // A block may reach into the next section. If it goes from beat 3.99 to 4.01 of a section
        // of 4, it becomes -0.01 to 0.01, and a note at 0 starts in the middle of the block. The
        // form needs at least one section with some length, or a repeated clip would never leave
        // this loop.
        beat -= section.beats;
        until -= section.beats;
        place = (place + 1) % score->form.size();
        isAtEnd = place == 0 && !isRepeated;
        BeginSection();
    }
    beat = until;
}

void Performance::Play(AudioBuffer& heard) {
    if (!isAtEnd) StartNotes();
    sounding = 0;
    for (size_t i = 0; i < parts.size(); ++i) {
        Part& part = parts[i];
        const Score::Part& written = score->parts[i];
        if (written.mood) {
            constexpr float slowly = AudioBlock / Rate / 1.5f;
            // Each block covers a small share of the way, so that after 1.5 seconds about a third
            // of it is left.
            part.mood += slowly * (written.mood->load(std::memory_order_relaxed) - part.mood);
        }
        // Only after the mood was followed: a part that is silent for its mood would otherwise
        // never come back.
        if (part.notes.empty()) continue;
        AudioBuffer together;
        for (Sounding& note : part.notes) note.Play(together);
        // Only after playing, so that the last block of a note is still heard.
        std::erase_if(part.notes, [](const Sounding& note) { return note.IsOver(); });
        sounding += part.notes.size();
        const float volume = written.volume * part.mood;
        // In the middle both sides are full. A pan of 0.5 halves the left and leaves the right as
        // it is.
        const float left = volume * std::min(1.0f, 1 - written.pan), right = volume * std::min(1.0f, 1 + written.pan);
        const float room = volume * written.timbre.room * 0.5f;
        for (int j = 0; j < AudioBlock; ++j) {
            heard.left[j] += left * together.left[j];
            heard.right[j] += right * together.right[j];
            heard.room[j] += room * (together.left[j] + together.right[j]);
        }
    }
}

// ---- walls ----

void Room::Add(AudioBuffer& heard) {
    // Ways without a common divisor, so that their echoes rarely fall together. None may be longer
    // than Length.
    constexpr std::array<size_t, Lines> ways{1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};
    constexpr std::array<size_t, 2> short_{347, 113};
    std::array<float, Lines> kept;
    // Longer ways lose more at each pass, so that all of them are down to a thousandth after
    // `seconds`. At 0 seconds nothing is kept.
    for (size_t i = 0; i < Lines; ++i) kept[i] = std::pow(10.0f, -3 * static_cast<float>(ways[i]) / (Rate * seconds));
    for (int j = 0; j < AudioBlock; ++j, ++place) {
        float value = heard.room[j] + 1e-15f;  // never so little that the processor gets slow
        for (size_t i = 0; i < 2; ++i) {
            // The difference may wrap below 0. The remainder still finds the right place because
            // 512 is a power of two, which Length has to be as well.
            const float old = spread[i][(place - short_[i]) % 512];
            const float now = value - 0.6f * old;
            spread[i][place % 512] = now;
            // Smears a click over time without making any tone louder or softer.
            value = old + 0.6f * now;
        }
        std::array<float, Lines> back;
        float sum = 0;
        for (size_t i = 0; i < Lines; ++i) {
            // Takes some of the high notes away at each pass, as walls do, so the echo gets duller
            // as it dies.
            soft[i] += 0.55f * (lines[i][(place - ways[i]) % Length] - soft[i]);
            back[i] = soft[i] * kept[i];
            sum += back[i];
        }
        // Mixes all lines without adding strength: eight times 1 gives a sum of 2, and each line
        // gets 1 - 2 = -1. So the echo can only die away, by `kept` and `soft`.
        sum *= 2.0f / Lines;
        for (size_t i = 0; i < Lines; ++i) lines[i][place % Length] = value + back[i] - sum;
        // Each side hears other lines, which makes the room wide.
        heard.left[j] += 0.5f * (back[0] - back[2] + back[4] - back[6]);
        heard.right[j] += 0.5f * (back[1] - back[3] + back[5] - back[7]);
    }
}

// ---- peaks ----

void Limiter::Hold(AudioBuffer& heard) {
    constexpr float most = 0.9f, recovery = 0.004f;
    float peak = 0;
    for (int j = 0; j < AudioBlock; ++j) {
        peak = std::max({peak, std::abs(heard.left[j]), std::abs(heard.right[j])});
    }
    // The factor that the new block needs: a peak of 1.8 asks for 0.5.
    const float next = peak > most ? most / peak : 1;
    // What was made last is heard now, so that it is soft enough by the time the peak comes.
    const float end = std::min({next, wanted, gain + recovery * (1 - gain) + 1e-5f});
    // `wanted` is what the block heard now needs. The last call already ended at or below it, so
    // the whole line from `gain` to `end` keeps this block under 0.9. Recovery is slow, and its
    // tiny addition lets the gain really get back to 1.
    const float step = (end - gain) / AudioBlock;
    for (int j = 0; j < AudioBlock; ++j) {
        gain += step;
        // The new block waits in `before` while the one from the last call goes out.
        std::swap(heard.left[j], before.left[j]);
        std::swap(heard.right[j], before.right[j]);
        heard.left[j] *= gain;
        heard.right[j] *= gain;
    }
    // Set exactly, so that the rounding of many small steps doesn't add up.
    gain = end;
    wanted = next;
}

}  // namespace dawn
