/*
 * Lays lines of corners through space and finds places on them by the distance travelled. Through
 * and ToPath break cubic pieces into corners with AddPiece, and the constructor sums the distance
 * up to each corner. Find searches these sums for PointAt and DirectionAt, so equal distances give
 * equal steps however the curve bends.
 */
#include "engine/motion/Path.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"

namespace dawn {

namespace {

// Corners along a curve of cubic pieces: close enough to look smooth, and to measure it.
constexpr int CornersPerPiece = 24;

void AddPiece(std::vector<Vector3>& corners, Vector3 from, Vector3 control, Vector3 otherControl, Vector3 to) {
    // Begins at 1 because the caller or the piece before has already added the first corner. The
    // last one is added as given, free of rounding.
    for (int i = 1; i < CornersPerPiece; ++i) {
        const float t = static_cast<float>(i) / CornersPerPiece, left = 1 - t;
        corners.push_back(from * (left * left * left) + control * (3 * left * left * t) +
                          otherControl * (3 * left * t * t) + to * (t * t * t));
    }
    corners.push_back(to);
}

}  // namespace

Path::Path(std::vector<Vector3> line) : corners(std::move(line)) {
    float length = 0;
    for (size_t i = 0; i < corners.size(); ++i) {
        // Keeps one sum for each corner, from 0 and never falling, as the binary search in Find
        // needs.
        if (i > 0) length += Distance(corners[i - 1], corners[i]);
        distances.push_back(length);
    }
}

Path Path::Through(const std::vector<Vector3>& points) {
    // Two points make a straight line. This also keeps an empty list away from points[0] below.
    if (points.size() < 3) return Path(points);
    std::vector<Vector3> corners{points[0]};
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        // Each piece leaves and arrives in the direction of its neighbours.
        const Vector3 before = i > 0 ? points[i - 1] : points[i] * 2 - points[i + 1];
        // A missing neighbour at either end is mirrored: points at x = 0 and 3 give one at -3. The
        // first control then lies at (3 + 3) / 6 = 1, a third of the way.
        const Vector3 after = i + 2 < points.size() ? points[i + 2] : points[i + 1] * 2 - points[i];
        AddPiece(corners, points[i], points[i] + (points[i + 1] - before) / 6, points[i + 1] - (after - points[i]) / 6,
                 points[i + 1]);
    }
    return Path(std::move(corners));
}

// Needs at least two corners, which the callers check first.
Path::Place Path::Find(float distance, PathEnd end) const {
    const float length = Length();
    if (end != PathEnd::Stop && length > 0) {
        const float period = end == PathEnd::Loop ? length : 2 * length;
        distance = std::fmod(distance, period);
        if (distance < 0) distance += period;
        // Only Reverse gets here with more than the length: on a path of 10, a distance of 13
        // becomes 20 - 13 = 7.
        if (distance > length) distance = period - distance;
    }
    // Leaving out the first and last sums keeps next between 1 and the last corner, even for
    // distances beyond the ends. Clamp01 then holds the place at the end.
    const auto ahead = std::upper_bound(distances.begin() + 1, distances.end() - 1, distance);
    const size_t next = static_cast<size_t>(ahead - distances.begin());
    const float piece = distances[next] - distances[next - 1];
    return {next, piece > 0 ? Clamp01((distance - distances[next - 1]) / piece) : 1};
}

Vector3 Path::PointAt(float distance, PathEnd end) const {
    if (corners.size() < 2) return corners.empty() ? Vector3{} : corners[0];
    const Place place = Find(distance, end);
    return place.share == 1 ? corners[place.next] : Lerp(corners[place.next - 1], corners[place.next], place.share);
}

Vector3 Path::DirectionAt(float distance, PathEnd end) const {
    if (corners.size() < 2) return {0, 0, 1};
    const Place place = Find(distance, end);
    return (corners[place.next] - corners[place.next - 1]).Normalized();
}

Quaternion Path::RotationAt(float distance, PathEnd end) const {
    return Quaternion::LookRotation(DirectionAt(distance, end));
}

Path BezierPath::ToPath() const {
    // Allows 1, 4, 7 and so on, and refuses an empty list, so points[0] exists below.
    if (points.size() % 3 != 1)
        throw ArgumentError("points", "a path needs two controls between each two of its points");
    std::vector<Vector3> corners{points[0]};
    for (size_t i = 0; i + 3 < points.size(); i += 3)
        AddPiece(corners, points[i], points[i + 1], points[i + 2], points[i + 3]);
    return Path(std::move(corners));
}

void BezierPath::Describe(Fields& fields) { FIELDS(points); }

}  // namespace dawn
