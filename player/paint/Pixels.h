#pragma once

#include <bit>
#include <cstdint>
#include <cstring>

#include "player/paint/Bitmap.h"

// Processors that can do twice as much at once have a version of their own. What these functions call must be inlined,
// and takes large vectors by reference: they are handed over differently there.
#if defined(__x86_64__)
#define FOR_EACH_PROCESSOR __attribute__((target_clones("avx2", "default")))
#else
#define FOR_EACH_PROCESSOR
#endif
#define INLINED __attribute__((always_inline)) inline

// What is done to pixels and to rows of them, several at once. On every processor it comes to the same bytes.
namespace dawn {

// Two pixels, as they are or with room for products; and one as numbers.
using Bytes8 = uint8_t __attribute__((vector_size(8)));
using Words8 = uint16_t __attribute__((vector_size(16)));
using Floats = float __attribute__((vector_size(16)));

inline Words8 Wide(Bytes8 bytes) { return __builtin_convertvector(bytes, Words8); }
inline Bytes8 Narrow(Words8 words) { return __builtin_convertvector(words, Bytes8); }
// A product of two bytes as a byte again.
inline Words8 Over255(Words8 product) {
    product += 128;
    return (product + (product >> 8)) >> 8;
}

inline Words8 PixelWords(uint32_t pixel) { return Wide(std::bit_cast<Bytes8>(uint64_t{pixel})); }
inline uint32_t ToPixel(Words8 words) { return static_cast<uint32_t>(std::bit_cast<uint64_t>(Narrow(words))); }

inline Words8 TintWords(Color tint) {
    const float a = Clamp01(tint.a);
    auto word = [a](float channel) { return static_cast<uint16_t>(Clamp01(channel) * a * 255 + 0.5f); };
    const uint16_t b = word(tint.b), g = word(tint.g), r = word(tint.r), alpha = word(1);
    return Words8{b, g, r, alpha, b, g, r, alpha};
}

inline void BlendPixel(uint32_t& to, Words8 above) {
    const Words8 opacity = __builtin_shufflevector(above, above, 3, 3, 3, 3, 7, 7, 7, 7);
    to = ToPixel(above + Over255(PixelWords(to) * (255 - opacity)));
}

// Adds light to what is there.
inline void AddPixel(uint32_t& to, Words8 light) {
    const Words8 sum = PixelWords(to) + light, most{255, 255, 255, 255, 255, 255, 255, 255};
    to = ToPixel(sum > most ? most : sum);
}

// Draws a row over what is there, with or without a tint.
void BlendRow(uint32_t* to, const uint32_t* from, int count);
void BlendRow(uint32_t* to, const uint32_t* from, int count, Words8 tint);
// Draws the same pixel again and again.
void BlendRow(uint32_t* to, uint32_t pixel, int count);
// Draws a colour that changes by a step from one pixel to the next, and has done so `steps` times before.
void BlendColors(uint32_t* to, int count, Floats first, Floats step, int steps);
void AddRow(uint32_t* to, const uint32_t* from, int count, Words8 strength);
// Goes from each of so many pixels to the next one, in steps with these shares of the way, in 128ths and for each
// channel. Pixels come as words, and up to three more are written.
void GrowRow(uint32_t* to, const uint64_t* from, int count, const uint16_t* shares, int steps);
// Draws pixels given as words, at places in 65536ths of a pixel, each a step further than the last.
void StretchRow(uint32_t* to, int count, const uint64_t* from, int32_t place, int32_t step);
// Each pixel goes so many 256ths of its way from grey.
inline int SaturationShare(float saturation) { return RoundToInt(saturation * 256); }
void SaturateRow(uint32_t* row, int count, int share);

}  // namespace dawn
