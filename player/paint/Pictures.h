#pragma once

#include <algorithm>
#include <cstring>
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/workers/Workers.h"
#include "player/paint/Bitmap.h"

namespace dawn {

class FigureLook;
class Font;
class Sprite;
struct Moment;
struct SurfaceStyle;

// A number for what a picture is made of, to find it again.
class PictureKey {
public:
    template <class... Values>
    explicit PictureKey(const Values&... values) {
        (Add(values), ...);
    }
    uint64_t value = 0xCBF29CE484222325;

    static PictureKey Of(uint64_t value) {
        PictureKey key;
        key.value = value;
        return key;
    }

private:
    void Add(const std::string& text) { AddBytes(text.data(), text.size()); }
    template <class T>
    void Add(const T& plain) {
        AddBytes(&plain, sizeof(T));
    }
    void AddBytes(const void* bytes, size_t count) {
        for (size_t at = 0; at < count; at += 8) {
            uint64_t word = 0;
            std::memcpy(&word, static_cast<const uint8_t*>(bytes) + at, std::min<size_t>(8, count - at));
            value = (value ^ word) * 0x9E3779B97F4A7C15;
            value ^= value >> 32;
        }
    }
};

// Pictures that were drawn before, in just the size in which they are shown. What isn't shown for long is forgotten.
class Pictures {
public:
    // Gives what stands for an emoji, some letters, a thing, a face or a file, filling that size. Most are drawn while
    // the game goes on; until then they are clear.
    const Bitmap& SpriteIn(const Sprite& sprite, int width, int height);
    // Gives a figure that moves. While its next pose is being drawn it keeps the last one.
    const Bitmap& FigureIn(const FigureLook& figure, const Moment& moment, int width, int height);
    const Bitmap& Emoji(const std::string& glyph, int height);
    // Gives a sign for the world, with a dark line around it and a soft shadow below.
    const Bitmap& Sign(const Sprite& sprite, int height);
    // Gives a surface with room for its shadow on each side. It is only as wide as its corners need: the column in its
    // middle fills the rest.
    const Bitmap& Surface(const SurfaceStyle& style, int width, int height);
    // Gives a picture of that size, which is drawn with all that Finish draws.
    const Bitmap& Soon(const PictureKey& key, int width, int height, std::function<Bitmap()> draw);

    struct Letter {
        Bitmap shape;      // white
        int left, ascent;  // where it begins, from the pen, and how far its top lies above the line
    };
    const Letter& LetterOf(const Font& font, char32_t character, int size, bool isOutline);

    template <class Make>
    const Bitmap& Kept(const PictureKey& key, Make make) {
        return Keep(key, make);
    }
    bool Has(const PictureKey& key) const { return all.contains(key.value); }
    // Comes before what Surface, Soon and LetterOf gave is looked at: all processors draw together what is new.
    void Finish();
    // The same for a picture that can be put off, which it is when there was no time for all.
    void FinishInTime();
    // What is new may take the next picture's time, too: this one is put off then.
    void MayTakeTwo(bool may) { mayTakeTwo = may; }
    // A sharp picture waits until all of it is drawn. One that may be put off is only seen when it is complete.
    void NextFrame(bool isSharp = true, bool mayBePutOff = false);
    // Says that something would be seen if its picture were there. What can be put off waits for it.
    void LackSomething() {
        isIncomplete = true;
        PutOff();
    }
    bool IsIncomplete() const { return isIncomplete; }
    bool CanBePutOff() const { return mayBePutOff; }
    void PutOff() { isPutOff = mayBePutOff; }
    bool IsPutOff() const { return isPutOff; }
    // True if this picture has taken its part of the frame and can be put off: then it is.
    bool IsLate() {
        const bool isLate = mayBePutOff && Clock::now() > end;
        isPutOff |= isLate;
        return isLate;
    }
    // The next step gets so much of the frame, whatever those before it took: so the picture comes nearer each time.
    void GiveAtLeast(std::chrono::milliseconds time) { end = std::max(end, Clock::now() + time); }

private:
    using Clock = std::chrono::steady_clock;
    struct Entry {
        Bitmap picture;
        int64_t lastUse = 0;
    };
    template <class Make>
    Bitmap& Keep(const PictureKey& key, Make make) {
        auto [place, isNew] = all.try_emplace(key.value);
        Entry& entry = place->second;  // stays where it is while `make` adds others
        if (isNew) {
            entry.picture = make();
            bytes += entry.picture.Bytes();
        }
        entry.lastUse = frame;
        return entry.picture;
    }
    static const Bitmap& None();
    // Until Finish only its size is known.
    static Bitmap OfSize(int width, int height);
    struct Planned {
        Bitmap* picture;
        std::function<Bitmap()> draw;
    };
    // Gives None until a picture is there that takes long. `plan` gives what draws it, whether or not somebody waits.
    template <class Plan>
    const Bitmap& Awaited(const PictureKey& key, int height, Plan plan, const std::string& file = {});
    // While a sprite is drawn, it shows as it was last seen in another size, or the shape that it lies on.
    const Bitmap& InItsPlace(const Sprite& sprite, int width, int height);

    std::unordered_map<uint64_t, Entry> all;
    struct Moving {
        Coming<Bitmap> coming;
        uint64_t next = 0, last = 0;
    };
    std::unordered_map<uint64_t, Moving> moving;
    std::unordered_map<uint64_t, Coming<Bitmap>> awaited;
    std::unordered_map<uint64_t, uint64_t> lastSizes;  // by the look of a sprite
    bool isSharp = true, mayBePutOff = false, isPutOff = false, isIncomplete = false, mayTakeTwo = false;
    Clock::time_point end;  // of the time for one that may be put off
    std::unordered_map<uint64_t, Letter> letters;
    std::vector<Planned> planned;
    size_t bytes = 0;
    int64_t frame = 0;
};

}  // namespace dawn
