#pragma once

#include <cmath>
#include <cstdint>

// Plain values of space and colour, in single precision. +x is right, +y up, +z forward.
namespace dawn {

constexpr float Pi = 3.14159265358979f;
constexpr float DegreesToRadians = Pi / 180.0f;
constexpr float RadiansToDegrees = 180.0f / Pi;

// These give the same result on every machine, unlike those of the C library.
float Sin(float radians);
float Cos(float radians);
float Pow(float base, float exponent);

constexpr float Clamp(float value, float low, float high) { return value < low ? low : value > high ? high : value; }
constexpr float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }

// A number as a whole one, in place of a plain cast. What lies beyond the range becomes its nearest end; infinity
// becomes the lowest value, so that it never reads as a fortune; what is no number becomes 0.
int32_t ToInt(double value);  // cut towards zero
int64_t ToLong(double value);
int32_t RoundToInt(double value);  // halves to the even neighbour: 2.5 is 2, 3.5 is 4
int32_t FloorToInt(double value);
int32_t CeilToInt(double value);

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr bool operator==(const Vector2&) const = default;
    float Length() const { return std::sqrt(x * x + y * y); }
    constexpr float SquaredLength() const { return x * x + y * y; }
    // Gives the zero vector for lengths up to 1e-5.
    Vector2 Normalized() const;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
    constexpr Vector3& operator-=(Vector3 o) { return *this = *this - o; }
    constexpr bool operator==(const Vector3&) const = default;
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    Vector3 Normalized() const;
    constexpr Vector2 XY() const { return {x, y}; }
};

constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * Clamp01(t); }
// The angle between two directions, in degrees.
float Angle(Vector3 a, Vector3 b);

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    // Turns about z, then x, then y, by so many degrees each.
    static Quaternion Euler(Vector3 degrees);
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    // The rotation that turns +z to `forward` and keeps `up` upward. Identity for a zero direction.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});

    Quaternion operator*(Quaternion o) const;
    Vector3 operator*(Vector3 v) const;
    constexpr bool operator==(const Quaternion&) const = default;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;
    Vector3 EulerAngles() const;
};
Quaternion Slerp(Quaternion a, Quaternion b, float t);
float Angle(Quaternion a, Quaternion b);

struct Color {
    float r = 0, g = 0, b = 0, a = 0;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {}; }
    // Takes the colour as 0xRRGGBB.
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        return {((rgb >> 16) & 255) / 255.0f, ((rgb >> 8) & 255) / 255.0f, (rgb & 255) / 255.0f, alpha};
    }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Color&) const = default;
};
constexpr Color Lerp(Color a, Color b, float t) {
    t = Clamp01(t);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

// A rectangle by its lower left corner; +y is up.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    constexpr bool Overlaps(const Rect& o) const {
        return o.Right() > x && o.x < Right() && o.Top() > y && o.y < Top();
    }
    constexpr bool operator==(const Rect&) const = default;
};

// A box in the world by its centre and half its size.
struct Bounds {
    Vector3 center, extents;

    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    static constexpr Bounds Between(Vector3 low, Vector3 high) { return {(low + high) * 0.5f, (high - low) * 0.5f}; }
    constexpr bool operator==(const Bounds&) const = default;
};

// A half-line from a point into a direction, which has the length 1.
struct Ray {
    Vector3 origin, direction;

    constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};

}  // namespace dawn
