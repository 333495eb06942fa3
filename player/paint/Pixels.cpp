/*
 * Lays, tints, adds, enlarges and greys rows of 32-bit pixels. Opacity is the top byte and colours
 * are already multiplied by it, so drawing over something gives the new pixel plus what lies below
 * times 255 less the opacity. Where a function takes pixels in groups, those left at the end of
 * the row go through one-pixel code that rounds the same way. Nothing is kept between calls.
 */
#include "player/paint/Pixels.h"

#include <algorithm>
#include <array>

namespace dawn {

namespace {

// Four pixels.
using Bytes16 = uint8_t __attribute__((vector_size(16)));
using Words16 = uint16_t __attribute__((vector_size(32)));

// Copied, not read through a vector pointer, as a row may begin at any pixel and not just at
// multiples of 16 bytes.
INLINED Bytes16 Load(const uint32_t* four) {
    Bytes16 bytes;
    std::memcpy(&bytes, four, 16);
    return bytes;
}
constexpr uint32_t Opacity = 0xFF000000;
// Whether any of these bits is set in any pixel.
INLINED bool HasAny(const Bytes16& four, uint32_t bits) {
    using Pixels4 = uint32_t __attribute__((vector_size(16)));
    return __builtin_reduce_or(reinterpret_cast<const Pixels4&>(four) & bits) != 0;
}
// Products of two bytes become bytes again.
INLINED void DivideBy255(Words16& products) {
    // Rounds to the nearest without dividing: 255 * 255 = 65025 becomes 65153, then (65153 + 254)
    // >> 8 = 255. Even this largest product stays below 65536, so 16 bits are enough.
    products += 128;
    products = (products + (products >> 8)) >> 8;
}
INLINED void Tint(Words16& pixels, Words8 tint) {
    pixels *= __builtin_shufflevector(tint, tint, 0, 1, 2, 3, 4, 5, 6, 7, 0, 1, 2, 3, 4, 5, 6, 7);
    DivideBy255(pixels);
}
INLINED void BlendFour(uint32_t* to, const Words16& above) {
    const Words16 opacity =
        __builtin_shufflevector(above, above, 3, 3, 3, 3, 7, 7, 7, 7, 11, 11, 11, 11, 15, 15, 15, 15);
    Words16 below = __builtin_convertvector(Load(to), Words16) * (255 - opacity);
    DivideBy255(below);
    // Fits in a byte only while no colour exceeds its own opacity: 128 at opacity 128 over 255
    // gives 128 + 127 = 255. A larger sum would wrap around.
    const Bytes16 both = __builtin_convertvector(above + below, Bytes16);
    std::memcpy(to, &both, 16);
}

}  // namespace

FOR_EACH_PROCESSOR void BlendRow(uint32_t* to, const uint32_t* from, int count) {
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        const Bytes16 above = Load(from + i);
        if (!HasAny(above, ~0u)) continue;
        // Turned around, the opacity bytes are all zero only if each was 255. Then nothing below
        // shows through, and it needn't be read.
        if (!HasAny(~above, Opacity)) std::memcpy(to + i, &above, 16);
        else BlendFour(to + i, __builtin_convertvector(above, Words16));
    }
    for (; i < count; ++i) BlendPixel(to[i], PixelWords(from[i]));
}

FOR_EACH_PROCESSOR void BlendRow(uint32_t* to, const uint32_t* from, int count, Words8 tint) {
    // Only a tint of full opacity leaves opaque pixels opaque, so only then may blending be left
    // out.
    const bool isOpaque = tint[3] == 255;
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        const Bytes16 plain = Load(from + i);
        if (!HasAny(plain, ~0u)) continue;
        Words16 above = __builtin_convertvector(plain, Words16);
        Tint(above, tint);
        if (isOpaque && !HasAny(~plain, Opacity)) {
            const Bytes16 alone = __builtin_convertvector(above, Bytes16);
            std::memcpy(to + i, &alone, 16);
        } else {
            BlendFour(to + i, above);
        }
    }
    for (; i < count; ++i) BlendPixel(to[i], Over255(PixelWords(from[i]) * tint));
}

FOR_EACH_PROCESSOR void BlendRow(uint32_t* to, uint32_t pixel, int count) {
    if (pixel >> 24 == 255) {
        std::fill_n(to, count, pixel);
        return;
    }
    const uint32_t four[] = {pixel, pixel, pixel, pixel};
    const Words16 above = __builtin_convertvector(Load(four), Words16);
    int i = 0;
    for (; i + 4 <= count; i += 4) BlendFour(to + i, above);
    for (; i < count; ++i) BlendPixel(to[i], PixelWords(pixel));
}

FOR_EACH_PROCESSOR void BlendColors(uint32_t* to, int count, Floats first, Floats step, int steps) {
    for (int i = 0; i < count; ++i) {
        // Counted from the start of the colours, not summed from pixel to pixel, so rounding
        // errors don't pile up along a row.
        const auto at = static_cast<float>(steps + i);
        const uint32_t below = to[i];
        // A very thin triangle may miss its colours a little.
        const auto above = [&](int channel) {
            const float value = first[channel] + step[channel] * at + 0.5f;
            return static_cast<int32_t>(value < 0 ? 0 : value > 255 ? 255 : value);
        };
        const int32_t rest = 255 - above(3);
        const auto blended = [&](int channel) {
            const int32_t product = static_cast<int32_t>(below >> (8 * channel) & 255) * rest + 128;
            return static_cast<uint32_t>(above(channel) + ((product + (product >> 8)) >> 8)) << (8 * channel);
        };
        to[i] = blended(0) | blended(1) | blended(2) | blended(3);
    }
}

FOR_EACH_PROCESSOR void AddRow(uint32_t* to, const uint32_t* from, int count, Words8 strength) {
    int i = 0;
    for (; i + 4 <= count; i += 4) {
        if ((from[i] | from[i + 1] | from[i + 2] | from[i + 3]) == 0) continue;
        Words16 light = __builtin_convertvector(Load(from + i), Words16);
        Tint(light, strength);
        // Stops at 255 in each channel, opacity too: 200 + 100 gives 255, not 44.
        const Bytes16 sum = __builtin_elementwise_add_sat(Load(to + i), __builtin_convertvector(light, Bytes16));
        std::memcpy(to + i, &sum, 16);
    }
    for (; i < count; ++i) AddPixel(to[i], Over255(PixelWords(from[i]) * strength));
}

// Reads count + 1 pixels. Each round writes whole groups of four: with 6 steps that is eight
// pixels, and the two too many are overwritten by the next round. After the last they remain, so
// `to` needs room for them. `shares` is read in whole groups, too.
FOR_EACH_PROCESSOR void GrowRow(uint32_t* to, const uint64_t* from, int count, const uint16_t* shares, int steps) {
    for (int i = 0; i < count; ++i, to += steps) {
        const uint64_t left = from[i], right = from[i + 1];
        if ((left | right) == 0) {
            std::fill_n(to, steps, 0);
            continue;
        }
        const Words8 pair = std::bit_cast<Words8>(std::array{left, right});
        const Words16 first = __builtin_shufflevector(pair, pair, 0, 1, 2, 3, 0, 1, 2, 3, 0, 1, 2, 3, 0, 1, 2, 3),
                      last = __builtin_shufflevector(pair, pair, 4, 5, 6, 7, 4, 5, 6, 7, 4, 5, 6, 7, 4, 5, 6, 7);
        // For falling values this wraps around, but the sum below comes back into range: from 200
        // to 100 with share 64 it is 25600 - 6400 = 19200, and >> 7 gives 150.
        const Words16 way = last - first;
        for (int at = 0; at < steps; at += 4) {
            Words16 share;
            std::memcpy(&share, shares + 4 * at, sizeof share);
            const Bytes16 bytes = __builtin_convertvector(((first << 7) + way * share) >> 7, Bytes16);
            std::memcpy(to + at, &bytes, 16);
        }
    }
}

FOR_EACH_PROCESSOR void StretchRow(uint32_t* to, int count, const uint64_t* from, int32_t place, int32_t step) {
    const auto neighbours = [from](int32_t at) {
        Words8 two;
        // Place 98304 is 1.5 pixels: it reads pixels 1 and 2, with a share of 128 for the second.
        // Both are read even when that share is 0, so `from` must go on for one pixel after the
        // last place.
        std::memcpy(&two, from + (at >> 16), 16);
        return two;
    };
    const auto shareAt = [](int32_t at) { return static_cast<uint16_t>(at >> 8 & 255); };
    int i = 0;
    for (; i + 2 <= count; i += 2, place += 2 * step) {
        const Words8 one = neighbours(place), other = neighbours(place + step);
        const uint16_t a = shareAt(place), b = shareAt(place + step);
        const Words8 left = __builtin_shufflevector(one, other, 0, 1, 2, 3, 8, 9, 10, 11),
                     right = __builtin_shufflevector(one, other, 4, 5, 6, 7, 12, 13, 14, 15);
        const Bytes8 both = Narrow(((left << 8) + (right - left) * Words8{a, a, a, a, b, b, b, b}) >> 8);
        std::memcpy(to + i, &both, 8);
    }
    if (i == count) return;
    const Words8 last = neighbours(place), next = __builtin_shufflevector(last, last, 4, 5, 6, 7, 4, 5, 6, 7);
    to[i] = ToPixel(((last << 8) + (next - last) * shareAt(place)) >> 8);
}

FOR_EACH_PROCESSOR void SaturateRow(uint32_t* row, int count, int share) {
    for (int i = 0; i < count; ++i) {
        const int r = row[i] >> 16 & 255, g = row[i] >> 8 & 255, b = row[i] & 255;
        // The weights add up to 256, so a grey pixel keeps its value. Pure red at share 128 has
        // grey 76: red becomes 165, the others 38. Shares above 256 lead away from grey, hence the
        // limits in `mix`.
        const int grey = (r * 77 + g * 150 + b * 29) >> 8;
        auto mix = [&](int value) {
            return static_cast<uint32_t>(std::min(std::max(grey + ((value - grey) * share >> 8), 0), 255));
        };
        row[i] = (row[i] & 0xFF000000) | mix(r) << 16 | mix(g) << 8 | mix(b);
    }
}

}  // namespace dawn
