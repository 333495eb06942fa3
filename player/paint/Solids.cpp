#include "player/paint/Solids.h"

#include <algorithm>
#include <cmath>

namespace dawn {

namespace {

constexpr int Fine = 2;  // each pixel is the mean of so many in both directions
const Vector3 ToSun = Vector3{-0.8f, 1.25f, 0.35f}.Normalized();

int Ceil(float value) { return -Floor(-value); }

struct Corner {
    Vector2 at;
    float depth = 0, shade = 1;
};

struct Frame2D {
    Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    void Add(Vector2 p) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
};

// Calls for each fine pixel of a triangle with the shares of its corners.
template <class Pixel>
void Fill(Vector2 a, Vector2 b, Vector2 c, int width, int height, Pixel pixel) {
    const Vector2 ab = b - a, ac = c - a;
    const float twice = ab.x * ac.y - ab.y * ac.x;
    if (std::abs(twice) < 1e-5f) return;
    auto [left, right] = std::minmax({a.x, b.x, c.x});
    auto [top, bottom] = std::minmax({a.y, b.y, c.y});
    const int x0 = std::max(0, Floor(left)), x1 = std::min(width - 1, Ceil(right));
    const int y0 = std::max(0, Floor(top)), y1 = std::min(height - 1, Ceil(bottom));
    for (int y = y0; y <= y1; ++y) {
        const float py = static_cast<float>(y) + 0.5f - a.y;
        // The part of the row that the triangle covers: where all three shares are above 0.
        float from = static_cast<float>(x0), to = static_cast<float>(x1) + 1;
        auto limit = [&](float atZero, float perPixel) {
            if (std::abs(perPixel) < 1e-9f) {
                if (atZero < 0) to = from - 1;
            } else if (perPixel > 0) {
                from = std::max(from, -atZero / perPixel);
            } else {
                to = std::min(to, -atZero / perPixel);
            }
        };
        const float start = 0.5f - a.x;
        const float v0 = (start * ac.y - py * ac.x) / twice, vStep = ac.y / twice;
        const float w0 = (ab.x * py - ab.y * start) / twice, wStep = -ab.y / twice;
        limit(v0, vStep);
        limit(w0, wStep);
        limit(1 - v0 - w0, -vStep - wStep);
        for (int x = Ceil(from - 1e-3f); x <= std::min(Floor(to + 1e-3f), x1); ++x) {
            const float v = v0 + vStep * static_cast<float>(x), w = w0 + wStep * static_cast<float>(x);
            pixel(x, y, 1 - v - w, v, w);
        }
    }
}

// Of the fine pixels, whose colours are multiplied by their opacity.
Bitmap Average(const std::vector<uint32_t>& fine, int width, int height) {
    Bitmap result(width / Fine, height / Fine);
    for (int y = 0; y < result.height; ++y) {
        for (int x = 0; x < result.width; ++x) {
            uint32_t sums[4] = {2, 2, 2, 2};
            for (int i = 0; i < Fine * Fine; ++i) {
                const uint32_t p = fine[static_cast<size_t>((y * Fine + i / Fine) * width + x * Fine + i % Fine)];
                for (int c = 0; c < 4; ++c) sums[c] += p >> (8 * c) & 255;
            }
            uint32_t pixel = 0;
            for (int c = 0; c < 4; ++c) pixel |= sums[c] / (Fine * Fine) << (8 * c);
            result.Row(y)[x] = pixel;
        }
    }
    return result;
}

int Even(float value) { return Ceil(value / Fine) * Fine; }

// Light spreads a little around what shines.
void AddBloom(Bitmap& light, int reach) {
    const Bitmap sharp = light;
    Bitmap soft = light.Resized(std::max(1, light.width / reach), std::max(1, light.height / reach));
    soft = soft.Resized(light.width, light.height);
    Brush(light).Shine(soft, 0, 0, 0.6f);
}

}  // namespace

SolidPicture DrawSolid(const Mesh& mesh, float turn, const View& view) {
    const float turnCos = Cos(turn * DegreesToRadians), turnSin = Sin(turn * DegreesToRadians);
    auto turned = [&](Vector3 p) {
        return Vector3{p.x * turnCos + p.z * turnSin, p.y, p.z * turnCos - p.x * turnSin};
    };
    auto onGround = [](Vector3 p) { return p - ToSun * (p.y / ToSun.y); };
    const auto fine = static_cast<float>(Fine);

    Frame2D frame, shadowFrame;
    bool hasLight = false;
    for (const Mesh::Triangle& triangle : mesh.triangles) {
        hasLight = hasLight || triangle.light.a > 0;
        for (Vector3 corner : triangle.corners) {
            corner = turned(corner);
            frame.Add(view.Project(corner));
            shadowFrame.Add(view.Project(onGround(corner)));
        }
    }
    SolidPicture result{.scale = view.scale};
    if (mesh.triangles.empty()) return result;
    const int soft = std::max(1, RoundToInt(view.scale * 0.12f)), bloom = hasLight ? RoundToInt(view.scale * 0.8f) + 1 : 1;
    result.bodyX = Floor(frame.low.x) - bloom;
    result.bodyY = Floor(frame.low.y) - bloom;
    result.shadowX = Floor(shadowFrame.low.x) - 2 * soft;
    result.shadowY = Floor(shadowFrame.low.y) - 2 * soft;
    const Vector2 corner{static_cast<float>(result.bodyX), static_cast<float>(result.bodyY)};
    const Vector2 shadowCorner{static_cast<float>(result.shadowX), static_cast<float>(result.shadowY)};
    const int width = Even((frame.high.x - corner.x + static_cast<float>(bloom)) * fine);
    const int height = Even((frame.high.y - corner.y + static_cast<float>(bloom)) * fine);
    const int shadowWidth = Even((shadowFrame.high.x - shadowCorner.x + 2 * static_cast<float>(soft)) * fine);
    const int shadowHeight = Even((shadowFrame.high.y - shadowCorner.y + 2 * static_cast<float>(soft)) * fine);

    const size_t count = static_cast<size_t>(width) * static_cast<size_t>(height);
    std::vector<uint32_t> body(count), light(hasLight ? count : 0);
    std::vector<float> depths(count, 1e9f);
    std::vector<uint32_t> shadow(static_cast<size_t>(shadowWidth) * static_cast<size_t>(shadowHeight));
    for (const Mesh::Triangle& triangle : mesh.triangles) {
        std::array<Vector3, 3> p;
        std::array<Corner, 3> seen;
        for (size_t i = 0; i < 3; ++i) p[i] = turned(triangle.corners[i]);
        Vector3 normal = Cross(p[1] - p[0], p[2] - p[0]).Normalized();
        if (Dot(normal, view.forward) > 0) normal = -normal;
        const float sun = std::max(0.0f, Dot(normal, ToSun)), sky = 0.5f + 0.5f * normal.y;
        for (size_t i = 0; i < 3; ++i) {
            // Near the ground less of the sky reaches a wall.
            const float low = normal.y > 0.9f ? 1 : Lerp(0.8f, 1, p[i].y / 2.5f);
            seen[i] = {(view.Project(p[i]) - corner) * fine, Dot(p[i], view.forward), (0.42f + 0.2f * sky + 0.5f * sun) * low};
        }
        const Color color = triangle.color;
        const uint32_t own = ToPixel(triangle.light);
        Fill(seen[0].at, seen[1].at, seen[2].at, width, height, [&](int x, int y, float u, float v, float w) {
            const size_t at = static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x);
            const float depth = seen[0].depth * u + seen[1].depth * v + seen[2].depth * w;
            if (depth >= depths[at]) return;
            depths[at] = depth;
            body[at] = ToPixel(Shade(color, seen[0].shade * u + seen[1].shade * v + seen[2].shade * w));
            if (hasLight) light[at] = own;
        });
        std::array<Vector2, 3> below;
        for (size_t i = 0; i < 3; ++i) below[i] = (view.Project(onGround(p[i])) - shadowCorner) * fine;
        Fill(below[0], below[1], below[2], shadowWidth, shadowHeight, [&](int x, int y, float, float, float) {
            shadow[static_cast<size_t>(y) * static_cast<size_t>(shadowWidth) + static_cast<size_t>(x)] = 0xFF000000;
        });
    }
    result.body = Average(body, width, height);
    result.shadow = Average(shadow, shadowWidth, shadowHeight).Silhouette(Color::Hex(0x1A1420, 0.42f), soft);
    if (hasLight) {
        result.light = Average(light, width, height);
        AddBloom(result.light, std::max(2, RoundToInt(view.scale * 0.35f)));
    }
    return result;
}

}  // namespace dawn
