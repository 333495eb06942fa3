/*
 * Works out the colours of places on a figure, eight at a time. ColorEight finds from part,
 * position and depth where the surface faces, blends the light known at coarser places, and lets
 * PutInLight put the two together. DrawInside goes along a row, draws the pixels surrounded by
 * their own part and lists those at borders. ColorSpots colours loose places collected in Spots,
 * whose Fill must have come first.
 */
#include "player/paint/FigureColors.h"

#include <cstring>

namespace dawn::figures {

namespace {

template <class Get>
INLINED void Gather(Floats8& to, Get get) {
    to = Floats8{get(0), get(1), get(2), get(3), get(4), get(5), get(6), get(7)};
}

// Places of eight parts, or of one.
template <bool IsOne>
INLINED void ColorEight(const int32_t* numbers, const Floats8& x, const Floats8& y, const Floats8& depth,
                        const Surroundings& its, Floats8& red, Floats8& green, Floats8& blue) {
    const Seen* parts[Step];
    // With IsOne, only the first number is looked up, and its values are spread over all eight
    // places. That spares seven lookups for each value, but needs eight equal numbers.
    for (size_t i = 0; i < Step; ++i) parts[i] = &its.seen[static_cast<size_t>(numbers[IsOne ? 0 : i])];
    const auto gather = [](Floats8& to, auto get) __attribute__((always_inline)) {
        if constexpr (IsOne) to = Floats8{} + get(0);
        else Gather(to, get);
    };

    // Where the surface faces.
    Floats8 aside, down, behind;
    gather(aside, [&](int i) __attribute__((always_inline)) { return parts[i]->x; });
    gather(down, [&](int i) __attribute__((always_inline)) { return parts[i]->y; });
    gather(behind, [&](int i) __attribute__((always_inline)) { return parts[i]->depth; });
    // From here on these are distances from the part's own point, sideways and down in pixels of
    // `seen`.
    aside = x * its.fine - aside;
    down = y * its.fine - down;
    behind = depth - behind;
    Floats8 normal[3];
    for (int axis = 0; axis < 3; ++axis) {
        Floats8 start, perX, perY, perDepth;
        gather(start, [&](int i) __attribute__((always_inline)) { return parts[i]->faces[axis]; });
        gather(perX, [&](int i) __attribute__((always_inline)) { return parts[i]->facesPerX[axis]; });
        gather(perY, [&](int i) __attribute__((always_inline)) { return parts[i]->facesPerY[axis]; });
        gather(perDepth, [&](int i) __attribute__((always_inline)) { return parts[i]->facesPerDepth[axis]; });
        // Over a part the direction changes evenly with the distance, so one start and three
        // slopes give it anywhere.
        normal[axis] = start + perX * aside + perY * down + perDepth * behind;
    }
    // Boxes have flat sides with sharp edges, which slopes can't give, so each place asks for its
    // side. With IsOne all eight share one kind, and the first look decides.
    for (int i = 0; i < Step; ++i) {
        if (parts[i]->kind != BodyPart::Kind::Box) {
            if (IsOne) break;
            continue;
        }
        const Floats side = parts[i]->SideAt(aside[i], down[i], behind[i]);
        for (int axis = 0; axis < 3; ++axis) normal[axis][i] = side[axis];
    }
    // The tiny addend keeps a direction of no length from dividing by zero.
    const Floats8 length =
        __builtin_elementwise_sqrt(normal[0] * normal[0] + normal[1] * normal[1] + normal[2] * normal[2] + 1e-20f);
    const Floats8 up = normal[1] / length,
                  towardsSun = (normal[0] * ToSun.x + normal[1] * ToSun.y + normal[2] * ToSun.z) / length;

    // The light there, between four places of which it is known. What lies elsewhere has another one.
    const Floats8 roughX = x / its.step - 0.5f - static_cast<float>(its.rough.area.left),
                  roughY = y / its.step - 0.5f - static_cast<float>(its.rough.area.top);
    // Light is known at the middles of the coarse pixels, hence the half: with a step of 4 and the
    // area beginning at 0, x = 10 gives exactly 2, the middle of the one from 8 to 12. The
    // conversion cuts towards zero, so places must not lie left of or above the first middle.
    const Ints8 column = __builtin_convertvector(roughX, Ints8), row = __builtin_convertvector(roughY, Ints8);
    const Floats8 u = roughX - __builtin_convertvector(column, Floats8),
                  v = roughY - __builtin_convertvector(row, Floats8);
    const Ints8 first = row * its.rough.stride + column;
    Floats8 whole{}, sun{}, hidden{};
    // Keeps the division below defined even if all four weights vanish.
    whole += 1e-20f;
    for (int corner = 0; corner < 4; ++corner) {
        const Light* lights = its.rough.lights.data() + (corner / 2 * its.rough.stride + corner % 2);
        Floats8 itsDepth, itsSun, itsHidden;
        Gather(itsDepth, [&](int i) __attribute__((always_inline)) { return lights[first[i]][Depth]; });
        Gather(itsSun, [&](int i) __attribute__((always_inline)) { return lights[first[i]][Sun]; });
        Gather(itsHidden, [&](int i) __attribute__((always_inline)) { return lights[first[i]][Hidden]; });
        const Floats8 apart = itsDepth - depth, share = (corner % 2 ? u : 1 - u) * (corner / 2 ? v : 1 - v);
        // A corner counts less the further its depth is from this place: 0.1 metres apart leaves a
        // twenty-first. So an arm doesn't take the light of the body behind it. The small addend
        // lets a corner of the right depth count even where its share is zero.
        const Floats8 much = (share + 1e-3f) / (1 + apart * apart * 2000);
        whole += much;
        sun += itsSun * much;
        hidden += itsHidden * much;
    }
    sun /= whole;
    hidden /= whole;

    const auto colorOf = [&](int i) __attribute__((always_inline)) -> const Color& {
        return its.shapes[static_cast<size_t>(numbers[i])].color;
    };
    gather(red, [&](int i) __attribute__((always_inline)) { return colorOf(i).r; });
    gather(green, [&](int i) __attribute__((always_inline)) { return colorOf(i).g; });
    gather(blue, [&](int i) __attribute__((always_inline)) { return colorOf(i).b; });
    // Height in the world changes evenly across the picture and with depth, so three slopes are
    // enough.
    const Floats8 height = x * its.upPerX + y * its.upPerY + depth * its.upPerDepth;
    PutInLight(red, green, blue, towardsSun, up, height, sun, hidden);
}

}  // namespace

FOR_EACH_PROCESSOR void ColorSpots(Spots& spots, const Surroundings& its) {
    // Reads and writes whole groups of eight, even past `count` if that isn't a multiple of eight.
    // The lists have room for it.
    for (size_t from = 0; from < spots.count; from += Step) {
        Floats8 x, y, depth, red, green, blue;
        std::memcpy(&x, &spots.x[from], sizeof x);
        std::memcpy(&y, &spots.y[from], sizeof y);
        std::memcpy(&depth, &spots.depths[from], sizeof depth);
        ColorEight<false>(&spots.parts[from], x, y, depth, its, red, green, blue);
        std::memcpy(&spots.reds[from], &red, sizeof red);
        std::memcpy(&spots.greens[from], &green, sizeof green);
        std::memcpy(&spots.blues[from], &blue, sizeof blue);
    }
}

// `others` needs room for as many entries as the row has pixels. The sight must have a pixel
// around the drawn area, and eight can be read even at the end of a row.
FOR_EACH_PROCESSOR int* DrawInside(const Sight& sight, int y, int first, int last, const Surroundings& its,
                                   uint32_t* pixels, int* others) {
    for (int from = first; from < last; from += Step) {
        const size_t at = sight.At(from, y), stride = static_cast<size_t>(sight.stride);
        Ints8 parts, isMixed{};
        std::memcpy(&parts, &sight.shapes[at], sizeof parts);
        // Compares eight pixels at once with those at the left, right, above and below. An empty
        // pixel beside a part counts as mixed too.
        for (size_t beside : {at - 1, at + 1, at - stride, at + stride}) {
            Ints8 neighbours;
            std::memcpy(&neighbours, &sight.shapes[beside], sizeof neighbours);
            isMixed |= parts != neighbours;
        }
        const Ints8 isInside = ~isMixed & (parts != None);
        const int count = std::min(Step, last - from);
        if (__builtin_reduce_or(isMixed)) {
            for (int i = 0; i < count; ++i) {
                if (isMixed[i]) *others++ = from + i;
            }
        }
        if (!__builtin_reduce_or(isInside)) continue;
        // Pixels that won't be drawn may have no part at all. They get the number of one that is
        // there, so that lookups stay within the lists; their colours are thrown away below.
        const int32_t one = __builtin_reduce_max(isInside ? parts : Ints8{});
        const Ints8 known = isInside ? parts : Ints8{} + one;
        int32_t numbers[Step];
        std::memcpy(numbers, &known, sizeof known);
        const Floats8 x = Rising + (static_cast<float>(from) + 0.5f),
                      below = Floats8{} + (static_cast<float>(y) + 0.5f);
        Floats8 depth, red, green, blue, opacity;
        std::memcpy(&depth, &sight.depths[at], sizeof depth);
        // Inside a large part all eight are the same, and the shorter way will do.
        if (__builtin_reduce_or(known != one)) {
            ColorEight<false>(numbers, x, below, depth, its, red, green, blue);
            Gather(opacity, [&](int i) __attribute__((always_inline)) {
                return its.shapes[static_cast<size_t>(numbers[i])].color.a;
            });
        } else {
            ColorEight<true>(numbers, x, below, depth, its, red, green, blue);
            opacity = Floats8{} + its.shapes[static_cast<size_t>(one)].color.a;
        }
        opacity *= 255;
        Ints8 eight = __builtin_convertvector(opacity + 0.5f, Ints8);
        for (const Floats8* color : {&red, &green, &blue}) {
            // Limited to between 0 and 1 before it is multiplied by the opacity, so no channel can
            // spill into the next. Opacity ends up in the highest byte, then red, green and blue:
            // a red of 0.5, fully opaque, becomes 128.
            const Floats8 some = *color > 0 ? *color : Floats8{}, inRange = some < 1 ? some : Floats8{} + 1;
            eight = eight << 8 | __builtin_convertvector(inRange * opacity + 0.5f, Ints8);
        }
        // Also writes zeros over the mixed pixels of this group, so those listed in `others` must
        // be drawn after this call.
        eight &= isInside;
        // The last group may be shorter, and nothing is written beyond `last`.
        if (count == Step) std::memcpy(pixels + (from - first), &eight, sizeof eight);
        else std::memcpy(pixels + (from - first), &eight, static_cast<size_t>(count) * 4);
    }
    return others;
}

}  // namespace dawn::figures
