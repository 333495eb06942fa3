/*
 * Works on pictures in memory: resizes, blurs and outlines them, blends them into a target through
 * Brush, and reads and writes files. A pixel has its opacity in the upper byte, and its colours
 * are already multiplied by it, so scaling all four channels alike fades it. Brush cuts what it
 * draws to its clip, which has to lie within the target. Slanted pictures go through Stretch,
 * which finds colours with Sample or LevelRow and leaves the blending to its caller; Triangle uses
 * the same two.
 */
#include "player/paint/Bitmap.h"

#include <SDL2/SDL_image.h>
#include <png.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <bit>
#include <cmath>
#include <cstring>
#include <filesystem>

#include "engine/base/Log.h"
#include "player/paint/Pixels.h"

namespace dawn {

namespace {

// Between two neighbours, in 256ths of the way from the left one.
Words8 Between(Words8 pair, int32_t share) {
    // As a 16 bit number this is -1, so the left pixel gets 256 - share and the right one share.
    constexpr uint16_t Minus = 0xFFFF;
    const Words8 shares = Words8{256, 256, 256, 256, 0, 0, 0, 0} +
                          Words8{Minus, Minus, Minus, Minus, 1, 1, 1, 1} * static_cast<uint16_t>(share);
    // With a share of 64, 100 and 200 give (100 * 192 + 200 * 64) / 256 = 125. The weights add up
    // to 256, so a sum is at most 65280 and fits in 16 bits. Adding the swapped halves puts the
    // same result in both.
    const Words8 weighted = pair * shares;
    return (weighted + __builtin_shufflevector(weighted, weighted, 4, 5, 6, 7, 0, 1, 2, 3)) >> 8;
}

// Two pixels between two rows.
Words8 Between(uint64_t upper, uint64_t lower, int32_t share) {
    // Each half holds a pixel of its own here, and both are blended with the same share.
    const auto wide = [](uint64_t pair) { return Wide(std::bit_cast<Bytes8>(pair)); };
    return (wide(upper) * static_cast<uint16_t>(256 - share) + wide(lower) * static_cast<uint16_t>(share)) >> 8;
}

// Between four neighbours. Outside, the nearest pixel counts. Places are in parts of 65536. False where nothing is.
inline bool Sample(const Bitmap& picture, int32_t x, int32_t y, Words8& pixel) {
    // The shift rounds down for negative places too, so the remaining 16 bits are always the way
    // to the right or lower neighbour.
    const int left = x >> 16, top = y >> 16;
    uint64_t pairs[2];
    // As unsigned numbers, negative places are huge, so one comparison checks both ends. The last
    // column and row are left to the slower branch, as they lack a neighbour.
    if (static_cast<uint32_t>(left) < static_cast<uint32_t>(picture.width - 1) &&
        static_cast<uint32_t>(top) < static_cast<uint32_t>(picture.height - 1)) {
        const uint32_t* corner = picture.Row(top) + left;
        // Two neighbours at once. The rows lie one after the other without a gap, so the lower
        // pair is one width further on.
        std::memcpy(&pairs[0], corner, 8);
        std::memcpy(&pairs[1], corner + picture.width, 8);
    } else {
        auto at = [&picture](int px, int py) {
            return picture.Row(std::clamp(py, 0, picture.height - 1))[std::clamp(px, 0, picture.width - 1)];
        };
        const uint32_t four[] = {at(left, top), at(left + 1, top), at(left, top + 1), at(left + 1, top + 1)};
        std::memcpy(pairs, four, 16);
    }
    // Four empty pixels are common around a figure, and the caller can pass over them. `pixel`
    // isn't set then.
    if ((pairs[0] | pairs[1]) == 0) return false;
    // The upper eight bits of the fraction are the share: place 0x18000 is 1.5, so column 1 with a
    // share of 128. First between the rows, then between the columns.
    pixel = Between(Between(pairs[0], pairs[1], y >> 8 & 255), x >> 8 & 255);
    return true;
}

// What Sample finds in one row, for many places: between its rows a picture is only looked at once.
class LevelRow {
public:
    // Blends two rows into one for the columns `from` to `to` and the one after, which a place
    // beyond `to` still needs. It goes in pairs and may write one more, hence the 3: from 0 to 3,
    // the pairs at 0, 2 and 4 fill six entries.
    LevelRow(const Bitmap& picture, int32_t y, int from, int to) : first(from) {
        if (pixels.size() < static_cast<size_t>(to - from + 3)) pixels.resize(static_cast<size_t>(to - from + 3));
        const auto row = [&](int at) { return picture.Row(std::clamp(at, 0, picture.height - 1)); };
        const uint32_t *upper = row(y >> 16), *lower = row((y >> 16) + 1);
        for (int x = from; x < to + 2; x += 2) {
            const auto pair = [&](const uint32_t* of) {
                // Columns outside take the nearest pixel; a pair that lies wholly inside is copied
                // at once.
                uint32_t two[] = {of[std::clamp(x, 0, picture.width - 1)], of[std::clamp(x + 1, 0, picture.width - 1)]};
                if (x >= 0 && x + 1 < picture.width) std::memcpy(two, of + x, 8);
                return std::bit_cast<uint64_t>(two);
            };
            const Words8 both = Between(pair(upper), pair(lower), y >> 8 & 255);
            std::memcpy(&pixels[static_cast<size_t>(x - from)], &both, 16);
        }
    }
    // From that place on, each a step further than the last.
    std::span<const uint32_t> Pixels(int count, int32_t x, int32_t step) {
        // Both buffers belong to the thread, not to this object. The result holds until the next
        // LevelRow or call of Pixels on the same thread.
        if (stretched.size() < static_cast<size_t>(count)) stretched.resize(static_cast<size_t>(count));
        // The buffer begins with column `first`, so the place is shifted: 5.5 in the picture is
        // 0.5 in a row that starts at 5.
        StretchRow(stretched.data(), count, pixels.data(), x - (first << 16), step);
        return std::span(stretched).first(static_cast<size_t>(count));
    }

private:
    int first;
    // There are thousands of rows in a picture, and memory asked for by all processors at once makes them wait.
    static inline thread_local std::vector<uint64_t> pixels;
    static inline thread_local std::vector<uint32_t> stretched;
};

constexpr int Short = 12;  // pixels: fewer are sampled sooner one by one

// Sixteen bits remain for the whole part with its sign, so a value has to lie between -32768 and
// 32768.
int32_t ToFixed(float value) { return static_cast<int32_t>(value * 65536); }

}  // namespace

// May be called by several threads at once; each gets another number, beginning with 1.
uint64_t PictureId::Next() {
    static std::atomic<uint64_t> last = 0;
    return ++last;
}

// Weights fall off evenly from the middle of each new pixel. Rows are resized across when they are
// first needed, then several of them are mixed into a new row. A size below 1 becomes 1, and an
// empty picture gives a result with nothing drawn in it.
Bitmap Bitmap::Resized(int newWidth, int newHeight) const {
    newWidth = std::max(newWidth, 1);
    newHeight = std::max(newHeight, 1);
    Bitmap result(newWidth, newHeight);
    if (IsEmpty()) return result;
    // First across, then down: each new pixel is the average of what it covers, or lies between two.
    struct Part {
        int first, count;
        const float* weights;
    };
    // Every Part points into one of these, so they have to live as long as the parts and mustn't
    // be resized again.
    std::vector<float> weightsAcross, weightsDown;
    auto parts = [](int from, int to, std::vector<float>& weights) {
        std::vector<Part> all(static_cast<size_t>(to));
        // From 4 pixels to 2, the ratio and the reach are 2. When growing, the reach stays 1,
        // which takes in the neighbours on both sides.
        const float ratio = static_cast<float>(from) / static_cast<float>(to), reach = std::max(ratio, 1.0f);
        // Room for as many pixels as can lie within the reach on both sides, so that the weights
        // of one part don't run into those of the next.
        const size_t most = static_cast<size_t>(2 * reach) + 2;
        weights.resize(all.size() * most);
        for (int i = 0; i < to; ++i) {
            // The middle of the new pixel in old pixels, whose own middles are whole numbers. From
            // 4 to 2, the first is at 0.5 and covers 0 to 2, with weights of 0.75, 0.75 and 0.25
            // before they are divided by their sum.
            const float middle = (static_cast<float>(i) + 0.5f) * ratio - 0.5f;
            const int low = std::max(0, static_cast<int>(std::ceil(middle - reach)));
            const int high = std::min(from - 1, static_cast<int>(std::floor(middle + reach)));
            Part& part = all[static_cast<size_t>(i)];
            part.first = low;
            part.count = high - low + 1;
            const std::span mine(weights.data() + static_cast<size_t>(i) * most, static_cast<size_t>(part.count));
            part.weights = mine.data();
            float sum = 0;
            for (int k = low; k <= high; ++k) {
                float& weight = mine[static_cast<size_t>(k - low)];
                weight = std::max(0.0f, 1 - std::abs(static_cast<float>(k) - middle) / reach);
                sum += weight;
            }
            // At an edge part of the weights is cut off. Dividing by what is left keeps the
            // picture from fading there.
            for (float& weight : mine) weight /= sum;
        }
        return all;
    };
    using Floats4 = float __attribute__((vector_size(16)));
    using Bytes4 = uint8_t __attribute__((vector_size(4)));
    const auto columns = parts(width, newWidth, weightsAcross), rows = parts(height, newHeight, weightsDown);
    const int most = std::ranges::max(rows, {}, &Part::count).count;
    // Only those rows that the present one needs.
    std::vector<Floats4, InPictureMemory<Floats4>> across(static_cast<size_t>(newWidth) * static_cast<size_t>(most));
    // The rows take turns in `most` places. No new row needs more than that many in succession, so
    // they don't overwrite each other: with 3 places, rows 2, 3 and 4 lie in 2, 0 and 1.
    const auto acrossAt = [&](int y) {
        return across.data() + static_cast<size_t>(y % most) * static_cast<size_t>(newWidth);
    };
    const auto shrinkRow = [&](int y) {
        const uint32_t* row = Row(y);
        Floats4* out = acrossAt(y);
        for (int x = 0; x < newWidth; ++x) {
            const Part& part = columns[static_cast<size_t>(x)];
            Floats4 sum{};
            for (int k = 0; k < part.count; ++k) {
                sum += __builtin_convertvector(std::bit_cast<Bytes4>(row[part.first + k]), Floats4) *
                       part.weights[static_cast<size_t>(k)];
            }
            out[x] = sum;
        }
    };
    std::vector<const Floats4*> covered(static_cast<size_t>(most));
    // The first old row that hasn't been resized across yet. The parts move only downwards, so no
    // row is done twice.
    int next = 0;
    for (int y = 0; y < newHeight; ++y) {
        const Part& part = rows[static_cast<size_t>(y)];
        for (next = std::max(next, part.first); next < part.first + part.count; ++next) shrinkRow(next);
        const auto count = static_cast<size_t>(part.count);
        for (size_t k = 0; k < count; ++k) covered[k] = acrossAt(part.first + static_cast<int>(k));
        for (int x = 0; x < newWidth; ++x) {
            // Conversion to whole numbers cuts off the fraction; starting with a half makes it
            // round.
            Floats4 sum{0.5f, 0.5f, 0.5f, 0.5f};
            for (size_t k = 0; k < count; ++k) sum += covered[k][x] * part.weights[k];
            using Numbers4 = int32_t __attribute__((vector_size(16)));
            // The weights are not negative and add up to 1, so each channel still fits in its
            // byte.
            result.Row(y)[x] =
                std::bit_cast<uint32_t>(__builtin_convertvector(__builtin_convertvector(sum, Numbers4), Bytes4));
        }
    }
    return result;
}

namespace {

using Opacities = std::vector<float, InPictureMemory<float>>;

// Each value becomes the mean of its neighbours, along rows and then along columns.
void BoxBlur(Opacities& values, int width, int height, int reach) {
    // The results wait here, because the sum still has to give back the old values it took in.
    std::vector<float> line(static_cast<size_t>(std::max(width, height)));
    // A sliding sum: each step takes in the value `reach` ahead and lets go of the one `reach`
    // behind. The same code does rows with a step of 1 and columns with a step of the width.
    auto pass = [&](int count, size_t start, size_t step) {
        float sum = 0;
        for (int i = 0; i < std::min(reach, count); ++i) sum += values[start + static_cast<size_t>(i) * step];
        for (int i = 0; i < count; ++i) {
            if (i + reach < count) sum += values[start + static_cast<size_t>(i + reach) * step];
            // The divisor stays the same at the ends, so what lies outside counts as zero. With a
            // reach of 1, the values 3, 0, 0 become 1, 1, 0.
            line[static_cast<size_t>(i)] = sum / static_cast<float>(2 * reach + 1);
            if (i - reach >= 0) sum -= values[start + static_cast<size_t>(i - reach) * step];
        }
        for (int i = 0; i < count; ++i) values[start + static_cast<size_t>(i) * step] = line[static_cast<size_t>(i)];
    };
    for (int y = 0; y < height; ++y) pass(width, static_cast<size_t>(y) * static_cast<size_t>(width), 1);
    for (int x = 0; x < width; ++x) pass(height, static_cast<size_t>(x), static_cast<size_t>(width));
}

}  // namespace

// Keeps the shape and drops the colours. The result is as large as the picture, so a blur is cut
// off at its edges; whoever wants all of it has to leave empty room around the figure.
Bitmap Bitmap::Silhouette(Color color, int blur) const {
    Opacities opacity(pixels.size());
    for (size_t i = 0; i < pixels.size(); ++i) opacity[i] = static_cast<float>(pixels[i] >> 24) / 255;
    // Blurring twice with half the reach falls off more softly than once with the whole: a blur of
    // 4 makes two passes with a reach of 2.
    for (int pass = 0; pass < 2 && blur > 0; ++pass) BoxBlur(opacity, width, height, (blur + 1) / 2);
    Bitmap result(width, height);
    for (size_t i = 0; i < pixels.size(); ++i) {
        if (opacity[i] > 0) result.pixels[i] = ToPixel(color.WithAlpha(color.a * opacity[i]));
    }
    return result;
}

// Stamps a round spot around each pixel of the figure's rim, keeps the strongest opacity at each
// place, and lays the picture over the coloured result. The result is larger by `lineWidth` on
// each side.
Bitmap Bitmap::Outlined(Color color, int lineWidth) const {
    constexpr int Step = 8;
    using Eight = std::array<uint8_t, Step>;
    // How opaque the line is around a pixel, for each row from `lineWidth` above it to as much below.
    const int side = 2 * lineWidth + 1, steps = (side + Step - 1) / Step;
    std::vector<Eight> around(static_cast<size_t>(side * steps));
    for (int dy = 0; dy < side; ++dy) {
        for (int dx = 0; dx < side; ++dx) {
            const Vector2 way{static_cast<float>(dx - lineWidth), static_cast<float>(dy - lineWidth)};
            // The edge of the spot is smoothed over one pixel. With a width of 2, a pixel at
            // distance 1 gets full strength, one at distance 2 gets a half, which is stored as
            // 128, and the corners get none.
            const float strength = Clamp01(static_cast<float>(lineWidth) + 0.5f - way.Length());
            around[static_cast<size_t>(dy * steps + dx / Step)][static_cast<size_t>(dx % Step)] =
                static_cast<uint8_t>(strength * 255 + 0.5f);
        }
    }

    Bitmap result;
    result.width = width + 2 * lineWidth;
    result.height = height + 2 * lineWidth;
    result.pixels.resize(result.Bytes() / 4);  // all of them are written below
    // The opacity of the picture with a pixel around it, and that of the line.
    const auto rowLength = static_cast<size_t>(width + 2 + Step);
    static thread_local std::vector<uint8_t> shape, line;
    // The empty border gives edge pixels a neighbour with no opacity, so they count as rim. The
    // extra eight bytes in a row let eight be read at once from its last pixel on.
    shape.assign(rowLength * static_cast<size_t>(height + 2), 0);
    // The extra bytes are for spots written in eights at the end of the last row.
    line.assign(result.pixels.size() + Step, 0);
    for (int y = 0; y < height; ++y) {
        uint8_t* to = &shape[rowLength * static_cast<size_t>(y + 1) + 1];
        for (int x = 0; x < width; ++x) to[x] = static_cast<uint8_t>(Row(y)[x] >> 24);
    }
    const auto at = [](const uint8_t* place) {
        Bytes8 eight;
        std::memcpy(&eight, place, Step);
        return eight;
    };
    for (int y = 0; y < height; ++y) {
        const uint8_t* from = &shape[rowLength * static_cast<size_t>(y + 1) + 1];
        uint8_t* to = &line[static_cast<size_t>(y) * static_cast<size_t>(result.width)];
        for (int x = 0; x < width; x += Step) {
            const Bytes8 here = at(from + x);
            // Eight empty pixels have no rim, and most pictures of a figure have many of them.
            if (std::bit_cast<uint64_t>(here) == 0) continue;
            // Further inside, a neighbour reaches further than this one.
            const Bytes8 least = __builtin_elementwise_min(
                __builtin_elementwise_min(at(from + x - 1), at(from + x + 1)),
                __builtin_elementwise_min(at(from + x - rowLength), at(from + x + rowLength)));
            // A byte is set where at least one of the four neighbours is less opaque. Pixels amid
            // equal ones add nothing and are skipped, which saves most of the work.
            const Eight isRim = std::bit_cast<Eight>(least < here);
            if (std::bit_cast<uint64_t>(isRim) == 0) continue;
            for (int i = 0; i < std::min(Step, width - x); ++i) {
                if (!isRim[static_cast<size_t>(i)]) continue;
                const auto opacity = static_cast<uint16_t>(here[i]);
                for (int dy = 0; dy < side; ++dy) {
                    for (int k = 0; k < steps; ++k) {
                        // The picture's pixel lies `lineWidth` further right and down in the
                        // result, so a spot that begins at the same x and y is centred on it.
                        uint8_t* place = to + dy * result.width + x + i + k * Step;
                        const Bytes8 reaches = std::bit_cast<Bytes8>(around[static_cast<size_t>(dy * steps + k)]);
                        // The larger value, not the sum, so overlapping spots don't thicken the
                        // soft edge. Bytes of a spot beyond its width are zero and leave what they
                        // meet unchanged, even in the next row.
                        const Bytes8 both =
                            __builtin_elementwise_max(at(place), Narrow(Over255(Wide(reaches) * opacity)));
                        std::memcpy(place, &both, Step);
                    }
                }
            }
        }
    }
    const Words8 full = PixelWords(ToPixel(color));
    for (int y = 0; y < result.height; ++y) {
        uint32_t* to = result.Row(y);
        const uint8_t* its = &line[static_cast<size_t>(y) * static_cast<size_t>(result.width)];
        const auto drawLine = [&](int from, int end) {
            for (int x = from; x < end; ++x) to[x] = its[x] ? ToPixel(Over255(full * uint16_t{its[x]})) : 0;
        };
        // Rows above and below the picture contain nothing but line; in the others it is alone
        // only at both ends.
        if (y < lineWidth || y >= height + lineWidth) {
            drawLine(0, result.width);
            continue;
        }
        drawLine(0, lineWidth);
        drawLine(width + lineWidth, result.width);
        const uint32_t* above = Row(y - lineWidth);
        const uint8_t* alphas = &shape[rowLength * static_cast<size_t>(y - lineWidth + 1) + 1];
        for (int x = 0; x < width; ++x) {
            if (x + Step <= width) {
                const auto eight = std::bit_cast<uint64_t>(at(alphas + x));
                const bool isFull = eight == ~uint64_t{0};
                // Eight pixels can be copied as they are if they hide the line, or if there is
                // neither picture nor line.
                if (isFull || (eight | std::bit_cast<uint64_t>(at(its + x + lineWidth))) == 0) {
                    std::memcpy(to + x + lineWidth, above + x, Step * sizeof *to);
                    // The loop itself adds the eighth.
                    x += Step - 1;
                    continue;
                }
            }
            uint32_t& pixel = to[x + lineWidth];
            const uint32_t alpha = above[x] >> 24;
            // The line lies at least as strongly under a pixel as that pixel is opaque, so that a
            // soft edge inside the figure gets the line's colour behind it too.
            const uint16_t opacity = std::max(its[x + lineWidth], static_cast<uint8_t>(alpha));
            if (alpha == 255 || opacity == 0) {
                pixel = above[x];
                continue;
            }
            pixel = ToPixel(Over255(full * opacity));
            BlendPixel(pixel, PixelWords(above[x]));
        }
    }
    return result;
}

void Brush::Fill(const Area& area, Color color) {
    const Area inside = area.And(clip);
    if (inside.IsEmpty() || color.a <= 0) return;
    const uint32_t pixel = ToPixel(color);
    for (int y = inside.top; y < inside.bottom; ++y) BlendRow(target.Row(y) + inside.left, pixel, inside.Width());
}

// Replaces without blending. Both bitmaps use the same coordinates, so the picture has to cover
// the clip.
void Brush::Copy(const Bitmap& picture) {
    for (int y = clip.top; y < clip.bottom; ++y)
        std::copy_n(picture.Row(y) + clip.left, clip.Width(), target.Row(y) + clip.left);
}

// With `more`, the picture becomes that much wider by repeating its middle column. One of 20
// pixels at 100 with 30 more has its left half at 100 to 110, the column up to 140 and the right
// half up to 150.
void Brush::Draw(const Bitmap& picture, int x, int y, Color tint, int more) {
    const Area whole = clip, inside = Area{x, y, x + picture.width + more, y + picture.height}.And(whole);
    if (inside.IsEmpty() || tint.a <= 0) return;
    const bool isPlain = tint == Color::White();
    const Words8 words = TintWords(tint);
    if (more > 0) {
        const int middle = picture.width / 2, from = std::max(inside.left, x + middle),
                  to = std::min(inside.right, x + middle + more);
        for (int row = inside.top; from < to && row < inside.bottom; ++row) {
            uint32_t pixel = picture.Row(row - y)[middle];
            if (!isPlain) pixel = ToPixel(Over255(PixelWords(pixel) * words));
            BlendRow(target.Row(row) + from, pixel, to - from);
        }
        // Each half is drawn by this same method, with the clip hiding the other one. The right
        // half is shifted by `more`. The clip is put back afterwards, as later calls depend on it.
        clip = whole.And({x, y, x + middle, inside.bottom});
        Draw(picture, x, y, tint);
        clip = whole.And({x + middle + more, y, inside.right, inside.bottom});
        Draw(picture, x + more, y, tint);
        clip = whole;
        return;
    }
    for (int row = inside.top; row < inside.bottom; ++row) {
        uint32_t* to = target.Row(row) + inside.left;
        // Where the clip cuts off the left side, the same number of columns is skipped in the
        // picture.
        const uint32_t* from = picture.Row(row - y) + (inside.left - x);
        if (isPlain) BlendRow(to, from, inside.Width());
        else BlendRow(to, from, inside.Width(), words);
    }
}

// Enlarges by a whole number, blending between neighbours. Since each old pixel takes the same
// number of new ones, one list of shares serves all columns and rows.
void Brush::DrawGrown(const Bitmap& picture, int times, int x, int y) {
    const Area inside = Area{x, y, x + picture.width * times, y + picture.height * times}.And(clip);
    if (inside.IsEmpty()) return;
    // From the middle of one pixel to that of the next one, in 128ths, for each channel.
    std::vector<uint16_t> shares;
    // For 2 times the shares begin with 32 and 96, for 3 times with 0, 42 and 85. Each stands
    // there four times, once per channel.
    for (int i = 0; i < times + 3; ++i)
        shares.insert(shares.end(), 4, static_cast<uint16_t>((2 * i + 1 - times % 2) * 64 / times));
    const int before = times - times / 2;  // what the first row and column lack of a whole step
    // A step leads from one old pixel's middle to the next; step 0 ends at the first pixel. For 2
    // times, `before` is 1, so the first new pixel is the second in step 0, three quarters of the
    // way to pixel 0.
    const int first = (inside.left - x + before) / times, steps = (inside.right - 1 - x + before) / times - first + 1;
    // Steps are grown whole, so this many pixels at the start lie left of what is drawn.
    const int skipped = inside.left - x + before - first * times;
    std::vector<Words8> pixels(static_cast<size_t>(steps) / 2 + 1);  // from the one before the first step
    std::vector<uint32_t> grown(static_cast<size_t>(steps * times) + 3);
    for (int row = inside.top; row < inside.bottom; ++row) {
        const int down = row - y + before, top = down / times - 1;
        // Above the first and below the last row, the nearest one is used twice, so the edges
        // don't fade.
        const uint32_t *upper = picture.Row(std::max(top, 0)),
                       *lower = picture.Row(std::min(top + 1, picture.height - 1));
        // Doubled because Between counts in 256ths, and times 4 because each share is stored four
        // times.
        const int share = 2 * shares[static_cast<size_t>(down % times * 4)];
        uint64_t any = 0;
        for (int i = 0; i <= steps; i += 2) {
            const auto pair = [&, at = first - 1 + i](const uint32_t* of) {
                const auto column = [&](int value) { return std::clamp(value, 0, picture.width - 1); };
                // The left pixel belongs in the lower half, as it does when two neighbours are
                // read from memory at once.
                return uint64_t{of[column(at + 1)]} << 32 | of[column(at)];
            };
            const uint64_t above = pair(upper), below = pair(lower);
            any |= above | below;
            pixels[static_cast<size_t>(i / 2)] = Between(above, below, share);
        }
        // When both rows are empty throughout this stretch, there is nothing to blend.
        if (any == 0) continue;
        GrowRow(grown.data(), reinterpret_cast<const uint64_t*>(pixels.data()), steps, shares.data(), times);
        BlendRow(target.Row(row) + inside.left, grown.data() + skipped, inside.Width());
    }
}

void Brush::Saturate(const Area& area, float saturation) {
    const Area inside = area.And(clip);
    const int share = SaturationShare(saturation);
    for (int y = inside.top; y < inside.bottom; ++y) SaturateRow(target.Row(y) + inside.left, inside.Width(), share);
}

void Brush::Shine(const Bitmap& picture, int x, int y, float strength) {
    const Area inside = Area{x, y, x + picture.width, y + picture.height}.And(clip);
    // Strength scales the colours alone. AddRow then adds them to the target instead of covering
    // it.
    const Words8 words = TintWords({strength, strength, strength, 1});
    for (int row = inside.top; row < inside.bottom; ++row) {
        AddRow(target.Row(row) + inside.left, picture.Row(row - y) + (inside.left - x), inside.Width(), words);
    }
}

// Lays the picture on the parallelogram that `right` and `down` span from `corner`. For each
// target row it works out which pixels meet the picture and walks through it in fixed steps. `put`
// gets a pixel and how often it repeats; `putRow` gets a whole level stretch.
template <class Put, class PutRow>
void Brush::Stretch(const Bitmap& picture, int more, Vector2 corner, Vector2 right, Vector2 down, Put put,
                    PutRow putRow) {
    // The area with its sign. Near zero the shape is a mere line, and the division below would
    // fail.
    const float turn = right.x * down.y - right.y * down.x;
    if (picture.IsEmpty() || std::abs(turn) < 1e-3f) return;
    const Vector2 across = right + down;
    auto [low, high] = std::minmax({corner.x, corner.x + right.x, corner.x + down.x, corner.x + across.x});
    auto [top, bottom] = std::minmax({corner.y, corner.y + right.y, corner.y + down.y, corner.y + across.y});
    const Area whole{FloorToInt(low), FloorToInt(top), CeilToInt(high) + 1, CeilToInt(bottom) + 1};
    const Area inside = whole.And(clip);
    // From a pixel of the target to one of the picture.
    const float wide = static_cast<float>(picture.width + more), tall = static_cast<float>(picture.height);
    // How far one pixel in the target moves in the picture. A picture of 100 by 50 shown at 200 by
    // 100 gives a step of 0.5 in each direction.
    const Vector2 perX{down.y / turn * wide, -right.y / turn * tall},
        perY{-down.x / turn * wide, right.x / turn * tall};
    constexpr float Most = 8192;  // so thin that nobody sees it
    // This also keeps the step across within the range of ToFixed.
    if (std::max(std::abs(perX.x), std::abs(perX.y)) > Most) return;
    const int32_t middle = picture.width / 2 << 16, repeated = more << 16;
    for (int y = inside.top; y < inside.bottom; ++y) {
        // Reckoned from the left edge of the whole shape, not of the clip, so that redrawing a
        // part gives the same pixels.
        const Vector2 start =
            Vector2{static_cast<float>(whole.left), static_cast<float>(y)} + Vector2{0.5f, 0.5f} - corner;
        // Half a pixel less, as whole numbers mean the middles of pixels in Sample.
        Vector2 at = perX * start.x + perY * start.y - Vector2{0.5f, 0.5f};
        // The part of the row that lies on the picture.
        float first = 0, last = static_cast<float>(whole.Width());
        // Narrows the row to where the place stays between -0.5 and `most` - 0.5. From -3 with a
        // step of 0.5 and 100 pixels, that is from 5 to 205. Without a step, the row is either
        // untouched or emptied.
        auto limit = [&](float value, float step, float most) {
            if (std::abs(step) < 1e-6f) {
                if (value < -0.5f || value >= most - 0.5f) last = 0;
                return;
            }
            // With a negative step the far edge is met first, so the two are sorted.
            auto [enter, leave] = std::minmax({(-0.5f - value) / step, (most - 0.5f - value) / step});
            first = std::max(first, enter);
            last = std::min(last, leave);
        };
        limit(at.x, perX.x, wide);
        limit(at.y, perX.y, tall);
        const int begin = whole.left + std::max(0, CeilToInt(first));
        const int from = std::max(begin, inside.left), to = std::min(whole.left + CeilToInt(last), inside.right);
        if (from >= to) continue;
        at += perX * static_cast<float>(begin - whole.left);
        uint32_t* row = target.Row(y);
        const int32_t stepX = ToFixed(perX.x), stepY = ToFixed(perX.y);
        // Each pixel looks the same, however much of the row is drawn.
        int32_t placeX = ToFixed(at.x) + (from - begin) * stepX, placeY = ToFixed(at.y) + (from - begin) * stepY;
        if (stepY == 0 && stepX > 0 && more == 0 && to - from > Short) {
            // The last argument is the column under the last pixel; LevelRow itself adds the
            // neighbour.
            LevelRow level(picture, placeY, placeX >> 16, (placeX + (to - from - 1) * stepX) >> 16);
            putRow(row + from, level.Pixels(to - from, placeX, stepX));
            continue;
        }
        for (int x = from; x < to; ++x, placeX += stepX, placeY += stepY) {
            Words8 pixel;
            // Places on the repeated stretch fall back to the middle, and those behind it move
            // left by its length. With 20 pixels and 30 more, 25 becomes 10 and 45 becomes 15.
            if (!Sample(picture, placeX - std::clamp(placeX - middle, 0, repeated), placeY, pixel)) continue;
            // In a level row, all that lies on the repeated column looks the same.
            const bool isRepeated =
                repeated > 0 && stepY == 0 && stepX > 0 && placeX >= middle && placeX < middle + repeated;
            // How many further pixels stay on the repeated column, at most up to the end of the
            // row. They are put at once, and the loop then jumps over them.
            const int alike = isRepeated ? std::min(to - 1 - x, (middle + repeated - placeX) / stepX) : 0;
            put(row + x, pixel, 1 + alike);
            x += alike;
            placeX += alike * stepX;
        }
    }
}

void Brush::Draw(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, Color tint, int more) {
    if (tint.a <= 0) return;
    const Words8 words = TintWords(tint);
    const bool isPlain = tint == Color::White();
    // Channel 3 is the opacity. An empty pixel is left out, and a single opaque one is written
    // without reading the target.
    const auto put = [=](uint32_t* to, Words8 pixel, int count) {
        if (!isPlain) pixel = Over255(pixel * words);
        if (pixel[3] == 0) return;
        if (count > 1) BlendRow(to, ToPixel(pixel), count);
        else if (pixel[3] < 255) BlendPixel(*to, pixel);
        else *to = ToPixel(pixel);
    };
    Stretch(picture, more, corner, right, down, put, [=](uint32_t* to, std::span<const uint32_t> pixels) {
        const int count = static_cast<int>(pixels.size());
        if (isPlain) BlendRow(to, pixels.data(), count);
        else BlendRow(to, pixels.data(), count, words);
    });
}

void Brush::Shine(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, float strength) {
    const Words8 words = TintWords({strength, strength, strength, 1});
    const auto put = [=](uint32_t* to, Words8 pixel, int count) {
        for (int i = 0; i < count; ++i) AddPixel(to[i], Over255(pixel * words));
    };
    // Nothing is repeated here, so `count` is 1 in each call of `put`.
    Stretch(picture, 0, corner, right, down, put, [=](uint32_t* to, std::span<const uint32_t> pixels) {
        AddRow(to, pixels.data(), static_cast<int>(pixels.size()), words);
    });
}

namespace {

// From top to bottom, so that both triangles beside an edge see it in the same place, and share no pixel.
struct Edge {
    Vector2 top, bottom;
    Edge(Vector2 a, Vector2 b) : top(a.y < b.y ? a : b), bottom(a.y < b.y ? b : a) {}
    // The lower end doesn't count, so a row through a corner isn't crossed by both edges that meet
    // there. A level edge is never crossed, which keeps At from dividing by zero.
    bool Crosses(float y) const { return y >= top.y && y < bottom.y; }
    float At(float y) const { return top.x + (bottom.x - top.x) * ((y - top.y) / (bottom.y - top.y)); }
};

// With its opacity in it, in the order of a pixel.
Floats PixelFloats(Color color) {
    const float most = Clamp01(color.a) * 255;
    return {Clamp01(color.b) * most, Clamp01(color.g) * most, Clamp01(color.r) * most, most};
}
Words8 PixelWords(Floats floats) {
    // Colours reckoned along a triangle can stray a little beyond the range and would wrap around
    // as whole numbers.
    floats = floats < 0 ? Floats{} : floats > 255 ? Floats{} + 255 : floats;
    const auto words = __builtin_convertvector(floats + 0.5f, uint16_t __attribute__((vector_size(8))));
    // Both halves get the same pixel, in the form that Sample gives, so that the two can be
    // multiplied.
    return __builtin_shufflevector(words, words, 0, 1, 2, 3, 0, 1, 2, 3);
}

}  // namespace

// Fills row by row between the edges. Colour and texture are reckoned as the way from `a` towards
// `b` and towards `c`, and change by a fixed step per pixel. A triangle with almost no area is
// left out.
void Brush::Triangle(const Point& a, const Point& b, const Point& c, const Bitmap* picture) {
    const Vector2 ab = b.at - a.at, ac = c.at - a.at;
    const float twice = ab.x * ac.y - ab.y * ac.x;
    if (std::abs(twice) < 1e-4f) return;
    const Edge edges[] = {{a.at, b.at}, {b.at, c.at}, {c.at, a.at}};
    const auto [top, bottom] = std::minmax({a.at.y, b.at.y, c.at.y});
    const Floats first = PixelFloats(a.color), toB = PixelFloats(b.color) - first, toC = PixelFloats(c.color) - first;
    const Vector2 textureToB = b.texture - a.texture, textureToC = c.texture - a.texture;
    // With `b` 10 to the right of `a` and `c` 10 below, `twice` is 100 and the first step is 0.1:
    // after ten pixels the colour is that of `b`.
    const float stepToB = ac.y / twice, stepToC = -ab.y / twice;  // from one pixel to the next
    const Floats step = toB * stepToB + toC * stepToC;
    const bool isEven = a.color == b.color && a.color == c.color;
    constexpr float Far = 1 << 20;
    // The first pixel whose middle isn't left of `x`: 2.3 gives 2 and 2.6 gives 3. It serves for
    // both ends, so where two triangles meet, one stops at the pixel with which the other begins.
    // The limits keep the number in the range of an int.
    const auto pixelAt = [=](float x) { return -Floor(0.5f - std::clamp(x, -Far, Far)); };
    for (int y = std::max(clip.top, FloorToInt(top)); y < std::min(clip.bottom, CeilToInt(bottom) + 1); ++y) {
        const float middle = static_cast<float>(y) + 0.5f;
        // A row that crosses no edge keeps these values and is skipped below.
        float left = INFINITY, right = -INFINITY;
        for (const Edge& edge : edges) {
            if (!edge.Crosses(middle)) continue;
            left = std::min(left, edge.At(middle));
            right = std::max(right, edge.At(middle));
        }
        if (left >= right) continue;
        const int begin = pixelAt(left), from = std::max(begin, clip.left), to = std::min(pixelAt(right), clip.right);
        if (from >= to) continue;
        // From the first pixel of the row, even if the clip hides it, so that colours don't depend
        // on the clip.
        const Vector2 p = Vector2{static_cast<float>(begin) + 0.5f, middle} - a.at;
        const float beginB = (p.x * ac.y - p.y * ac.x) / twice, beginC = (ab.x * p.y - ab.y * p.x) / twice;
        const Floats beginColor = first + toB * beginB + toC * beginC;
        uint32_t* row = target.Row(y);
        if (!picture) {
            BlendColors(row + from, to - from, beginColor, step, from - begin);
            continue;
        }
        const Vector2 size{static_cast<float>(picture->width), static_cast<float>(picture->height)};
        const Vector2 at = a.texture + textureToB * beginB + textureToC * beginC,
                      along = textureToB * stepToB + textureToC * stepToC;
        const int32_t stepX = ToFixed(along.x * size.x), stepY = ToFixed(along.y * size.y);
        // Texture places go from 0 to 1 over the picture; half a pixel is taken off, as in
        // Stretch.
        int32_t placeX = ToFixed(at.x * size.x - 0.5f) + (from - begin) * stepX,
                placeY = ToFixed(at.y * size.y - 0.5f) + (from - begin) * stepY;
        // With one colour for the whole triangle, a level row of the texture can be blended in one
        // go.
        if (isEven && stepY == 0 && stepX > 0 && to - from > Short) {
            const int count = to - from;
            LevelRow level(*picture, placeY, placeX >> 16, (placeX + (count - 1) * stepX) >> 16);
            BlendRow(row + from, level.Pixels(count, placeX, stepX).data(), count, PixelWords(first));
            continue;
        }
        for (int x = from; x < to; ++x, placeX += stepX, placeY += stepY) {
            Words8 pixel;
            if (Sample(*picture, placeX, placeY, pixel))
                BlendPixel(row[x], Over255(pixel * PixelWords(beginColor + step * static_cast<float>(x - begin))));
        }
    }
}

bool SavePicture(const Bitmap& picture, const std::string& path) {
    std::error_code ignored;
    // An error here is left to fopen, which then fails and is reported.
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    FILE* file = std::fopen(path.c_str(), "wb");
    if (!file) {
        LogError("can't write the picture " + path + ": " + std::strerror(errno));
        return false;
    }
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_init_io(png, file);
    // The fastest compression and no filter: saving takes less time, and the files are larger.
    png_set_compression_level(png, 1);
    png_set_filter(png, 0, PNG_FILTER_NONE);
    // The opacity isn't written. Since the colours are already multiplied by it, the picture looks
    // as if it lay on black.
    png_set_IHDR(png, info, static_cast<png_uint_32>(picture.width), static_cast<png_uint_32>(picture.height), 8,
                 PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png, info);
    std::vector<uint8_t> row(static_cast<size_t>(picture.width) * 3);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const uint32_t pixel = picture.Row(y)[x];
            // Shifts of 16, 8 and 0 give red, green and blue, the order PNG wants.
            for (int i = 0; i < 3; ++i)
                row[static_cast<size_t>(x * 3 + i)] = static_cast<uint8_t>(pixel >> (16 - 8 * i));
        }
        png_write_row(png, row.data());
    }
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    // The last bytes may be written only now, so a full disk can still show here.
    return std::fclose(file) == 0;
}

// A file that can't be read gives an empty bitmap. Others are first brought to one format,
// whatever the file uses.
Bitmap LoadPicture(const std::string& path) {
    SDL_Surface* loaded = IMG_Load(path.c_str());
    if (!loaded) return {};
    SDL_Surface* plain = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_ARGB8888, 0);
    SDL_FreeSurface(loaded);
    Bitmap picture(plain->w, plain->h);
    for (int y = 0; y < plain->h; ++y) {
        // SDL's rows can be longer than their pixels, and `pitch` counts in bytes.
        const auto* row =
            reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(plain->pixels) + y * plain->pitch);
        for (int x = 0; x < plain->w; ++x) {
            const uint32_t p = row[x];
            // Files keep colours apart from opacity, so pixels that aren't opaque are multiplied
            // by it here. For opaque ones nothing would change.
            picture.Row(y)[x] =
                p >> 24 == 255 ? p : ToPixel(Color::Hex(p & 0xFFFFFF, static_cast<float>(p >> 24) / 255));
        }
    }
    SDL_FreeSurface(plain);
    return picture;
}

}  // namespace dawn
