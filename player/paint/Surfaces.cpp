/*
 * Computes pictures pixel by pixel from formulas: panels with border, shadow and fastenings,
 * striped awnings, a pin, a string of bulbs, and blurred copies of given pictures. DrawSurface
 * takes margin and column count from SurfaceStyle, then asks Panel row by row whether a shortcut
 * will do before it works out single points. Shapes are signed distances, below 0 inside, and 0.5
 * minus the distance in pixels gives the opacity of a soft edge one pixel wide. The shortcuts,
 * Margin and Columns repeat in numbers where Panel puts its details, so whoever moves or enlarges
 * a detail must adjust them as well.
 */
#include "player/paint/Surfaces.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/workers/Workers.h"

namespace dawn {

namespace {

constexpr Color Cream = Color::Hex(0xFFF4DA), Rust = Color::Hex(0x5B2D14);
constexpr Color Replacements[] = {Color::Hex(0x5E8F88), Color::Hex(0xB98A4E), Color::Hex(0xB4573C)};
// In units of the look, not pixels: multiply by the style's unit before comparing with a point.
constexpr float PlankHeight = 92, SeamHeight = 4, NailSize = 9, RivetSize = 9, TapeReach = 34;

// Below 0 inside a rectangle with round corners, whose middle is the origin.
float FromEdge(Vector2 p, Vector2 half, float radius) {
    // Both signs fold into one quarter, and q is counted from the centre of the corner's circle.
    // With half {50, 20} and radius 10, the point (50, 0) gives q = (10, -10) and 10 + 0 - 10 = 0,
    // on the edge. The middle gives q = (-40, -10) and 0 - 10 - 10 = -20, the way to the nearest
    // edge.
    const Vector2 q{std::abs(p.x) - half.x + radius, std::abs(p.y) - half.y + radius};
    const Vector2 out{std::max(q.x, 0.0f), std::max(q.y, 0.0f)};
    return out.Length() + std::min(std::max(q.x, q.y), 0.0f) - radius;
}

// 0..1, the same for the same numbers.
float Chance(int a, int b = 0) {
    // Unsigned on purpose: the products may wrap, and negative numbers convert in a defined way.
    // No state is kept, so bands drawn at the same time agree on the grain of the wood.
    uint32_t h = static_cast<uint32_t>(a) * 0x9E3779B1u ^ static_cast<uint32_t>(b) * 0x85EBCA77u;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    return static_cast<float>((h ^ h >> 13) & 0xFFFF) / 65535;
}

// Chance that changes softly from one whole number to the next.
float Wave(float at, int which) {
    // The smoothing has slope 0 at both ends of a step, so neighbouring steps join without a kink.
    // The second argument picks an independent row of chances.
    const int whole = FloorToInt(at);
    const float share = at - static_cast<float>(whole), soft = share * share * (3 - 2 * share);
    return Lerp(Chance(whole, which), Chance(whole + 1, which), soft);
}

// Opacity stays as it is. Light may be above 1, so a part can leave 0..1 here.
Color Shaded(Color c, float light) { return {c.r * light, c.g * light, c.b * light, c.a}; }

// Colours are not multiplied by their opacity, hence the division by the joint one. Half opaque
// over fully opaque: rest = 1 * 0.5, alpha = 1, so both count half. The order of the arguments
// matters.
Color Over(Color above, Color below) {
    if (above.a <= 0) return below;
    const float rest = below.a * (1 - above.a), alpha = above.a + rest;
    if (alpha <= 0) return {};
    const auto mix = [&](float a, float b) { return (a * above.a + b * rest) / alpha; };
    return {mix(above.r, below.r), mix(above.g, below.g), mix(above.b, below.b), alpha};
}

// A round head of metal, lit from above.
Color Head(Vector2 from, float size, Color metal) {
    // Size is the radius in pixels. Light falls from 1.15 at the top to 0.65 at the bottom, with a
    // slight slant from the left, and from 0.8 of the radius outwards a ring up to 35 % darker
    // sets in. Opacity is 0.5 at the radius itself and 0 half a pixel further out, so the early
    // return cuts nothing visible.
    const float away = from.Length();
    if (away > size + 1.5f) return {};
    const float light = 1.15f - 0.5f * Clamp01((from.y + from.x * 0.3f) / size * 0.5f + 0.5f);
    const float rim = Clamp01(away - size * 0.8f);
    return Shaded(metal, light * (1 - 0.35f * rim)).WithAlpha(Clamp01(size + 0.5f - away));
}

// Points are counted in pixels from the middle of the panel, without its margin. After
// construction nothing changes, as its methods are const, so several workers can ask one Panel at
// once.
class Panel {
public:
    // The radius is capped at half the shorter side, or the corner circles would overlap. Edge is
    // how deep border, inner line and nails reach: the line ends 10 units inside the border, and a
    // nail, with its middle 2 units in and a radius of 9, ends at 11. The 2 pixels leave room for
    // soft edges.
    Panel(const SurfaceStyle& style, int width, int height)
        : style(style),
          half{static_cast<float>(width) / 2, static_cast<float>(height) / 2},
          radius(std::min({style.radius, half.x, half.y})),
          drop(style.shadow * 0.45f),
          edge(std::max(style.borderWidth + 11 * style.unit, (NailSize + 4) * style.unit) + 2),
          isOpaque(std::min({style.top.a, style.bottom.a, style.border.a}) >= 1) {}

    // Far enough from its edge there is nothing but its face, which is the same along a row. How far that goes to both
    // sides of the middle; below 0 nowhere.
    float PlainReach(float y) const {
        // A face that lets its shadow through differs along the row, so it has no plain part.
        // Otherwise rows beside the round corners lose more: with half.x 200, edge 20 and radius
        // 30, the reach is 180 in the middle rows and 170 near top and bottom.
        const float high = std::abs(y);
        if (style.top.a < 1 || style.bottom.a < 1 || high > half.y - edge || HasMore(y)) return -1;
        return half.x - (high > half.y - radius ? std::max(edge, radius) : edge);
    }
    // Rows that differ in nothing but their face: corners are far.
    bool IsLevel(float y) const {
        // Level rows share one set of places, so no shape may change with y in them. Shadow and
        // lip sit lower than the panel, so their upper corners reach further down, which the
        // second test allows for. Fastenings are not drawn in level rows either: HasMore refuses
        // rivets, tape and seam, and edge keeps nails out.
        const float far = half.y - std::max({edge, radius, style.shadow * 0.3f});
        return y < far && y - drop - style.lip > -far && !style.Has(LookDetails::Worn) && !HasMore(y);
    }
    // Taken at the middle of the row. That holds for the whole row since apart from the seam,
    // whose rows HasMore refuses, Fill depends on y alone.
    Color Face(float y) const { return Fill({0, y}); }

    // What there is at a point but for the colour of its face.
    struct Place {
        // Stays transparent where an opaque face hides it entirely, to save the work.
        Color below;                              // its shadow and its lip
        float line = 0, border = 0, opacity = 0;  // shares of the face

        // Exact comparison of floats is meant: drawLevel copies a finished pixel to its neighbour
        // only if nothing at all differs.
        bool operator==(const Place&) const = default;
        // The order counts: the border covers the line, then the opacity of the rim is applied to
        // both, and at last shadow and lip show through what remains.
        Color With(Color face, Color borderColor) const {
            face = Lerp(face, Cream.WithAlpha(face.a), line * 0.8f);
            face = Lerp(face, borderColor, border);
            return Over(face.WithAlpha(face.a * opacity), below);
        }
    };
    // Everything here follows from distances and nothing from the colour of the face, so that a
    // level row can reuse it with another face.
    Place PlaceAt(Vector2 p) const {
        const float out = Out(p);
        Place place{.opacity = Clamp01(0.5f - out)};
        if (!isOpaque || place.opacity < 1) {
            place.below = Shadow(p);
            // The lip is the same shape made longer downwards: its middle moves by half the lip
            // and its half height grows by as much, so the top edge stays and the bottom edge lies
            // one lip lower.
            const float base = FromEdge({p.x, p.y - style.lip / 2}, {half.x, half.y + style.lip / 2}, radius);
            if (style.lip > 0)
                place.below = Over(style.border.WithAlpha(style.border.a * Clamp01(0.5f - base)), place.below);
        }
        // Without any face neither line nor border can show, and At and drawLevel then use what is
        // below as it is.
        if (place.opacity <= 0) return place;
        if (style.Has(LookDetails::Line))
            place.line = Clamp01(1.5f * style.unit + 0.5f - std::abs(out + 8.5f * style.unit + style.borderWidth));
        // Full from the rim inwards, and half at the border's width: with a width of 4, it is 1 at
        // 3.5 pixels inside, 0.5 at 4 and 0 at 4.5.
        if (style.borderWidth > 0) place.border = Clamp01(style.borderWidth + out + 0.5f);
        return place;
    }

    // What there is at a point, from its middle; +y is down.
    Color At(Vector2 p) const {
        // Rust takes the place of face and inner line, while the border is still laid over it.
        // Fastenings come last and may stand out beyond the face, so they are added even where
        // there is none.
        Place place = PlaceAt(p);
        if (place.opacity <= 0) return Fixed(p, place.below);
        const bool isWorn = style.Has(LookDetails::Worn) && IsWorn(p);
        if (isWorn) place.line = 0;
        return Fixed(p, place.With(isWorn ? Rust : Fill(p), style.border));
    }

private:
    // Something else than its face beside its edge.
    bool HasMore(float y) const {
        // These rows must hold all that Fixed and the seam draw away from the edge. Turned tape
        // reaches 56 * 0.6 + 18 * 0.8 = 48 units below its middle, which is 18 units down, so 66
        // and a soft edge stay within the 72 used here.
        const float s = style.unit, down = y + half.y;
        return (style.Has(LookDetails::Rivets) && std::abs(y) < RivetSize * s + 3) ||
               (style.Has(LookDetails::Tape) && down < 72 * s + 3) ||
               (style.Has(LookDetails::Seam) && std::abs(down - 12 * s) < 2 * s);
    }

    float Out(Vector2 p) const {
        if (!style.Has(LookDetails::Open)) return FromEdge(p, half, radius);
        // It goes on below its end.
        const float more = radius + style.borderWidth + 2;
        // Middle and half height grow together, so the top stays while the round lower corners
        // move out beyond the cut at half.y. The lower end is therefore square.
        return std::max(FromEdge({p.x, p.y - more / 2}, {half.x, half.y + more / 2}, radius), p.y - half.y);
    }

    // Falls with the square of the distance, from half black. With a shadow of 20 it is full from
    // 6 pixels inside the lowered outline and gone 14 pixels outside; together with the drop of 9
    // this stays within the 1.4 shadows that Margin adds.
    Color Shadow(Vector2 p) const {
        if (style.shadow <= 0) return {};
        const float away = FromEdge({p.x, p.y - drop - style.lip}, half, radius) + style.shadow * 0.3f;
        const float near = Clamp01(1 - away / style.shadow);
        return Color::Black().WithAlpha(0.5f * near * near);
    }

    // Part runs from 0 at the top to 1 at the bottom. The shine weakens from its full share at the
    // top to 0.35 of it at half height, where it ends within about 4 units rather than in a hard
    // line.
    Color Fill(Vector2 p) const {
        const float part = Clamp01((p.y + half.y) / (2 * half.y));
        Color fill = Lerp(style.top, style.bottom, part);
        if (style.Has(LookDetails::Planks)) fill = Plank(p.y + half.y, fill);
        if (style.shine > 0 && part < 0.55f) {
            const float end = Clamp01((0.5f - part) * half.y / style.unit / 2 + 0.5f);
            fill = Lerp(fill, Color::White().WithAlpha(fill.a), style.shine * (1.0f - 1.3f * part) * end);
        }
        // Stitches of 8 units with gaps of 6. They are counted from the middle to both sides, so
        // the two sides mirror each other and the stitch in the middle is 16 long.
        if (style.Has(LookDetails::Seam)) {
            const float y = (p.y + half.y) / style.unit, x = std::abs(p.x) / style.unit;
            if (std::abs(y - 12) < 1.5f && std::fmod(x, 14.0f) < 8) fill = Lerp(fill, Cream, 0.28f);
        }
        return fill;
    }

    // Long boards. All streaks run along them, so a row looks the same everywhere.
    Color Plank(float y, Color wood) const {
        // Boards are counted from the top of the panel, so the same height gives the same wood at
        // any width. Board 3, 7, 11 and so on is painted, with the replacements taken in turn: 7 /
        // 4 % 3 = 1 is the second. Painted boards show a third of the streaks.
        const float at = y / style.unit;
        const int index = FloorToInt(at / PlankHeight);
        const float inside = at - static_cast<float>(index) * PlankHeight;
        const bool isPainted = index % 4 == 3;
        if (isPainted) wood = Lerp(wood, Replacements[index / 4 % 3].WithAlpha(wood.a), 0.86f);
        const float streaks = Wave(at / 5, 1) * 0.6f + Wave(at / 1.7f, 2) * 0.4f;
        const float board = Chance(index, 3);
        wood = Shaded(wood, 0.97f + 0.08f * board - (isPainted ? 0.03f : 0.09f) * streaks);
        // Each board begins with its dark gap and then a light upper edge 3 units high; the rest
        // is plain wood.
        if (inside < SeamHeight) return Lerp(wood, Color::Hex(0x4A2C19, wood.a), 0.85f);
        if (inside < SeamHeight + 3) return Lerp(wood, Color::White().WithAlpha(wood.a), 0.12f);
        return wood;
    }

    // At places of the rim that are near enough to a corner to be drawn.
    bool IsWorn(Vector2 p) const {
        // A positive x counts from the left edge, a negative one from the right. For y, -1 is the
        // top, 0 the middle and 1 the bottom. Wide and tall are radii in units. Columns relies on
        // the furthest one: 96 + 17 * 1.25 is about 117 units, below its 124.
        struct Spot {
            float x, y, wide, tall;  // from the nearest left or right edge, and from the middle as a share
        };
        constexpr Spot spots[] = {
            {96, -1, 17, 5}, {-64, 1, 14, 6}, {1, -0.12f, 4, 9}, {-1, 0.36f, 5, 10}, {70, -0.97f, 6, 7}};
        for (const Spot& spot : spots) {
            const float x = spot.x > 0 ? p.x + half.x - spot.x * style.unit : p.x - half.x - spot.x * style.unit;
            const float y = p.y - spot.y * half.y;
            const Vector2 from{x / (spot.wide * style.unit), y / (spot.tall * style.unit)};
            // The ragged outline lies between 0.75 and 1.25 radii, so nothing further out can be
            // worn, and the costlier Wave is skipped for most points.
            if (std::max(std::abs(from.x), std::abs(from.y)) > 1.25f) continue;
            const float rough = 0.75f + 0.5f * Wave((x * 1.3f + y) / style.unit / 4, 7);
            if (from.Length() < rough) return true;
        }
        return false;
    }

    // What is fastened on it.
    Color Fixed(Vector2 p, Color seen) const {
        // Folding x puts a fastening on both sides at once, mirrored.
        const Vector2 side{std::abs(p.x), p.y};
        if (style.Has(LookDetails::Rivets)) {
            seen = Over(Head({side.x - half.x + 37 * style.unit, p.y}, RivetSize * style.unit, Color::Hex(0xE2CB9C)),
                        seen);
        }
        if (style.Has(LookDetails::Nails)) {
            // Nails sit in four corners, but y is turned back for the upper ones, so that down
            // stays down and Head lights them all from above.
            const Vector2 corner{side.x - half.x + 2 * style.unit, std::abs(p.y) - half.y + 2 * style.unit};
            seen = Over(Head({corner.x, p.y > 0 ? corner.y : -corner.y}, NailSize * style.unit, Color::Hex(0xD9B98A)),
                        seen);
        }
        if (style.Has(LookDetails::Tape)) seen = Over(Tape(side), seen);
        return seen;
    }

    Color Tape(Vector2 side) const {
        // 0.8 and 0.6 are cosine and sine of one angle, as 0.64 + 0.36 = 1, so turning keeps
        // lengths. The strip is 112 units long and 36 wide around a point 26 units in and 18 down
        // from the corner. The distance here is in units, not pixels.
        const float s = style.unit, c = 0.8f, n = 0.6f;  // turned
        const Vector2 from{side.x - half.x + 26 * s, side.y + half.y - 18 * s};
        const float along = (from.x * c + from.y * n) / s, across = (from.y * c - from.x * n) / s;
        const float out = std::max(std::abs(along) - 56, std::abs(across) - 18);
        if (out > 0.5f) return {};
        const Color tape = Lerp(Color::Hex(0xFBE08C), Color::Hex(0xEBC063), (along + 56) / 112);
        return tape.WithAlpha(0.9f * Clamp01(0.5f - out));
    }

    // Only referred to: the style must outlive the panel.
    const SurfaceStyle& style;
    Vector2 half;
    float radius, drop, edge;
    bool isOpaque;
};

// Stripes that end in scallops.
Color Awning(const SurfaceStyle& style, float x, float y, float height) {
    constexpr float Wide = 90;
    // Here x and y count from the upper left corner of the surface. Below the centres of the
    // scallops, 45 units above the lower end, the cloth is a half circle per stripe; above them it
    // is solid. Outside the circles a shadow fades within 14 units.
    const float s = style.unit, column = x / s / Wide, drop = Wide / 2;
    const int index = FloorToInt(column);
    const Vector2 inside{(column - static_cast<float>(index) - 0.5f) * Wide, y / s - (height / s - drop)};
    const float out = inside.y < 0 ? -1 : inside.Length() - drop;
    if (out > 0.5f) {
        const float near = Clamp01(1 - (out - 0.5f) / 14);
        return Color::Black().WithAlpha(0.22f * near * near);
    }
    // In the left margin the index is negative, and -1 % 2 is -1, not 0, so the stripes keep
    // alternating there.
    const Color cloth = index % 2 == 0 ? style.top : style.bottom;
    const float fold = inside.y > 0 ? 0.9f : 1.05f - 0.12f * Clamp01(y / height);
    const float rounded = 1 - 0.08f * std::abs(inside.x) / (Wide / 2);
    return Shaded(cloth, fold * rounded).WithAlpha(Clamp01(0.5f - out));
}

}  // namespace

// Lengths are scaled to pixels, while colours and shine are not. Sunk is in units of the look and
// shortens the lip, down to 0 at most.
SurfaceStyle::SurfaceStyle(const Look& look, float s, float sunk)
    : top(look.top),
      bottom(look.bottom),
      border(look.border),
      borderWidth(look.borderWidth * s),
      radius(look.radius * s),
      shadow(look.shadow * s),
      lip(std::max(0.0f, look.lip - sunk) * s),
      shine(look.shine),
      unit(s),
      details(look.details) {}

// Room on all four sides for what stands out. Turned tape reaches about 31 units beyond the edge,
// within its 34, and this exceeds the nails, so it is tested first.
int SurfaceStyle::Margin() const {
    const float stands = Has(LookDetails::Tape) ? TapeReach * unit : Has(LookDetails::Nails) ? NailSize * unit : 0;
    return CeilToInt(std::max(shadow * 1.4f + lip, stands));
}

// A panel needs both its ends and one column between them that stands for the plain stretch. With
// width 400, margin 10 and corner 20 that makes 2 * 31 + 1 = 63 columns instead of 420. Stripes
// and stitches change along the whole row, so they need the full width; narrow panels get it
// through the minimum.
int SurfaceStyle::Columns(int width) const {
    const int margin = Margin();
    if (Has(LookDetails::Awning) || Has(LookDetails::Seam)) return width + 2 * margin;
    float corner = std::max({radius, borderWidth, shadow * 0.45f});
    if (Has(LookDetails::Rivets)) corner = std::max(corner, 50 * unit);
    if (Has(LookDetails::Tape)) corner = std::max(corner, 84 * unit);
    if (Has(LookDetails::Worn)) corner = std::max(corner, 124 * unit);
    return std::min(width + 2 * margin, 2 * (margin + CeilToInt(corner) + 1) + 1);
}

// The picture may be narrower than asked for, see Columns, but the height is complete, with the
// margin on all sides.
Bitmap DrawSurface(const SurfaceStyle& style, int width, int height) {
    const int margin = style.Margin();
    Bitmap picture;
    picture.width = style.Columns(width);
    picture.height = height + 2 * margin;
    picture.pixels.resize(picture.Bytes() / 4);  // all of them are written below
    const int middle = picture.width / 2, more = width + 2 * margin - picture.width;
    const Vector2 half{static_cast<float>(width) / 2, static_cast<float>(height) / 2};
    const Panel surface(style, width, height);
    const bool isAwning = style.Has(LookDetails::Awning);
    // Columns right of the middle skip what was left out. With 63 columns for a width of 400 and a
    // margin of 10, more is 357: column 30 lies at -179.5 and column 32 at 179.5, so both ends
    // come out as in the full width.
    const auto across = [&](int x) { return static_cast<float>((x > middle ? x + more : x) - margin) + 0.5f - half.x; };
    const auto down = [&](int y) { return static_cast<float>(y - margin) + 0.5f - half.y; };

    std::vector<Panel::Place> columns;  // of all level rows
    // The first level row serves for all of them. If there is none, as with worn or low panels,
    // columns stays empty and drawRow goes the longer way.
    for (int y = 0; y < picture.height && columns.empty() && !isAwning; ++y) {
        if (!surface.IsLevel(down(y))) continue;
        for (int x = 0; x < picture.width; ++x) columns.push_back(surface.PlaceAt({across(x), down(y)}));
    }
    std::vector<uint32_t> beside;  // what they look like where there is no face
    // The 0 is a mere filler: where there is some face, drawLevel works out the pixel anew.
    for (const Panel::Place& column : columns) beside.push_back(column.opacity > 0 ? 0 : ToPixel(column.below));
    const auto drawLevel = [&](uint32_t* row, float y) {
        const Color face = surface.Face(y);
        for (size_t x = 0; x < columns.size(); ++x) {
            const Panel::Place& column = columns[x];
            // Equal neighbours have equal pixels within a row, as the face is the same, so long
            // plain stretches are copied instead of mixed.
            if (column.opacity <= 0) row[x] = beside[x];
            else if (x > 0 && column == columns[x - 1]) row[x] = row[x - 1];
            else row[x] = ToPixel(column.With(face, style.border));
        }
    };
    const auto drawRow = [&](int number) {
        uint32_t* row = picture.Row(number);
        const float y = down(number);
        if (!columns.empty() && surface.IsLevel(y)) return drawLevel(row, y);
        // With a reach of 0 or less no column passes the test below, so the face needs no value
        // then.
        const float plain = isAwning ? -1 : surface.PlainReach(y);
        const uint32_t face = plain > 0 ? ToPixel(surface.Face(y)) : 0;
        for (int x = 0; x < picture.width; ++x) {
            const Vector2 at{across(x), y};
            if (std::abs(at.x) < plain) row[x] = face;
            else row[x] = ToPixel(isAwning ? Awning(style, at.x + half.x, y + half.y, half.y * 2) : surface.At(at));
        }
    };
    constexpr int Band = 32;  // rows that are worth to be shared
    // A band writes its own rows and otherwise reads what is finished, so bands need no lock. The
    // last one may be shorter: 70 rows make 3 bands, the third with 6 rows.
    const auto drawBand = [&](size_t number) {
        const int from = static_cast<int>(number) * Band;
        for (int y = from; y < std::min(from + Band, picture.height); ++y) drawRow(y);
    };
    const auto bands = static_cast<size_t>((picture.height + Band - 1) / Band);
    // The bands refer to local variables, so all must be done before the picture is returned.
    // Small pictures are drawn right here.
    if (picture.pixels.size() > 20'000) Share(bands, drawBand);
    else
        for (size_t i = 0; i < bands; ++i) drawBand(i);
    return picture;
}

// The head takes up half the picture's width, which leaves room for its shadow: at size 40 the
// head's radius is 20, and the shadow's middle lies 10 lower and fades out 30 further down, just
// at the lower edge.
Bitmap DrawPin(int size) {
    Bitmap picture(size * 2, size * 2);
    const auto middle = static_cast<float>(size), head = middle * 0.5f;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const Vector2 p{static_cast<float>(x) + 0.5f - middle, static_cast<float>(y) + 0.5f - middle};
            const float away = (p - Vector2{head * 0.15f, head * 0.5f}).Length();
            const float near = Clamp01(1 - (away - head * 0.6f) / (head * 0.9f));
            Color seen = Over(Head(p, head, Color::Hex(0xD9402E)), Color::Black().WithAlpha(0.35f * near * near));
            const float glint = (p + Vector2{head * 0.3f, head * 0.35f}).Length() / (head * 0.32f);
            if (glint < 1) seen = Over(Color::White().WithAlpha(0.75f * (1 - glint)), seen);
            picture.Row(y)[x] = ToPixel(seen);
        }
    }
    return picture;
}

// Its light, and the bulb below its socket. Each is drawn once, and hung up as often as there are bulbs.
static Bitmap DrawBulbLight(int reach) {
    Bitmap picture(2 * reach, 2 * reach);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const Vector2 p{static_cast<float>(x - reach) + 0.5f, static_cast<float>(y - reach) + 0.5f};
            // Reaches 0 at the circle that touches the picture's sides, so the square itself can't
            // be seen.
            const float glow = Clamp01(1 - p.Length() / static_cast<float>(reach));
            picture.Row(y)[x] = ToPixel(Color::Hex(0xFFC860).WithAlpha(0.5f * glow * glow));
        }
    }
    return picture;
}

static Bitmap DrawBulb(float s) {
    const int half = CeilToInt(14 * s) + 1;
    Bitmap picture(2 * half, CeilToInt(52 * s) + 1);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // In units from the middle of the upper edge, where the wire is. The socket goes from
            // 0 to 18; the bulb, stretched by 1 / 0.84, from about 17 to 51, so it starts behind
            // the socket and fits the 52 units of the picture. Multiplying by s turns distances
            // back into pixels for the soft edges.
            const Vector2 p{(static_cast<float>(x - half) + 0.5f) / s, (static_cast<float>(y) + 0.5f) / s};
            const float socket = std::max(std::abs(p.x) - 7, std::abs(p.y - 9) - 9);
            const float bulb = (Vector2{p.x, (p.y - 34) * 0.84f}.Length() - 14);
            const Color glass = Lerp(Color::Hex(0xFFFFFF), Color::Hex(0xFFE9A8), Clamp01(bulb / 14 + 1));
            picture.Row(y)[x] = ToPixel(Over(Color::Hex(0x1E140C).WithAlpha(Clamp01(0.5f - socket * s)),
                                             glass.WithAlpha(Clamp01(0.5f - bulb * s))));
        }
    }
    return picture;
}

Bitmap DrawBulbs(int width, int height, float s) {
    constexpr float Apart = 102, Thick = 2.4f;
    const auto wide = static_cast<float>(width);
    // The wire hangs between nails beyond the edges, not quite evenly.
    const auto wireAt = [&](float x) {
        // At the left edge the wire is 32 units down, at the right one 40. The power moves the
        // lowest point to about 0.44 of the width. It needs x not below 0, which the half pixels
        // and half spaces of the callers ensure.
        const float share = x / wide;
        return (32 + 96 * std::sin(Pi * std::pow(share, 0.85f)) + 8 * share) * s;
    };
    // The space is adjusted so that whole bulbs fill the width: 1000 pixels at scale 1 give 10
    // bulbs, 100 apart. At least one, since hang divides by the count.
    const int count = std::max(1, RoundToInt(wide / s / Apart));
    Bitmap picture(width, height);
    Brush brush(picture);
    const auto hang = [&](const Bitmap& what, int down) {
        for (int i = 0; i < count; ++i) {
            const float x = (static_cast<float>(i) + 0.5f) * wide / static_cast<float>(count);
            brush.Draw(what, RoundToInt(x) - what.width / 2, RoundToInt(wireAt(x)) + down);
        }
    };
    const int reach = CeilToInt(92 * s);
    // Order is depth: light at the back, then the wire, then the bulbs. Taking away reach puts the
    // centre of the light, not its upper edge, 32 units below the wire, near the middle of the
    // glass.
    hang(DrawBulbLight(reach), RoundToInt(32 * s) - reach);
    for (int x = 0; x < width; ++x) {
        const float wire = wireAt(static_cast<float>(x) + 0.5f);
        // Only the rows the wire can touch, cut to the picture. It is full up to 1.4 units from
        // its middle and fades to nothing at 2.4.
        for (int y = std::max(0, Floor(wire - Thick * s)); y < std::min(height, CeilToInt(wire + Thick * s)); ++y) {
            const float away = std::abs(static_cast<float>(y) + 0.5f - wire) / s;
            brush.Fill({x, y, x + 1, y + 1}, Color::Hex(0x3A2614).WithAlpha(Clamp01(Thick - away)));
        }
    }
    hang(DrawBulb(s), 0);
    return picture;
}

// Blurs by losing detail on the way down; going up in two steps hides the grid. A width of 300
// goes through 100 and 150 back to 300.
Bitmap Softened(const Bitmap& sharp) {
    const int width = sharp.width, height = sharp.height;
    return sharp.Resized(width / 3, height / 3).Resized(width / 2, height / 2).Resized(width, height);
}

// Each pixel is the mean of a square of those in the fine picture, of which every other row is enough.
static Bitmap Coarsened(const Bitmap& fine, int by) {
    // Rows and columns left over by the division are dropped.
    Bitmap coarse(fine.width / by, fine.height / by);
    Share(static_cast<size_t>(coarse.height), [&](size_t number) {
        const int y = static_cast<int>(number);
        for (int x = 0; x < coarse.width; ++x) {
            // Two parts of the colour are summed at once, each with 16 bits of room. With by = 16
            // there are 16 * 8 = 128 pixels, and 128 * 255 = 32640 fits. With an odd by of 3, rows
            // 0 and 2 are read, so the count is 3 * 2 = 6.
            constexpr uint32_t Even = 0x00FF00FF;
            uint32_t even = 0, odd = 0, count = static_cast<uint32_t>(by * ((by + 1) / 2));
            for (int row = y * by; row < (y + 1) * by; row += 2) {
                for (const uint32_t* pixel = fine.Row(row) + x * by; pixel < fine.Row(row) + (x + 1) * by; ++pixel) {
                    even += *pixel & Even;
                    odd += *pixel >> 8 & Even;
                }
            }
            const auto mean = [count](uint32_t two) { return (two >> 16) / count << 16 | (two & 0xFFFF) / count; };
            coarse.Row(y)[x] = mean(even) | mean(odd) << 8;
        }
    });
    return coarse;
}

// The result is small, at most 200 pixels wide, and opaque. A picture of 1920 x 1080 is averaged
// by 9 to 213 x 120, resized to 100 x 56, darkened, and ends at 200 x 112.
Bitmap OutOfFocus(const Bitmap& sharp) {
    constexpr int Coarse = 100;  // pixels across
    constexpr float Light = 0.6f;
    const int narrow = std::min(Coarse, std::max(2, sharp.width));
    const int low = std::max(2, sharp.height * narrow / std::max(1, sharp.width));
    constexpr int Most = 16;  // then their sum still has room
    // Averaging first stops at about twice the size wanted, so that Resized has only a short way
    // left. By 1 it merely copies, for pictures that are small already.
    Bitmap small = Coarsened(sharp, std::clamp(sharp.width / (narrow * 2), 1, Most)).Resized(narrow, low);
    // Darkens red, green and blue to 0.6, so 200 becomes 120, and sets full opacity whatever it
    // was before.
    for (uint32_t& pixel : small.pixels) {
        const auto part = [&](int shift) {
            return static_cast<uint32_t>(static_cast<float>(pixel >> shift & 255) * Light) << shift;
        };
        pixel = 0xFF000000 | part(16) | part(8) | part(0);
    }
    // In soft steps, so that no grid can be seen.
    return small.Resized(narrow * 2 / 3, low * 2 / 3).Resized(narrow, low).Resized(narrow * 2, low * 2);
}

}  // namespace dawn
