#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Math.h"
#include "player/paint/PictureMemory.h"

// Pictures in memory and what can be drawn into them. Everything is computed here, so that a picture is the same to the
// byte on every machine, with and without a display.
namespace dawn {

// A rectangle in pixels, from the upper left corner. The right and bottom edges don't belong to it.
struct Area {
    int left = 0, top = 0, right = 0, bottom = 0;

    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
    bool IsEmpty() const { return right <= left || bottom <= top; }
    Area And(const Area& other) const {
        return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                std::min(bottom, other.bottom)};
    }
    bool Contains(const Area& other) const {
        return left <= other.left && top <= other.top && right >= other.right && bottom >= other.bottom;
    }
    bool operator==(const Area&) const = default;
};

// Another number for each picture that there ever was. One that is drawn into after it has been shown needs a new one.
class PictureId {
public:
    PictureId() : value(Next()) {}
    PictureId(const PictureId&) : PictureId() {}
    PictureId(PictureId&& other) noexcept : value(std::exchange(other.value, Next())) {}
    PictureId& operator=(PictureId other) noexcept {
        std::swap(value, other.value);
        return *this;
    }
    uint64_t Value() const { return value; }

private:
    static uint64_t Next();
    uint64_t value;
};

// Pixels are 0xAARRGGBB, their colours multiplied by their opacity, row by row from the top.
class Bitmap {
public:
    Bitmap() = default;
    Bitmap(int width, int height, uint32_t pixel = 0)
        : width(width), height(height), pixels(static_cast<size_t>(width) * static_cast<size_t>(height), pixel) {}

    int width = 0, height = 0;
    PictureId id;
    std::vector<uint32_t, InPictureMemory<uint32_t>> pixels;

    uint32_t* Row(int y) { return pixels.data() + static_cast<size_t>(y) * static_cast<size_t>(width); }
    const uint32_t* Row(int y) const { return const_cast<Bitmap*>(this)->Row(y); }
    bool IsEmpty() const { return pixels.empty(); }
    size_t Bytes() const { return static_cast<size_t>(width) * static_cast<size_t>(height) * 4; }

    Bitmap Resized(int newWidth, int newHeight) const;
    // Gives its shape alone, in one colour, softened over so many pixels.
    Bitmap Silhouette(Color color, int blur) const;
    // Gives it with a line around its shape. It grows by the line's width on each side.
    Bitmap Outlined(Color color, int lineWidth) const;
};

inline uint32_t ToPixel(Color color) {
    const float a = Clamp01(color.a), most = a * 255;
    auto byte = [](float value) { return static_cast<uint32_t>(value + 0.5f); };
    return byte(most) << 24 | byte(Clamp01(color.r) * most) << 16 | byte(Clamp01(color.g) * most) << 8 |
           byte(Clamp01(color.b) * most);
}

// Rounds down, for pixels, which are never out of range.
inline int Floor(float value) {
    const int cut = static_cast<int>(value);
    return cut - (static_cast<float>(cut) > value);
}

// Draws into a bitmap.
class Brush {
public:
    explicit Brush(Bitmap& target) : target(target), clip{0, 0, target.width, target.height} {}

    const Area& Clip() const { return clip; }
    void SetClip(const Area& area) { clip = area.And({0, 0, target.width, target.height}); }

    void Fill(const Area& area, Color color);
    // Copies a picture of the same size, without looking at its opacity.
    void Copy(const Bitmap& picture);
    // Draws a picture pixel by pixel, multiplied by the tint. The column in its middle is there `more` times more.
    void Draw(const Bitmap& picture, int x, int y, Color tint = Color::White(), int more = 0);
    // Draws it stretched and turned: `corner` is where its upper left one goes, `right` and `down` are its edges.
    void Draw(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, Color tint = Color::White(),
              int more = 0);
    // Draws a picture so many times as large, and soft.
    void DrawGrown(const Bitmap& picture, int times, int x, int y);
    // Gives what is there more or less colour: 0 leaves grey, 1 changes nothing.
    void Saturate(const Area& area, float saturation);
    // Adds a picture to what is there, as light is added.
    void Shine(const Bitmap& picture, int x, int y, float strength);
    void Shine(const Bitmap& picture, Vector2 corner, Vector2 right, Vector2 down, float strength);

    struct Point {
        Vector2 at;
        Color color;
        Vector2 texture;  // 0 to 1 over the picture, from its upper left corner
    };
    void Triangle(const Point& a, const Point& b, const Point& c, const Bitmap* picture = nullptr);

private:
    // Calls for all pixels that a stretched and turned picture covers, with what it has there and how many in a row
    // look so.
    template <class Put, class PutRow>
    void Stretch(const Bitmap& picture, int more, Vector2 corner, Vector2 right, Vector2 down, Put put, PutRow putRow);

    Bitmap& target;
    Area clip;
};

// False, with the reason in the log, when the file can't be written.
bool SavePicture(const Bitmap& picture, const std::string& path);
// Empty when it can't be read.
Bitmap LoadPicture(const std::string& path);

}  // namespace dawn
