/*
 * Paints one figure, with its light and its shadow on the ground, into small bitmaps. A
 * FigurePainter turns the parts, looks at them from the sun, then from the camera at a coarse
 * scale to find the light, and at last finely, band by band, to colour the pixels. The views are
 * kept in Sights, borrowed from a list of the thread. The order matters: light and ground shadow
 * both read the view from the sun, and the bands read the coarse light, which must be complete
 * before they start.
 */
#include "player/paint/Figures.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <numeric>

#include "engine/base/Frame2D.h"
#include "engine/workers/Workers.h"
#include "player/paint/FigureColors.h"

namespace dawn {

using namespace figures;

namespace {

// All that one figure needs. While it waits for others, a thread may draw another one.
struct Sights {
    // Apart from each other because they are needed at the same time: the light is found in rough
    // while fromSun is read, and the ground shadow reads fromSun together with fromBelow.
    Sight fromSun, rough, fromBelow;
};
// Lends a thread one set of Sights for the life of this object. A drawing that starts on the same
// thread before the first has ended finds the list without that set, and takes or makes another.
class OwnSights {
public:
    OwnSights() : own(free.empty() ? std::make_unique<Sights>() : std::move(free.back())) {
        // What was moved out leaves an empty pointer at the end of the list, which has to go, or
        // the next one would borrow nothing.
        if (!free.empty()) free.pop_back();
    }
    // Given back uncleared: Sight.Begin wipes what was filled, and the memory is used again.
    ~OwnSights() { free.push_back(std::move(own)); }
    OwnSights(const OwnSights&) = delete;
    OwnSights& operator=(const OwnSights&) = delete;
    Sights* operator->() const { return own.get(); }

private:
    static inline thread_local std::vector<std::unique_ptr<Sights>> free;
    std::unique_ptr<Sights> own;
};

class FigurePainter {
public:
    FigurePainter(const std::vector<BodyPart>& given, float turn, const View& view, const Finish& finish)
        : shapes(given), view(view), finish(finish) {
        // A turn around the vertical axis through the origin, in degrees. At 90, an ahead of {0,
        // 0, 1} becomes {1, 0, 0}. The middles turn along with the axes, so the figure stays in
        // one piece; heights do not change.
        const float turnCos = Cos(turn * DegreesToRadians), turnSin = Sin(turn * DegreesToRadians);
        for (BodyPart& shape : shapes) {
            for (Vector3* way : {&shape.middle, &shape.right, &shape.up, &shape.ahead})
                *way = {way->x * turnCos + way->z * turnSin, way->y, way->z * turnCos - way->x * turnSin};
        }
    }

    FigurePicture Draw() {
        FigurePicture result;
        result.scale = view.scale;
        // First, since SunOn and DrawShadow both look into fromSun.
        LookFromSun();
        DrawBody(result);
        if (finish.hasShadow) DrawShadow(result);
        return result;
    }

private:
    // Hidden parts keep their place in the list, so that an index means the same part here, in
    // shapes and in the numbers stored in a Sight.
    std::vector<Seen> SeeAll(const View& from) const {
        std::vector<Seen> all;
        all.reserve(shapes.size());
        for (const BodyPart& shape : shapes) all.emplace_back(shape, from);
        return all;
    }
    static Area AreaOf(const std::vector<Seen>& all, int margin) {
        // Starts inside out, so that the first part sets all four sides. Without parts it would
        // stay so and give negative sizes; DrawFigure returns before that.
        Area area{1 << 20, 1 << 20, -1 << 20, -1 << 20};
        for (const Seen& seen : all) {
            area = {std::min(area.left, Floor(seen.left)), std::min(area.top, Floor(seen.top)),
                    std::max(area.right, Ceil(seen.right)), std::max(area.bottom, Ceil(seen.bottom))};
        }
        return {area.left - margin, area.top - margin, area.right + margin, area.bottom + margin};
    }
    static void Look(const std::vector<Seen>& all, const Area& area, Sight& sight, bool hasLights = false) {
        sight.Begin(area, hasLights);
        for (size_t i = 0; i < all.size(); ++i) {
            if (all[i].IsVisible()) AddPart(all[i], sight, static_cast<int32_t>(i));
        }
    }

    // Which parts lie in the shadow of others.
    void LookFromSun() {
        // Looks the way the light goes, so depth grows away from the sun. Large figures get half
        // the scale: 200 pixels a metre become 100, while 60 stay 60.
        const View from{SunRight, SunUp, -ToSun, view.scale > 60 ? view.scale / 2 : view.scale};
        sunScale = from.scale;
        const std::vector<Seen> all = SeeAll(from);
        Look(all, AreaOf(all, 2), sights->fromSun);
    }
    // Takes a place in pixels of the sun's view, counted from the middle of the first one. What
    // lies outside that view is lit.
    float SunAt(Vector2 at, float depth) const {
        const Sight& sun = sights->fromSun;
        const int x = Floor(at.x), y = Floor(at.y);
        if (!sun.Has(x, y) || !sun.Has(x + 1, y + 1)) return 1;
        const float u = at.x - static_cast<float>(x), v = at.y - static_cast<float>(y);
        const float* upper = &sun.depths[sun.At(x, y)];
        const float* lower = upper + sun.stride;
        const auto lit = [depth](float there) { return there >= depth ? 1.0f : 0.0f; };
        // Compares the four depths first and blends the answers. Blended depths would mix a figure
        // with the huge value of empty places. If just the right pair is lit and u is 0.25, the
        // result is 0.25.
        return (lit(upper[0]) * (1 - u) + lit(upper[1]) * u) * (1 - v) +
               (lit(lower[0]) * (1 - u) + lit(lower[1]) * u) * v;
    }
    // 0 in the shadow, 1 in the sun. Seen from near, shadows are soft.
    float SunOn(Vector3 p) const {
        // Half a pixel less, because a depth belongs to the middle of its pixel. The projection
        // must agree with the view in LookFromSun.
        const Vector2 at = Vector2{Dot(p, SunRight), -Dot(p, SunUp)} * sunScale - Vector2{0.5f, 0.5f};
        // The bias moves the place towards the sun, against a surface shading itself through
        // rounding. The softness is in pixels of the sun's view: with a scale of 100 and a reach
        // of 0.5 it is 2.5.
        const float depth = -Dot(p, ToSun) - bias * 0.8f, soft = sunScale * finish.reach * 0.05f;
        if (soft < 0.75f) return SunAt(at, depth);
        static constexpr Vector2 around[] = {{0, 0}, {0.8f, 0.3f}, {-0.3f, 0.8f}, {-0.8f, -0.3f}, {0.3f, -0.8f}};
        float sum = 0;
        // The mean of five looks, the middle one and four around it: if three are fully lit and
        // two dark, it is 0.6.
        for (Vector2 to : around) sum += SunAt(at + to * soft, depth);
        return sum / static_cast<float>(std::size(around));
    }

    // Where to look for what hides the sky.
    void ChooseTaps(float scale) {
        // Turns the pattern into steps within the depths of rough. They contain its stride, so
        // this has to follow the Look that sets it. The distances are taken from the rounded
        // pixels, in metres and with up positive, to fit the depths that are really read.
        for (size_t i = 0; i < Taps; ++i) {
            const int x = Floor(HidesSky[i].x * finish.reach * scale + 0.5f),
                      y = Floor(HidesSky[i].y * finish.reach * scale + 0.5f);
            taps[i] = y * sights->rough.stride + x;
            tapsX[i / 4][i % 4] = static_cast<float>(x) / scale;
            tapsY[i / 4][i % 4] = static_cast<float>(-y) / scale;
        }
    }
    // How much of the sky is hidden from a place by what stands around it.
    float HiddenAt(size_t at, Vector3 normal) const {
        // The normal along the axes of the camera, the same in which the taps are measured.
        const float x = Dot(normal, view.right), y = Dot(normal, view.up), z = Dot(normal, view.forward);
        const float* depth = &sights->rough.depths[at];
        Floats sum{};
        for (size_t i = 0; i < Taps / 4; ++i) {
            const int* four = &taps[i * 4];
            // Nothing is checked here: the place must lie far enough from the border of rough for
            // every tap, which the margin in FindLight provides as long as the pattern stays
            // within a radius of 1.
            const Floats away = Floats{depth[four[0]], depth[four[1]], depth[four[2]], depth[four[3]]} - *depth;
            // The small addition avoids dividing by 0 when a tap is rounded onto the place itself.
            const Floats distance =
                __builtin_elementwise_sqrt(tapsX[i] * tapsX[i] + tapsY[i] * tapsY[i] + away * away) + 1e-4f;
            // How far a neighbour rises above the surface, as a cosine. The 0.08 keeps level
            // ground from hiding itself. With a cosine of 0.58 at a distance of reach, above and
            // near are both 0.5, which adds 0.25. Empty places are so far off that near is
            // negative, and count nothing.
            const Floats above = (tapsX[i] * x + tapsY[i] * y + away * z) / distance - 0.08f,
                         near = 1 - distance / (2 * finish.reach);
            sum += ((above > 0) & (near > 0)) ? above * near : Floats{};
        }
        return std::min(1.0f, (sum[0] + sum[1] + sum[2] + sum[3]) * 3.2f / Taps);
    }

    // Light changes slowly: it is found for one pixel of many, and spread from there.
    void FindLight(const Area& area) {
        // Pixels of the picture for one of the light: 1 at 20 pixels a metre, 2 at 110, and 4 from
        // about 200 on.
        step = std::clamp(RoundToInt(view.scale / 55), 1, 4);
        View from = view;
        from.scale /= static_cast<float>(step);
        const std::vector<Seen> all = SeeAll(from);
        // Rounds down below 0 too, where dividing whole numbers would round towards 0. Places left
        // of and above the origin are negative.
        const auto down = [this](int value) { return Floor(static_cast<float>(value) / static_cast<float>(step)); };
        const int reach = CeilToInt(finish.reach * from.scale), margin = reach + 2;
        Sight& rough = sights->rough;
        Look(all,
             {down(area.left) - margin, down(area.top) - margin, down(area.right) + margin, down(area.bottom) + margin},
             rough, true);
        ChooseTaps(from.scale);
        // What lies in the margin only keeps light away from the rest.
        const Area lit{rough.area.left + reach, rough.area.top + reach, rough.area.right - reach,
                       rough.area.bottom - reach};
        for (int y = lit.top; y < lit.bottom; ++y) {
            const auto [first, last] = rough.filled[static_cast<size_t>(y - rough.area.top)];
            for (int x = std::max(rough.area.left + first, lit.left); x < std::min(rough.area.left + last, lit.right);
                 ++x) {
                const size_t at = rough.At(x, y);
                const int32_t shape = rough.shapes[at];
                // Empty places keep the Dark that Begin gave them, with a depth of Nowhere.
                if (shape == None) continue;
                const Seen& seen = all[static_cast<size_t>(shape)];
                const Vector2 place{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
                const float depth = rough.depths[at];
                const Vector3 normal = seen.NormalAt(place, depth);
                // Undoes the projection: from pixel and depth back to a place in metres.
                const Vector3 p =
                    view.right * (place.x / from.scale) - view.up * (place.y / from.scale) + view.forward * depth;
                // Surfaces turned clearly away from the sun skip the look into its view. The
                // others start a little off the surface, along its normal.
                rough.lights[at] = {Dot(normal, ToSun) > -0.2f ? SunOn(p + normal * bias) : 0, HiddenAt(at, normal),
                                    depth};
            }
        }
    }
    void DrawBody(FigurePicture& result) {
        constexpr int BandHeight = 32;
        View from = view;
        from.scale *= static_cast<float>(fine);
        // Kept in a member, since the rows look up parts by number in it. It must not change while
        // bands are drawn.
        seen = SeeAll(from);
        const auto down = [this](int value) { return Floor(static_cast<float>(value) / static_cast<float>(fine)); };
        const Area whole = AreaOf(seen, fine);
        // From samples back to pixels, with one more on the far sides because down rounds off. The
        // window then cuts away what is not wanted, perhaps everything.
        const Area area =
            Area{down(whole.left), down(whole.top), down(whole.right) + 1, down(whole.bottom) + 1}.And(finish.window);
        if (area.IsEmpty()) return;
        // Before the bands, which may run on several threads and just read the light.
        FindLight(area);
        result.bodyX = area.left;
        result.bodyY = area.top;
        result.body = Bitmap(area.Width(), area.Height());
        const auto draw = [&](size_t band) {
            HelpOthers();
            // Shared by whatever this thread draws. From Look to the last DrawRow the thread must
            // not turn to another band, or the parts would be overwritten.
            static thread_local Sight sight;
            const int top = area.top + static_cast<int>(band) * BandHeight,
                      bottom = std::min(top + BandHeight, area.bottom);
            // With what borders on it.
            Look(seen, {(area.left - 1) * fine, (top - 1) * fine, (area.right + 1) * fine, (bottom + 1) * fine}, sight);
            // A band writes its own rows of the bitmap and no others, so the bands need no lock.
            for (int y = top; y < bottom; ++y) DrawRow(sight, y, result.body.Row(y - area.top), area);
        };
        // Rounded up: 70 rows make three bands, of 32, 32 and 6.
        const auto bands = static_cast<size_t>((area.Height() + BandHeight - 1) / BandHeight);
        if (finish.isAlone) Share(bands, draw);
        else
            for (size_t band = 0; band < bands; ++band) draw(band);
    }

    // False if it is filled by one part, or by nothing.
    bool IsMixed(const Sight& sight, int x, int y, Samples& samples) const {
        const size_t at = sight.At(x * fine, y * fine);
        const auto stride = static_cast<size_t>(sight.stride);
        const int32_t* parts = &sight.shapes[at];
        const float* depths = &sight.depths[at];
        if (fine == 1) {
            // Here the Sight has one sample for a pixel, its middle. If the four neighbours show
            // the same part, nothing else is filled in, and the caller may read just the middle.
            const int32_t middle = parts[0];
            samples.parts[Samples::Middle] = middle;
            samples.depths[Samples::Middle] = depths[0];
            const int32_t *above = parts - stride, *below = parts + stride;
            if (parts[-1] == middle && parts[1] == middle && *above == middle && *below == middle) return false;
            // The different parts among the pixel and its four neighbours, at most five.
            // LookAround tests these instead of the whole figure.
            std::array<int32_t, Samples::Count> nearby;
            size_t count = 0;
            for (const int32_t* row : {parts, above, below}) {
                for (int32_t part : {row[0], row[-1], row[1]}) {
                    if (part != None && std::find(nearby.data(), nearby.data() + count, part) == nearby.data() + count)
                        nearby[count++] = part;
                }
            }
            LookAround(seen, nearby.data(), count, static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, samples);
            return true;
        }
        // Here the Sight already has nine samples for a pixel: pixel 4 owns columns 12 to 14. They
        // are copied, and differ if one is not like the first.
        bool isMixed = false;
        for (int row = 0, i = 0; row < Samples::Side; ++row, parts += stride, depths += stride) {
            for (int column = 0; column < Samples::Side; ++column, ++i) {
                samples.parts[static_cast<size_t>(i)] = parts[column];
                samples.depths[static_cast<size_t>(i)] = depths[column];
                isMixed |= parts[column] != samples.parts[0];
            }
        }
        return isMixed;
    }

    void DrawRow(const Sight& sight, int y, uint32_t* row, const Area& area) const {
        // The widest filled stretch of this row and its neighbours, as an edge may be seen from
        // next door. If nothing is filled, first ends up at or beyond last.
        int first = sight.area.Width(), last = 0;
        for (int at = (y - 1) * fine; at < (y + 2) * fine; ++at) {
            const auto& [begin, end] = sight.filled[static_cast<size_t>(at - sight.area.top)];
            first = std::min(first, begin);
            last = std::max(last, end);
        }
        // The division rounds towards 0, so for negative places it may land one too far right; the
        // extra pixels at both ends make up for it.
        first = std::max(area.left, (sight.area.left + first) / fine - 1);
        last = std::min(area.right, (sight.area.left + last) / fine + 2);
        if (first >= last) return;
        const Surroundings its{.shapes = shapes,
                               .seen = seen,
                               .fine = static_cast<float>(fine),
                               .rough = sights->rough,
                               .step = static_cast<float>(step),
                               .upPerX = view.right.y / view.scale,
                               .upPerY = -view.up.y / view.scale,
                               .upPerDepth = view.forward.y};
        struct Share {
            int x;
            size_t spot;
            int samples;
        };
        static thread_local std::vector<int> columns;
        static thread_local std::vector<Share> shares;
        static thread_local Spots spots;
        columns.resize(static_cast<size_t>(last - first));
        std::iota(columns.begin(), columns.end(), first);
        if (fine == 1) {
            const int* end = DrawInside(sight, y, first, last, its, row + (first - area.left), columns.data());
            // Columns lists the pixels still to be done. It is cut down to those that DrawInside
            // left.
            columns.resize(static_cast<size_t>(end - columns.data()));
        }
        shares.clear();
        // Room for the most that can come: nine different parts in each pixel.
        spots.Begin(columns.size() * Samples::Count);
        Samples samples;
        for (int x : columns) {
            const Vector2 corner{static_cast<float>(x), static_cast<float>(y)};
            const auto add = [&](size_t i, int count) {
                const Vector2 at = corner + Samples::PlaceOf(static_cast<int>(i));
                shares.push_back({x, spots.Add(samples.parts[i], at, samples.depths[i]), count});
            };
            if (!IsMixed(sight, x, y, samples)) {
                // One sample stands for all nine, so the part is coloured once with its full
                // weight.
                if (samples.parts[Samples::Middle] != None) add(Samples::Middle, Samples::Count);
                continue;
            }
            // Each part is coloured once, and counts as far as it fills the pixel.
            const size_t own = shares.size();
            // Entries of this pixel begin at own, and the search stays among them. Six samples of
            // one part, two of another and an empty one give two shares, 6 and 2.
            for (size_t i = 0; i < Samples::Count; ++i) {
                if (samples.parts[i] == None) continue;
                size_t k = own;
                while (k < shares.size() && spots.parts[shares[k].spot] != samples.parts[i]) ++k;
                if (k == shares.size()) add(i, 1);
                else ++shares[k].samples;
            }
        }
        if (shares.empty()) return;
        spots.Fill();
        ColorSpots(spots, its);
        for (size_t i = 0; i < shares.size();) {
            const int x = shares[i].x;
            Color sum{0, 0, 0, 0};
            for (; i < shares.size() && shares[i].x == x; ++i) {
                const size_t spot = shares[i].spot;
                // Colours are weighted by opacity and share, then divided by the sum, so empty
                // samples thin the edge without darkening it. Opaque shares of 6 and 2 give an
                // alpha of 8/9.
                const float much = shapes[static_cast<size_t>(spots.parts[spot])].color.a *
                                   static_cast<float>(shares[i].samples) / Samples::Count;
                sum = {sum.r + spots.reds[spot] * much, sum.g + spots.greens[spot] * much,
                       sum.b + spots.blues[spot] * much, sum.a + much};
            }
            if (sum.a > 0) row[x - area.left] = ToPixel({sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a});
        }
    }

    // Both shadows are soft, so they are drawn small and then grown: the one that falls away from the sun, and the dark
    // around the feet.
    void DrawShadow(FigurePicture& result) const {
        // Seen almost level, the ground is just a line, and the division by view.forward.y below
        // would run away.
        if (std::abs(view.forward.y) < 0.05f) return;
        // At 120 pixels a metre this is 5, so the shadow is worked out at 24 and grown fivefold
        // where it is shown.
        const int grown = std::clamp(RoundToInt(view.scale / 24), 1, 8);
        View small = view;
        small.scale /= static_cast<float>(grown);
        // Looks straight up from under the ground, so that depth is the height above it.
        const View below{{1, 0, 0}, {0, 0, 1}, {0, 1, 0}, small.scale};
        const std::vector<Seen> fromBelow = SeeAll(below);
        const Sight& sun = sights->fromSun;
        Sight& feet = sights->fromBelow;
        Look(fromBelow, AreaOf(fromBelow, 1), feet);

        float tall = 0;
        Frame2D frame;
        for (const BodyPart& shape : shapes) {
            for (Vector3 p : shape.Corners()) {
                tall = std::max(tall, p.y);
                // Both places where a corner can darken the ground: along the sunlight, and
                // straight below. Together they bound the picture.
                for (Vector3 on : {p - ToSun * (p.y / ToSun.y), Vector3{p.x, 0, p.z}}) {
                    frame.Add(small.Project(on));
                }
            }
        }
        const int soft = std::max(1, RoundToInt(small.scale * 0.14f));
        // Taller figures have a wider dark around the feet. At 24 pixels a metre, one of 1.8
        // metres gets 0.37 metres, or 9 pixels, and the margin becomes 18.
        const int wide = std::max(1, RoundToInt(small.scale * std::min(0.1f + tall * 0.15f, 0.6f)));
        const int margin = 2 * std::max(soft, wide);
        const int left = Floor(frame.low.x) - margin, top = Floor(frame.low.y) - margin;
        Bitmap falls(Ceil(frame.high.x) + margin - left, Ceil(frame.high.y) + margin - top),
            stands(falls.width, falls.height);
        for (int y = 0; y < falls.height; ++y) {
            for (int x = 0; x < falls.width; ++x) {
                const float aside = (static_cast<float>(x + left) + 0.5f) / small.scale,
                            up = -(static_cast<float>(y + top) + 0.5f) / small.scale;
                // How far along the view the ground lies under this pixel: the depth at which the
                // height becomes 0.
                const float away = -(view.right.y * aside + view.up.y * up) / view.forward.y;
                const Vector3 ground = view.right * aside + view.up * up + view.forward * away;
                const int sunX = Floor(Dot(ground, SunRight) * sunScale), sunY = Floor(-Dot(ground, SunUp) * sunScale);
                // If the sun's view shows a part in this direction, the part keeps the light from
                // the ground here.
                if (sun.Has(sunX, sunY) && sun.shapes[sun.At(sunX, sunY)] != None) falls.Row(y)[x] = 0xFF000000;
                const int feetX = Floor(ground.x * below.scale), feetY = Floor(-ground.z * below.scale);
                // Just what hangs lower than 0.6 metres darkens the ground, so raised arms leave
                // no mark.
                if (feet.Has(feetX, feetY) && feet.depths[feet.At(feetX, feetY)] < 0.6f) stands.Row(y)[x] = 0xFF000000;
            }
        }
        Bitmap both = falls.Silhouette(Color::Hex(0x1C1530, 0.44f), soft);
        Brush(both).Draw(stands.Silhouette(Color::Hex(0x1C1420, 0.4f), wide), 0, 0);
        // Finds the rows and columns that are more than faintly dark, with a border of one pixel
        // where there is room. It starts inside out, and stays empty if nothing is dark.
        Area dark{both.width, both.height, 0, 0};
        for (int y = 0; y < both.height; ++y) {
            for (int x = 0; x < both.width; ++x) {
                if (both.Row(y)[x] >> 24 < 4) continue;
                dark = {std::min(dark.left, x - 1), std::min(dark.top, y), std::max(dark.right, x + 2), y + 1};
            }
        }
        dark = Area{dark.left, dark.top - 1, dark.right, dark.bottom + 1}.And({0, 0, both.width, both.height});
        if (dark.IsEmpty()) return;
        // Back in pixels of the full view, while the bitmap stays small: with left -40, dark.left
        // 3 and grown 5 this is -185.
        result.shadowX = (left + dark.left) * grown;
        result.shadowY = (top + dark.top) * grown;
        result.shadowGrows = grown;
        result.shadow = Bitmap(dark.Width(), dark.Height());
        Brush(result.shadow).Draw(both, -dark.left, -dark.top);
    }

    std::vector<BodyPart> shapes;
    const View view;
    const Finish finish;
    // This and fine are worked out from finish and view, which therefore have to be declared
    // before them.
    const float bias = std::min(0.05f, finish.reach * 0.05f);  // so that nothing shades itself
    // Small figures are looked at more closely, large ones only where their parts border on each other.
    static constexpr float Large = 110;  // pixels a metre
    // At 50 pixels a metre a pixel has 3 by 3 samples from the start; at 150 it has one, and
    // IsMixed adds eight at the borders of parts.
    const int fine = view.scale < Large ? Samples::Side : 1;
    std::vector<Seen> seen;
    OwnSights sights;
    static constexpr size_t Taps = std::size(HidesSky);
    std::array<int, Taps> taps;
    // Four taps to an entry, so the length of the pattern must be divisible by 4. These are unset
    // until ChooseTaps has run.
    std::array<Floats, Taps / 4> tapsX, tapsY;
    float sunScale = 1;
    int step = 1;
};

}  // namespace

FigurePicture DrawFigure(const std::vector<BodyPart>& shapes, float turn, const View& view, const Finish& finish) {
    // Even an empty picture carries its scale. Going on without parts would give areas of negative
    // size.
    if (shapes.empty()) {
        FigurePicture nothing;
        nothing.scale = view.scale;
        return nothing;
    }
    return FigurePainter(shapes, turn, view, finish).Draw();
}

}  // namespace dawn
