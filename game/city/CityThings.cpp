/*
 * Sets copies of templates into a city, at single spots or along lines. With a spacing, Place
 * rounds a line off with SmoothLine and walks the curve with Spaced; without one it uses the
 * points as they are. All copies go through one lambda, whose counter runs on over spots, lines
 * and the pieces between, so colours take turns over the whole call.
 */
#include "game/city/CityThings.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

void CityThings::Spot::Describe(Fields& fields) { FIELDS(x, z, turn); }
void CityThings::Describe(Fields& fields) {
    FIELDS(thing, between, at, lines, every, turn, sizes, variants, colors, height);
}

std::vector<Vector2> SmoothLine(const std::vector<Vector2>& points, float every) {
    if (points.size() < 3) return points;
    const int last = static_cast<int>(points.size()) - 1;
    const bool isRing = Distance(points.front(), points.back()) < 0.1f;
    // On a ring the last point repeats the first, so indices wrap: -1 gives last - 1, and last + 1
    // gives 1. Otherwise the end points stand in for their missing neighbours.
    const auto at = [&](int i) {
        return points[static_cast<size_t>(isRing ? (i + last) % last : std::clamp(i, 0, last))];
    };
    std::vector<Vector2> curve;
    for (int i = 0; i < last; ++i) {
        const Vector2 a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        const int steps = std::max(1, RoundToInt(Distance(b, c) / every));
        // Stops short of c, which begins the next stretch; the very last point is added after the
        // loop.
        for (int step = 0; step < steps; ++step) {
            const float t = static_cast<float>(step) / static_cast<float>(steps);
            curve.push_back(
                (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
                0.5f);
        }
    }
    curve.push_back(points.back());
    return curve;
}

namespace {

// Places on a line that are so far from each other.
std::vector<Vector2> Spaced(const std::vector<Vector2>& line, float every) {
    std::vector<Vector2> spots{line.front()};
    // What is left to the next spot is carried round corners: with every = 10 and stretches of 14
    // and 8, spots lie at 0, at 10 and 6 into the second stretch. Needs a line that isn't empty
    // and a spacing above 0, or the inner loop would not end.
    float left = every;
    for (size_t i = 1; i < line.size(); ++i) {
        Vector2 from = line[i - 1];
        for (float length = Distance(from, line[i]); length >= left; length = Distance(from, line[i])) {
            from = from + (line[i] - from) * (left / length);
            spots.push_back(from);
            left = every;
        }
        left -= Distance(from, line[i]);
    }
    return spots;
}

// 0 looks along z and 90 along x, hence x comes first.
float DegreesOf(Vector2 way) { return std::atan2(way.x, way.y) * RadiansToDegrees; }

}  // namespace

void CityThings::Place(SceneObject& city, int seed) const {
    Random random(static_cast<uint64_t>(seed));
    size_t count = 0;
    const auto put = [&](Template& what, Vector2 place, float degrees, float length) {
        what.Instantiate(&city, [&](SceneObject& object) {
            object.SetLocalPosition({place.x, height, place.y});
            object.SetLocalRotation(Quaternion::Euler({0, degrees, 0}) * object.LocalRotation());
            const float size = std::round(random.Float(sizes.x, sizes.y) * 10) / 10;
            if (length <= 0) object.SetLocalScale(object.LocalScale() * size);
            auto* model = object.GetHereOrBelow<PropModel>(true);
            if (!model) return;
            // A length above 0 marks a piece between two things: it is stretched, and neither
            // scaled nor given another variant.
            if (length > 0) model->size.x = length;
            else model->variant += static_cast<int>(count) % std::max(variants, 1);
            if (!colors.empty()) model->color = colors[count % colors.size()];
        });
        ++count;
    };
    for (const Spot& spot : at) {
        if (thing) put(*thing, {spot.x, spot.z}, turn + spot.turn, 0);
    }
    for (const std::vector<Vector2>& line : lines) {
        if (line.size() < 2) continue;
        const std::vector<Vector2> spots = every > 0 ? Spaced(SmoothLine(line, 1), every) : line;
        for (size_t i = 0; i < spots.size(); ++i) {
            // From the spot before to the one after, so a thing at a right-angled corner looks
            // along the 45 degrees between. The ends have only one neighbour.
            const Vector2 way = spots[std::min(i + 1, spots.size() - 1)] - spots[i > 0 ? i - 1 : 0];
            if (thing) put(*thing, spots[i], DegreesOf(way) + turn, 0);
            if (!between || i + 1 == spots.size()) continue;
            const Vector2 next = spots[i + 1] - spots[i];
            // The piece lies along its own x, while DegreesOf measures from z; hence the 90
            // degrees less.
            put(*between, spots[i] + next / 2, DegreesOf(next) - 90, next.Length());
        }
    }
}

}  // namespace dawn
