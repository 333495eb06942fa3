/*
 * Works out the colour of one place on a planned ground, as seen along `sight.ahead`. The
 * constructor sorts the patches into those below, the raised ones and those above. At folds a
 * repeating plan back and calls Once, which takes the top of raised ground or else BelowEdge,
 * where a place shows a wall or the low ground farther on; roads are painted last over either.
 * Shapes answer with metres inside their edge, negative outside, and the searches for walls and
 * shadows stride along by that number.
 */
#include "engine/models/ground/PaintedGround.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/models/Mesh.h"

namespace dawn {

using ground::Mix;
using ground::Within;

namespace {

// Towards the sun the ground place moves by this much for each metre of height; BelowEdge follows
// it to find shadows.
constexpr Vector2 ToSun{-0.64f, 0.28f};  // for each metre up

// `turn` holds the cosine and sine of the angle; with the sign of its y changed it turns back.
Vector2 Turned(Vector2 p, Vector2 turn) { return {p.x * turn.x - p.y * turn.y, p.x * turn.y + p.y * turn.x}; }
Vector2 Aside(Vector2 ahead) { return {ahead.y, -ahead.x}; }

// WithBand asks this for paths. Covered has a shorter list of its own for patches.
bool IsBuilt(GroundKind kind) {
    return kind == GroundKind::Paving || kind == GroundKind::Asphalt || kind == GroundKind::Concrete ||
           kind == GroundKind::Planks || kind == GroundKind::Bricks;
}

// The first place that way, so many metres off, from which on `inside` is above 0. Each step leads as far as it surely
// isn't yet.
template <class Inside>
std::optional<float> FirstInside(float now, float far, Inside inside) {
    // `now` is the value at the start, 0 or less. A stride takes 0.8 of the distance it tells,
    // since noise makes that inexact, and at least 0.3 so that it gets on near an edge: -5 leads 4
    // metres ahead.
    float before = 0;
    while (before < far) {
        const float next = std::min(before + std::max(0.3f, -now * 0.8f), far);
        now = inside(next);
        if (now > 0) {
            float after = next;
            // Five halvings narrow a stride of 4 metres to 0.125.
            for (int i = 0; i < 5; ++i) {
                const float middle = (before + after) / 2;
                (inside(middle) > 0 ? after : before) = middle;
            }
            // `after` is a place that was tested and found inside, so callers can count on a shape
            // being there.
            return after;
        }
        before = next;
    }
    // Also the answer when `far` is 0, as then no stride is made.
    return std::nullopt;
}

// The water went away in steps, and left a line of salt at each.
Color WithTides(Color color, float away, Vector2 place) {
    // The root makes the steps wider with the distance: without the noise they begin at about
    // 0.55, 2.2 and 4.9 metres.
    const float step = std::sqrt(std::max(away, 0.0f)) * 1.35f + (Noise(place * 0.07f + Vector2{70, 3}) - 0.5f) * 1.5f +
                       (Noise(place * 0.6f) - 0.5f) * 0.12f;
    const float within = Within(step);
    color = Shade(color, 1.05f - 0.13f * within);
    // The line is brightest at 0.05 and gone at 0 and 0.1, so it isn't cut off where one step
    // meets the next.
    const float line = Clamp01(1 - std::abs(within - 0.05f) / 0.05f);
    return Lerp(color, Color::Hex(0xFBF4E6), line * (0.35f + 0.6f * Noise(place * 0.3f)));
}

}  // namespace

// ---- lines and shapes ----

PaintedGround::Line::Line(const std::vector<Vector2>& points, const Rect* area, float reach) {
    float before = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        const Vector2 from = points[i - 1], way = points[i] - from;
        const float length = way.Length();
        // Two equal points have no direction, and dividing by their length would spoil the part.
        if (length <= 0) continue;
        const Vector2 low{std::min(from.x, points[i].x), std::min(from.y, points[i].y)};
        const Rect frame{low.x - reach, low.y - reach, std::abs(way.x) + 2 * reach, std::abs(way.y) + 2 * reach};
        if (!area || frame.Overlaps(*area)) parts.push_back({from, way / length, length, before});
        // Parts outside the area count too. Otherwise dashes, sleepers and stones would move along
        // the line with the area that is painted.
        before += length;
    }
}

PaintedGround::OnLine PaintedGround::Line::Nearest(Vector2 place) const {
    // A line without parts is thus about 1e9 metres away from everything, and no caller needs a
    // special case for it.
    float nearest = 1e18f, along = 0;
    Vector2 at, way;
    for (const Part& part : parts) {
        // `way` has length 1, so the product is in metres. Keeping it within the part is what
        // makes the ends of bands round.
        const float t = Clamp(Dot(place - part.from, part.way), 0, part.length);
        const Vector2 there = part.from + part.way * t;
        const float away = (place - there).SquaredLength();
        if (away >= nearest) continue;
        nearest = away;
        along = part.before + t;
        at = there;
        way = part.way;
    }
    return {std::sqrt(nearest), along, at, way};
}

float PaintedGround::Line::Aside(Vector2 place) const {
    float nearest = 1e18f;
    for (const Part& part : parts) {
        const float t = Clamp(Dot(place - part.from, part.way), 0, part.length);
        nearest = std::min(nearest, (place - part.from - part.way * t).SquaredLength());
    }
    return std::sqrt(nearest);
}

// Metres from its edge. Only what was built has a straight one.
float PaintedGround::Shape::Inside(Vector2 place, const GroundSight& sight) const {
    // A pit or a raised patch is natural unless its cliff is masonry; flat patches get their
    // ragged edge in Covered.
    const bool isNatural = patch->height != 0 && patch->cliff != Cliff::Masonry;
    if (patch->IsBand()) {
        const float inside = patch->width / 2 - line.Aside(place);
        // The noise only takes away: a band 27 metres wide loses at most 2.43 + 0.9 metres on a
        // side.
        return isNatural ? inside - Noise(place * 0.17f) * patch->width * 0.09f - Noise(place * 0.8f) * 0.9f : inside;
    }
    Vector2 from = place - patch->at;
    if (isNatural) {  // as if it were further back or to the front
        // The two halves read different rows of the noise, so the front edge doesn't repeat the
        // outline of the back one.
        const float along = Dot(from, dawn::Aside(sight.ahead)), row = Dot(from, sight.ahead) > 0 ? 3.0f : 9.0f;
        float shift = (Noise({along * 0.07f + patch->at.x * 0.13f, row}) - 0.5f) * 13;
        if (patch->height > 0)
            shift += (Noise({along * 0.24f, row}) - 0.5f) * 7 + (Noise({along * 0.9f, row}) - 0.5f) * 1.6f;
        from = from - sight.ahead * shift;
    }
    // Into the patch's own axes, where its sides are straight; EdgeAt turns its result back.
    if (patch->turn != 0) from = Turned(from, turn);
    // With halves of 5 and 5, a place 4 metres from the middle along x is min(1, 5) = 1 metre
    // inside. This and the ellipse below change by at most a metre for each metre walked, as the
    // strides of FirstInside need.
    if (!patch->isRound) return std::min(half.x - std::abs(from.x), half.y - std::abs(from.y));
    return (1 - Vector2{from.x / half.x, from.y / half.y}.Length()) * std::min(half.x, half.y);
}

// Bands and shapes keep pointers into the plan that is passed in, so it must outlive this object
// and its lists must not change meanwhile.
PaintedGround::PaintedGround(const GroundPlan& plan, GroundSight sight, const Rect* area) : plan(plan), sight(sight) {
    constexpr float Crossing = 5;          // as far as a road shows beside another
    if (plan.repeats > 0) area = nullptr;  // it shows far from where its lines are
    for (const GroundPlan::Road& road : plan.roads)
        roads.push_back({&road, Line(road.points, area, road.width / 2 + Crossing)});
    // A pass of its own, because the reach of every line below needs the final height. All raised
    // ground is then treated as being this high.
    for (const GroundPlan::Patch& patch : plan.patches) height = std::max(height, patch.height);
    for (const GroundPlan::Patch& patch : plan.patches) {
        const float turn = patch.turn * DegreesToRadians;
        const bool isRaised = patch.height > 0;
        // Raised lines are kept whole, as their distance matters far beyond the edge. Others may
        // drop what lies outside the area, with a margin for the ground that a wall hides.
        Shape shape{&patch,
                    Line(patch.points, isRaised ? nullptr : area, patch.width / 2 + 1 + height * sight.perMetre),
                    patch.size * 0.5f,
                    {Cos(turn), Sin(turn)}};
        (isRaised ? raised : raised.empty() ? below : above).push_back(std::move(shape));
    }
}

// Metres into whatever reaches farthest around the place, or below 0 the distance to the nearest
// thing, roads included.
float PaintedGround::Inside(Vector2 place) const {
    float most = InsideRaised(place);
    for (const auto* shapes : {&below, &above}) {
        for (const Shape& shape : *shapes) most = std::max(most, shape.Inside(place, sight));
    }
    for (const Band& band : roads) most = std::max(most, band.road->width / 2 - band.line.Aside(place));
    return most;
}

PaintedGround::Top PaintedGround::Highest(Vector2 place) const {
    Top highest;
    for (const Shape& shape : raised) {
        // Where raised shapes overlap, the one with its edge farthest away wins, so no rim is
        // drawn across their common ground.
        if (const float inside = shape.Inside(place, sight); inside > highest.inside) highest = {inside, &shape};
    }
    return highest;
}

PaintedGround::Edge PaintedGround::EdgeAt(const Shape& shape, Vector2 place) const {
    const GroundPlan::Patch& patch = *shape.patch;
    if (patch.IsBand()) {
        const OnLine on = shape.line.Nearest(place);
        // On the line itself the distance is 0, and the 0.01 keeps the division valid.
        const Vector2 out = (place - on.at) / std::max(on.aside, 0.01f);
        // The angle times the radius is the length of the arc, so courses of stone go on around
        // the ends: a quarter turn at a width of 27 is about 21 metres.
        return {on.along + std::atan2(out.y, out.x) * patch.width / 2, out};  // around its ends, too
    }
    const Vector2 from = Turned(place - patch.at, shape.turn);
    // This is the slope of an ellipse and is used for rectangles too, so the light changes
    // gradually around their corners.
    const Vector2 out{from.x / (shape.half.x * shape.half.x), from.y / (shape.half.y * shape.half.y)};
    return {Dot(place, Aside(sight.ahead)), Turned(out, {shape.turn.x, -shape.turn.y}).Normalized()};
}

// ---- the colour of a place ----

Color PaintedGround::At(Vector2 place) const {
    if (plan.repeats <= 0) return Once(place);
    // The beginning grows out of what lies behind the end.
    const float along = place.y - std::floor(place.y / plan.repeats) * plan.repeats, seam = plan.repeats * 0.15f;
    // With repeats of 100 the seam is 15 metres: a place at 103 is folded to 3 and gets 0.2 of the
    // colour there and 0.8 of the colour at 103. At the very start it is all the latter, which
    // joins what lies just before 100.
    const Color color = Once({place.x, along});
    return along < seam ? Lerp(Once({place.x, along + plan.repeats}), color, along / seam) : color;
}

Color PaintedGround::Once(Vector2 place) const {
    if (raised.empty()) {
        const GroundSpot spot = GroundSpot::At(place);
        return WithRoads(Covered(ColorOf(plan.kind, spot), below, spot), spot);
    }
    // Needs a raised shape, which the return above makes certain.
    const Top top = Highest(place);
    const GroundSpot spot = GroundSpot::At(place);
    // A road leads up to it.
    if (top.inside <= 0) return WithRoads(BelowEdge(place, top.inside), spot);
    return WithRoads(Covered(OnTop(top, spot), above, spot), spot);
}

Color PaintedGround::Covered(Color color, const std::vector<Shape>& by, const GroundSpot& spot) const {
    const float ragged = (Noise(spot.at * 0.9f) - 0.5f) * 1.4f;
    for (const Shape& shape : by) {
        const GroundPlan::Patch& patch = *shape.patch;
        if (patch.IsBand() && patch.height == 0) {
            color = WithBand(color, shape, spot);
            continue;
        }
        float inside = shape.Inside(spot.at, sight);
        // Outside a pit, the place may still show the wall that rises behind it. The search goes
        // back towards the viewer, at most as far as the wall hides ground, and is skipped when
        // the pit is more than twice that away.
        if (patch.height < 0 && inside <= 0) {
            const float hidden = -patch.height * sight.perMetre;
            const auto wall = FirstInside(inside, inside > -hidden * 2 ? hidden : 0, [&](float back) {
                return shape.Inside(spot.at - sight.ahead * back, sight);
            });
            // The wall is painted for its foot, where the search met the pit; the rest of the way
            // says how high up this is, from 0 to 1. It hides the ground completely, so nothing of
            // this patch is added after it.
            if (wall) color = WallBehind(shape, spot.at - sight.ahead * *wall, *wall / hidden);
            if (wall) continue;
        }
        const bool isBuilt = patch.kind == GroundKind::Concrete || patch.kind == GroundKind::Asphalt;
        const bool isBank = patch.height < 0 && Dot(spot.at - patch.at, sight.ahead) < 0;  // one can walk down there
        // Raggedness moves the edge by up to 0.7 metres, and twice that on a bank. Built patches
        // and the other edges of pits stay as Inside gives them.
        if (!isBuilt && (patch.height == 0 || isBank)) inside += isBank ? 2 * ragged : ragged;
        if (inside <= 0) continue;
        Color own = ColorOf(patch.kind, spot);
        if (isBuilt && inside < 0.3f) own = Shade(own, 1.18f);
        if (isBank)
            own = Shade(own, 1 - 0.3f * Clamp01(1 - inside / 5) * Clamp01(Dot(spot.at - patch.at, sight.ahead) / -14));
        // Hard edges reach full strength an eighth of a metre inside, soft ones at 0.625 metres.
        color = Lerp(color, own, inside * (isBuilt || (patch.height != 0 && !isBank) ? 8.0f : 1.6f));
    }
    return color;
}

// Paths and rails.
Color PaintedGround::WithBand(Color below, const Shape& band, const GroundSpot& spot) const {
    const GroundPlan::Patch& path = *band.patch;
    const OnLine on = band.line.Nearest(spot.at);
    const float inside = path.width / 2 - on.aside;
    // Farther out than the noise below can push an edge, which is 0.45 metres for rails and 0.35
    // for paths.
    if (inside < -0.6f) return below;
    if (path.kind == GroundKind::Rails) {
        // `aside` has no sign, so one distance serves both rails: at a width of 3.6 they lie 1.08
        // metres from the middle.
        const float gauge = path.width * 0.3f, rail = std::abs(on.aside - gauge);
        const bool isSleeper = Within(on.along / 0.85f) < 0.34f && inside > path.width * 0.06f;
        Color color = Lerp(below, ColorOf(GroundKind::Rails, spot),
                           Clamp01((inside + (Noise(spot.at * 1.3f) - 0.5f) * 0.9f) * 2) * 0.7f);
        if (isSleeper) color = Shade(Color::Hex(0x5E4836), 0.85f + 0.3f * spot.fine);
        // After the sleepers, so the rail lies on them. The dark strip that follows is only on its
        // outer side.
        if (rail < 0.11f) return Color::Hex(0xC3BDB4);
        return on.aside > gauge && rail < 0.24f ? Shade(color, 0.6f) : color;
    }
    const bool isBuilt = IsBuilt(path.kind);
    const float edge = isBuilt ? inside * 8 : (inside - 0.3f + (Noise(spot.at * 0.8f) - 0.5f) * 1.3f) * 1.3f;
    if (edge <= 0) return below;
    // Boards and slabs lie across it, also beyond its end.
    const Vector2 from = spot.at - on.at, across{on.way.y, -on.way.x};
    // The first part adds something only beyond the ends, where `along` stands still; without it
    // the boards would smear out there.
    const Vector2 laid{on.along + Dot(from, on.way), Dot(from, across)};
    // Only the pattern follows the path. The broad and fine values stay those of the real place,
    // so a bend doesn't disturb them.
    const GroundSpot within{isBuilt ? laid : spot.at, spot.broad, spot.fine};
    const bool isRut = !isBuilt && std::abs(on.aside - 0.8f) < 0.26f && Noise(spot.at * 0.5f + Vector2{4, 4}) > 0.32f;
    const float shade = isRut ? 0.87f : isBuilt && inside < 0.2f ? 0.8f : 1;
    return Lerp(below, Shade(ColorOf(path.kind, within), shade), Clamp01(edge));
}

// ---- raised ground ----

Color PaintedGround::OnTop(const Top& top, const GroundSpot& spot) const {
    const GroundPlan::Patch& patch = *top.shape->patch;
    const Color own = ColorOf(patch.kind, spot);
    if (patch.cliff == Cliff::Slag) return Shade(own, top.inside < 0.5f ? 1.18f : 1);
    // The masonry rim is 1.2 metres wide, and its innermost tenth of a metre becomes a dark joint.
    if (patch.cliff != Cliff::Masonry || top.inside > 1.2f) return own;
    // Larger stones lie along the edge.
    if (top.inside > 1.1f) return Shade(own, 0.72f);
    // Measured along the edge and not along x or y, so the stones follow a curved quay.
    const bool isJoint = Within(EdgeAt(*top.shape, spot.at).along / 1.7f) < 0.05f;
    return Shade(Mix(0xC9BEA8, 0xE2D8C2, spot.broad), isJoint ? 0.74f : top.inside < 0.16f ? 1.12f : 1);
}

// Its wall, or the low ground before it and behind it.
Color PaintedGround::BelowEdge(Vector2 place, float inside) const {
    const float hidden = height * sight.perMetre;
    // Low ground appears shifted in this view, so what shows at `place` is the ground this much
    // farther ahead.
    const Vector2 foot = place + sight.ahead * hidden;  // there it lies, as deep as it is
    // Worked out only where it is needed, as a wall of masonry or slag doesn't show it.
    const auto low = [&] {
        const GroundSpot spot = GroundSpot::At(foot);
        const Color own = ColorOf(plan.kind, spot);
        return Covered(plan.kind == GroundKind::Seabed ? WithTides(own, -InsideRaised(foot), foot) : own, below, spot);
    };
    // Too far for the wall and also for a shadow, since the way to the sun covers only about 0.7
    // metres for each metre of height.
    if (inside < -hidden - height) return low();
    const auto wall =
        FirstInside(inside, hidden, [&](float ahead) { return InsideRaised(place + sight.ahead * ahead); });
    if (wall) {
        const Vector2 edge = place + sight.ahead * *wall;
        // FirstInside returns a place inside, so there is a shape for CliffOf.
        const Top top = Highest(edge);
        // Just outside the edge this is near 0, the top of the wall; `hidden` metres away it is 1,
        // the foot.
        const float deep = *wall / hidden;
        return CliffOf(*top.shape, edge, deep, top.shape->patch->cliff == Cliff::Rock ? low() : Color());
    }
    // The first raised patch decides this for all of them.
    const bool isInHaze = raised.front().patch->cliff == Cliff::Rock;  // too far down for a shadow
    for (float up = 0.1f; up <= height && !isInHaze;) {
        // Follows the way to the sun from the foot; meeting the outline below the full height
        // means shadow. Climbing by the distance to the outline can't pass an edge that is that
        // far away, as a metre up is less than a metre sideways.
        const float shadow = InsideRaised(foot + ToSun * up);
        if (shadow > 0) return Shade(low(), 0.62f);
        up += std::max(0.3f, -shadow);
    }
    return low();
}

// `deep` is 0 at the top and 1 at the foot.
Color PaintedGround::CliffOf(const Shape& shape, Vector2 place, float deep, Color haze) const {
    const Edge edge = EdgeAt(shape, place);
    const float along = edge.along, metres = deep * height;
    // Brightest where the wall faces the same way as the vector, with a little more for walls that
    // face smaller y.
    const float light = 0.66f + 0.42f * Clamp01(Dot(edge.out, Vector2{-0.9f, 0.4f})) + 0.1f * Clamp01(-edge.out.y);
    switch (shape.patch->cliff) {
        case Cliff::Masonry: {
            const float row = metres / 0.62f, stone = along / 1.5f + 0.5f * static_cast<float>(CellOf(row) & 1);
            const bool isJoint = Within(row) < 0.1f || Within(stone) < 0.05f;
            Color color = Shade(Mix(0x9C8F7C, 0xB9AC95, Grain(CellOf(stone), CellOf(row))), isJoint ? 0.7f : 1);
            // The sea has left its lines.
            const float tide = deep + (Noise({along * 0.5f, 3}) - 0.5f) * 0.16f;
            // Green begins at 0.42 and grows down to 0.62. The pale line comes afterwards and
            // covers its upper border.
            if (tide > 0.42f) color = Lerp(color, Color::Hex(0x55695C), Clamp01((tide - 0.42f) * 5) * 0.75f);
            if (tide > 0.36f && tide < 0.43f) color = Color::Hex(0xE4DDCE);
            return Shade(color, light * (metres < 0.3f ? 1.2f : 1));
        }
        case Cliff::Slag: {
            // It was poured down here, layer on layer, and some of it is still on its way.
            const float lump =
                Noise({along * 0.55f, metres * 0.35f}) * 0.6f + Noise({along * 1.7f, metres * 1.3f}) * 0.4f;
            const Color color = Shade(Mix(0x3E312D, 0x86685A, lump), light * (1.1f - 0.35f * deep));
            // The course wanders as it goes down, and each has its own length.
            const float course = along + (Noise({along * 0.2f, metres * 0.5f}) - 0.5f) * 1.6f,
                        length = 0.35f + 0.9f * Noise({course * 0.23f, 5}),
                        end = std::max(deep + 0.3f - length, 0.0f);  // it gets narrow before it
            // The limit rises with the depth. For a length of 0.8 the narrowing starts at 0.5, and
            // at 0.8 the limit is 0.7 + 0.08 + 0.3 = 1.08, more than the noise reaches, so the
            // stream has ended.
            const float stream = Noise({course * 0.75f, 77}) - 0.7f - 0.1f * deep - end;
            if (stream <= 0) return color;
            return Lerp(Color::Hex(0xC23A1A), Color::Hex(0xFFB850), Clamp01(stream * 9 - deep * 0.5f + 0.25f));
        }
        case Cliff::Rock: break;
    }
    // In layers, which get lost in the haze.
    const float rib = Noise(Vector2{along * 0.42f, metres * 0.05f}), fine = Noise(Vector2{along * 1.6f, metres * 0.5f});
    // A layer is 3.4 metres thick, and the ribs bend it by up to 1.4 metres.
    const float layer = Within((metres + 1.4f * rib) / 3.4f);
    Color color = Mix(0x7D6556, 0xC09A78, Clamp01(rib * 1.3f - 0.15f + (fine - 0.5f) * 0.5f));
    color = Shade(color, layer < 0.14f ? 0.76f : 0.95f + 0.12f * layer);
    // Growth hangs over the top edge, between 0.5 and 2.1 metres down.
    if (metres < 0.5f + 1.6f * fine) color = Lerp(Color::Hex(0x7F8F58), Color::Hex(0x9FAE6A), fine);
    return Lerp(Shade(color, 0.95f - 0.22f * Dot(edge.out, Aside(sight.ahead))), haze,
                Clamp01((deep - 0.35f) * 1.6f + (rib - 0.5f) * 0.5f));
}

// Concrete that has stood in the wet for long, with moss that hangs over its edge. `up` is 1 at its top.
Color PaintedGround::WallBehind(const Shape& hollow, Vector2 place, float up) const {
    const Vector2 aside = Aside(sight.ahead);
    // Taken across the view, so all places above the same foot share it and the joints stand
    // upright.
    const float along = Dot(place, aside), metres = -hollow.patch->height * up;
    const float panel = Within(along / 3.2f), row = Within(metres / 2.1f);
    Color color = Mix(0x74776C, 0x989A8C, Noise(Vector2{along * 0.5f, up * 3}));
    color = Shade(color, panel < 0.025f || row < 0.05f ? 0.72f : 1);
    // This noise doesn't depend on the height, so the streaks run straight down, and they fade
    // towards the foot.
    const float wet = Clamp01((Noise(Vector2{along * 1.9f, 4}) - 0.5f) * 4) * Clamp01(up + 0.2f);
    color = Lerp(color, Color::Hex(0x4A5240), wet * 0.55f);
    // The moss hangs over between 0.1 and 0.6 of the height.
    const float hangs = 0.1f + 0.5f * Noise(Vector2{along * 0.8f, 9}) * Noise(Vector2{along * 2.7f, 2});
    if (up > 1 - hangs) color = Lerp(Color::Hex(0x4F6A30), Color::Hex(0x7F9A46), Noise(Vector2{along * 5, up * 16}));
    // Brighter from one side of the pit to the other, about 0.73 to 1.23 over its width. The limit
    // of 1 metre keeps a tiny size from blowing this up.
    const float lit = 0.98f + 0.5f * Dot(place - hollow.patch->at, aside) / std::max(hollow.patch->size.x, 1.0f);
    return Shade(color, (0.62f + 0.38f * Clamp01(up * 4)) * lit);
}

// ---- roads ----

Color PaintedGround::WithRoads(Color below, const GroundSpot& spot) const {
    const Vector2 place = spot.at;
    constexpr float Kerb = 0.16f, Pavement = 1.15f;
    // Without roads `first` stays far below 0 and the ground comes back unchanged; with a single
    // road `second` does, which allows the middle line everywhere.
    float first = -1e9f, second = -1e9f;  // metres into the two nearest roads
    OnLine on;
    bool isMarked = false;
    for (const Band& band : roads) {
        const OnLine nearest = band.line.Nearest(place);
        const float inside = band.road->width / 2 - nearest.aside;
        if (inside > first) {
            // `on` and `isMarked` must change together with `first`, as the paint below belongs to
            // the nearest road.
            second = std::exchange(first, inside);
            on = nearest;
            isMarked = band.road->isMarked;
        } else {
            second = std::max(second, inside);
        }
    }
    if (plan.road != GroundKind::Asphalt) return WithTrack(below, spot, first, on.aside);
    // A dark seam of 0.12 metres runs around the pavement.
    if (first < -Pavement) return first < -Pavement - 0.12f ? below : Shade(below, 0.8f);
    // Nobody sweeps: sand lies on the pavement and along the kerbs.
    const float sand = Noise(place * 0.33f) * 0.6f + Noise(place * 1.4f) * 0.4f;
    // `first` is below 0 only outside all roads, so pavements and kerbs stop where another road
    // comes in.
    if (first < 0) {
        const bool isJoint = Within(place.x / 1.2f) < 0.06f || Within(place.y / 1.2f) < 0.06f;
        const Color slab =
            Shade(Mix(0xB3A48C, 0xC9BA9F, spot.broad), (isJoint ? 0.87f : 1) + (spot.fine - 0.5f) * 0.08f);
        // The kerb is bright, with a dark gutter in the 0.05 metres next to the road.
        if (first > -Kerb) return Shade(slab, first > -0.05f ? 0.62f : 1.12f);
        return Lerp(slab, below, (sand - 0.52f) * 5);
    }
    Color color = ColorOf(GroundKind::Asphalt, spot);
    const Color paint = Color::Hex(0xEBD9AE);
    const float worn = 0.85f - 0.5f * Clamp01((sand - 0.45f) * 4);
    // From 0 upwards the place is inside both roads, and the common ground of a crossing stays
    // unpainted.
    if (isMarked && second < 0) {
        const bool isCrossing = second > -2.1f && second < -0.6f;  // where people cross, beside another road
        // Stripes are 0.48 metres wide and as far apart; the 0.24 puts one exactly on the middle.
        // The broken line ends 2.8 metres before the other road, clear of the stripes.
        const bool isLine = isCrossing ? Within((on.aside + 0.24f) / 0.96f) < 0.5f && first > 0.3f
                                       : second < -2.8f && on.aside < 0.1f && std::fmod(on.along, 3.2f) < 1.7f;
        // Most crossings have long been worn away.
        const float left = isCrossing ? Clamp01((Noise(place * 0.06f + Vector2{5, 5}) - 0.5f) * 6) * 0.8f : 1;
        if (isLine) color = Lerp(color, paint, worn * left);
    }
    // Less sand lies farther from the kerb: with sand at 0.7, the drift is 0.7 at the edge and
    // about 0.37 half a metre in. Inside two roads there is none.
    const float drift = Clamp01((sand - 0.3f - first * 0.45f) * 3) * (second > 0 ? 0 : 0.7f);
    return Lerp(color, Shade(below, 0.94f), drift);
}

Color PaintedGround::WithTrack(Color below, const GroundSpot& spot, float inside, float aside) const {
    // Noise moves the edge by up to 0.75 metres either way, so the track can end between 1.25
    // metres inside its width and 0.25 beyond it.
    const float edge = inside - 0.5f + (Noise(spot.at * 0.8f) - 0.5f) * 1.5f;
    if (edge <= 0) return below;
    // Two ruts, deep in some places and blown full in others.
    const float rut =
        Clamp01(1.6f - std::abs(aside - 0.95f) * 5) * Clamp01(Noise(spot.at * 0.5f + Vector2{4, 4}) * 3 - 1);
    return Lerp(below, Shade(ColorOf(plan.road, spot), 1 - 0.14f * rut), edge * 1.3f);
}

}  // namespace dawn
