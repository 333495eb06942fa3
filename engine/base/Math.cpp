/*
 * Computes the engine's number conversions, trigonometry, vectors and rotations. Sine and cosine
 * share one reduction to a small angle, and the rotations build on them. Quaternions hold the sine
 * and cosine of half the angle, and the code that rotates or compares with them expects unit
 * length. Vectors too short to have a direction normalise to the default vector, which
 * LookRotation tests for.
 */
#include "engine/base/Math.h"

#include <algorithm>
#include <limits>

namespace dawn {

namespace {

// Polynomials in double precision, rounded once: accurate to the last bit or next to it, on every processor.
double SinReduced(double x) {
    double s = x * x;
    return x * (1 + s * (-1.0 / 6 + s * (1.0 / 120 + s * (-1.0 / 5040 + s * (1.0 / 362880 + s * (-1.0 / 39916800))))));
}

double CosReduced(double x) {
    double s = x * x;
    return 1 + s * (-1.0 / 2 + s * (1.0 / 24 + s * (-1.0 / 720 + s * (1.0 / 40320 + s * (-1.0 / 3628800)))));
}

float SinOfQuarter(double radians, int quarterShift) {
    if (!std::isfinite(radians)) return NAN;
    constexpr double quarter = 1.57079632679489661923;
    double turns = std::floor(radians / quarter + 0.5);
    double rest = radians - turns * quarter;
    // fmod comes before the cast because a huge angle has more turns than an int can hold.
    int which = static_cast<int>(std::fmod(turns, 4.0));
    // `which` runs from -3 to 3, and adding 8 keeps the left side of % positive: -1 becomes 7 and
    // picks case 3.
    switch ((which + quarterShift + 8) % 4) {
        case 0: return static_cast<float>(SinReduced(rest));
        case 1: return static_cast<float>(CosReduced(rest));
        case 2: return static_cast<float>(-SinReduced(rest));
        default: return static_cast<float>(-CosReduced(rest));
    }
}

// Converts without the undefined behaviour of casting a double that doesn't fit. NaN gives 0, and
// both infinities give the lowest number, though a large finite value gives the highest.
template <class Whole>
Whole Cut(double value) {
    constexpr Whole lowest = std::numeric_limits<Whole>::min(), highest = std::numeric_limits<Whole>::max();
    if (std::isnan(value)) return 0;
    if (std::isinf(value) || value <= static_cast<double>(lowest)) return lowest;
    // The highest int64_t rounds up to 2^63 as a double, so >= is needed to keep 2^63 itself from
    // the cast.
    if (value >= static_cast<double>(highest)) return highest;
    return static_cast<Whole>(value);
}

}  // namespace

int32_t ToInt(double value) { return Cut<int32_t>(value); }
int64_t ToLong(double value) { return Cut<int64_t>(value); }
// Under the default rounding mode halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
int32_t RoundToInt(double value) { return Cut<int32_t>(std::nearbyint(value)); }
int32_t FloorToInt(double value) { return Cut<int32_t>(std::floor(value)); }
int32_t CeilToInt(double value) { return Cut<int32_t>(std::ceil(value)); }

float Sin(float radians) { return SinOfQuarter(radians, 0); }
float Cos(float radians) { return SinOfQuarter(radians, 1); }
// In double precision, where C libraries differ only in digits that the rounding takes away.
float Pow(float base, float exponent) { return static_cast<float>(std::pow(double{base}, double{exponent})); }

Vector2 Vector2::Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vector2{};
}

Vector3 Vector3::Normalized() const {
    float length = Length();
    return length > 1e-5f ? *this / length : Vector3{};
}

float Angle(Vector3 a, Vector3 b) {
    float lengths = std::sqrt(a.SquaredLength() * b.SquaredLength());
    // Rounding can push the quotient just past 1, where acos would give NaN.
    return lengths < 1e-15f ? 0 : std::acos(Clamp(Dot(a, b) / lengths, -1, 1)) * RadiansToDegrees;
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    float half = degrees * DegreesToRadians * 0.5f;
    Vector3 v = axis.Normalized() * Sin(half);
    return {v.x, v.y, v.z, Cos(half)};
}

Quaternion Quaternion::Euler(Vector3 degrees) {
    // The rightmost factor turns a vector first: z, then x, then y. EulerAngles undoes this same
    // order.
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) * AngleAxis(degrees.z, {0, 0, 1});
}

// Builds the three axes of the turned frame, then reads the quaternion off them as off a rotation
// matrix.
Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    Vector3 z = forward.Normalized();
    if (z == Vector3{}) return {};
    Vector3 x = Cross(up, z).Normalized();
    // `up` was zero or parallel to `forward`, so another one stands in. For a steep view it lies
    // along z, with a sign that makes x come out as (1, 0, 0) both straight up and straight down.
    if (x == Vector3{}) x = Cross(std::abs(z.y) > 0.9f ? Vector3{0, 0, -z.y} : Vector3{0, 1, 0}, z).Normalized();
    Vector3 y = Cross(z, x);
    float trace = x.x + y.y + z.z;
    Quaternion q;
    // Each branch divides by four times a component that is large enough there. A half turn about
    // y has a trace of -1 and w = 0, so the first formula would divide by zero; the branch for y
    // gets s = 4 and y = 1.
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        q = {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    } else if (x.x > y.y && x.x > z.z) {
        float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        q = {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    } else if (y.y > z.z) {
        float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        q = {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    } else {
        float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
        q = {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
    }
    return q.Normalized();
}

Quaternion Quaternion::operator*(Quaternion o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vector3 Quaternion::operator*(Vector3 v) const {
    Vector3 axis{x, y, z};
    // Gives the same as q * v * conjugate(q) with fewer multiplications, for unit quaternions
    // only.
    Vector3 t = Cross(axis, v) * 2;
    return v + t * w + Cross(axis, t);
}

Quaternion Quaternion::Normalized() const {
    float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 1e-5f ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}

Vector3 Quaternion::EulerAngles() const {
    float sine = 2 * (w * x - y * z);
    Vector3 angles;
    // Within about a quarter of a degree of looking straight up or down, y and z turn about the
    // same line. The whole turn then goes to y, and z is 0. This also keeps asin within its range.
    if (std::abs(sine) > 0.99999f) {
        angles = {std::copysign(Pi / 2, sine), 2 * std::atan2(y, w), 0};
    } else {
        angles = {std::asin(sine), std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)),
                  std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z))};
    }
    auto positive = [](float radians) {
        float degrees = radians * RadiansToDegrees;
        // Angles come out from 0 up: -90 becomes 270, but a rounding error such as -0.00005
        // becomes 0 instead of nearly 360.
        return degrees < -0.0001f ? degrees + 360 : std::max(degrees, 0.0f);
    };
    return {positive(angles.x), positive(angles.y), positive(angles.z)};
}

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    float dot = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    // q and -q are the same rotation, so flipping one end takes the shorter way round.
    float sign = dot < 0 ? -1.0f : 1.0f;
    dot = std::min(std::abs(dot), 1.0f);
    float fromWeight = 1 - t, toWeight = t;
    // Closer than this the sine nears zero and the division loses its digits. A straight blend,
    // normalised below, is near enough.
    if (dot < 0.9995f) {
        float angle = std::acos(dot), sine = Sin(angle);
        fromWeight = Sin((1 - t) * angle) / sine;
        toWeight = Sin(t * angle) / sine;
    }
    toWeight *= sign;
    return Quaternion{a.x * fromWeight + b.x * toWeight, a.y * fromWeight + b.y * toWeight,
                      a.z * fromWeight + b.z * toWeight, a.w * fromWeight + b.w * toWeight}
        .Normalized();
}

float Angle(Quaternion a, Quaternion b) {
    float dot = std::min(std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w), 1.0f);
    // Doubled because the dot product gives half the angle. Differences below about 0.16 degrees
    // count as 0.
    return dot > 0.999999f ? 0 : std::acos(dot) * 2 * RadiansToDegrees;
}

}  // namespace dawn
